import { escapeHtml } from '../../core';
import { plainText } from './plain-text';

export interface MailDraft {
  subject: string;
  /** HTML. */
  full_text: string;
}

export const paragraphsToHtml = (paragraphs: readonly string[]): string =>
  paragraphs.map((text) => `<p>${escapeHtml(text).replaceAll('\n', '<br>')}</p>`).join('');
/** The paragraphs of a mail as text. */
export const paragraphsOf = (html: string): string[] =>
  (html.match(/<p\b[^>]*>.*?<\/p>/gs) ?? [html]).map(plainText).filter(Boolean);

/** Shows a mail in an answer, as a quotation. */
export const quoteMail = ({ subject, full_text }: MailDraft): string =>
  [`**Subject:** ${subject}`, ...paragraphsOf(full_text)]
    .join('\n\n')
    .replaceAll(/^/gm, '> ')
    .replaceAll(/ +$/gm, '');

/** The mails that an answer quotes. */
export const quotedMailsIn = (answer: string): MailDraft[] =>
  Array.from(
    answer.matchAll(/^> \*\*Subject:\*\* (.*)\n>\n((?:>.*\n?)+)/gm),
    ([, subject = '', body = '']) => ({
      subject,
      full_text: paragraphsToHtml(body.trim().replaceAll(/^> ?/gm, '').split('\n\n')),
    }),
  );
