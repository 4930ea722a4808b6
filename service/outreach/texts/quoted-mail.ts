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
  const paragraphs = [...greeting, ...body, ...signature].map(({ text }) => text);
  return [subject && `**Subject:** ${subject}`, ...paragraphs]
    .filter(Boolean)
    .join('\n\n')
    .replaceAll(/^/gm, '> ')
    .replaceAll(/[^\S\n]+$/gm, '');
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
  const paragraphs = text.trim().split(/\n{2,}(?!- )/);
  const full_text = paragraphs.map((one) => paragraphOf(one).html).join('');
  return { subject: SUBJECT.exec(answer)?.[1] ?? '', full_text };
}
