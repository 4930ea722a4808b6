import type { Trade } from '../../trade/example';
import { paragraphOf, sentencesOf, writeMail, type MailParts } from './mail-paragraphs';

export interface MailDraft {
  subject: string;
  /** HTML. */
  full_text: string;
}
/** A mail while it is edited. */
export interface Mail extends MailParts {
  subject: string;
}
/** What edits may use besides the mail and the request. */
export interface EditContext {
  trade: Trade;
  /** What the user has asked the chat's mails to say. */
  wishes?: string | undefined;
  translate: (text: string) => string;
}
/** What became of one part of a request: the changed mail, or why it stays as it is. */
export interface MailEdit {
  mail?: Mail;
  /** For the user, in Chinese. */
  notes: string[];
  /** What the user wants the mail to say, but has no English yet. */
  untranslated?: string[];
}

export const refuse = (...notes: string[]): MailEdit => ({ notes });
/** The changed mail with a note of what was `done`, or why it is `unchanged`. */
export const edited = (
  before: Mail,
  after: Mail,
  done: string,
  unchanged = '本来就是这样，没有改',
): MailEdit =>
  writeMail(after) === writeMail(before) && after.subject === before.subject
    ? refuse(unchanged)
    : { mail: after, notes: [done] };

export const bodyOf = ({ body }: Mail): string[] => body.flatMap(sentencesOf);
/** Changes each sentence; those that become '' are removed. Other paragraphs keep their formatting. */
export function changeSentences(mail: Mail, change: (sentence: string, previous: string) => string): Mail {
  const body = mail.body.flatMap((paragraph) => {
    const all = sentencesOf(paragraph);
    const changed = all.map((one, at) => one && change(one, all[at - 1] ?? ''));
    if (changed.join(' ') === all.join(' ')) return paragraph;
    return changed.some(Boolean) ? paragraphOf(changed.filter(Boolean).join(' ')) : [];
  });
  return { ...mail, body };
}
/** Puts a text in place of sentences; without a text, removes them. */
export const replaceSentences = (mail: Mail, old: readonly string[], text = ''): Mail =>
  changeSentences(mail, (one) => (!old.includes(one) ? one : one === old[0] ? text : ''));
