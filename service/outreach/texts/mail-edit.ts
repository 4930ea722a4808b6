import { readMail, writeMail, type Paragraph } from './mail-paragraphs';

export interface MailDraft {
  subject: string;
  /** HTML. */
  full_text: string;
}
/** What became of one part of a request: the changed mail, or why it stays as it is. */
export interface MailEdit {
  mail?: MailDraft;
  /** For the user, in Chinese. */
  notes: string[];
}

export const refuse = (...notes: string[]): MailEdit => ({ notes });
/** Changes the paragraphs between greeting and signature. */
export const withBody = (mail: MailDraft, change: (body: Paragraph[]) => Paragraph[]): MailDraft => {
  const parts = readMail(mail.full_text);
  return { ...mail, full_text: writeMail({ ...parts, body: change(parts.body) }) };
};
/** The changed mail with a note of what was `done`, or why it is `unchanged`. */
export const edited = (before: MailDraft, after: MailDraft, done: string, unchanged: string): MailEdit =>
  after.full_text === before.full_text && after.subject === before.subject
    ? refuse(unchanged)
    : { mail: after, notes: [done] };
