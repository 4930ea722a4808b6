import type { MailDraft } from './mail-edit';
import { paragraphOf, readMail } from './mail-paragraphs';

const SUBJECT = /\*\*Subject:\*\* (.+)/;

/** Begins an answer with a reply to a buyer, whose terms are for him alone. */
export const REPLY_HEADING = '可以这样回复：';

/** Begins the second version of a mail in the same answer. */
export const COMPLETED = '补上以后：';

/** Shows a mail in an answer, as a quotation. */
export const quoteMail = ({ subject, full_text }: MailDraft): string => {
  const { greeting, body, signature } = readMail(full_text);
  const lines = [...greeting, ...body, ...signature].flatMap(({ text }) =>
    text ? [...text.split('\n'), ''] : [],
  );
  return [...(subject ? [`**Subject:** ${subject}`, ''] : []), ...lines.slice(0, -1)]
    .map((line) => `> ${line}`.trimEnd())
    .join('\n');
};

/** The mails that an answer quotes. All but a single one begin with their subjects. */
export const quotedMailsIn = (answer: string): MailDraft[] =>
  answer
    .split(COMPLETED)
    .at(-1)!
    .split(/^(?=(?:> )?\*\*Subject:)/m)
    .flatMap((part) => quotedMailIn(part) ?? []);

function quotedMailIn(answer: string): MailDraft | undefined {
  const lines = (answer.match(/^>.*$/gm) ?? []).filter((line) => !SUBJECT.test(line));
  const text = lines.map((line) => line.replace(/^> ?/, '')).join('\n');
  if (!/^(?:Hi|Hello|Dear)\b/m.test(text)) return undefined;
  const full_text = text
    .trim()
    .split(/\n{2,}(?!- )/)
    .map((paragraph) => paragraphOf(paragraph).html)
    .join('');
  return { subject: SUBJECT.exec(answer)?.[1] ?? '', full_text };
}
