import { htmlToPlainText, isRichTextHtml, textToShow } from '@/design/mail-html/sanitize';
import type { OutreachEmailReply } from '../../../model/email-record';

const HIDDEN = [/<!--[\s\S]*?(?:-->|$)/g, /<(style|script|head|title)\b[\s\S]*?(?:<\/\1\s*>|$)/gi];
const UNSEEN = [...HIDDEN, /<(?<=(?:^|>)[^<>]*<)[^>]*$/, /<[^>]*>/g, /&(?:#\d+|#x[\da-f]+|[a-z][\da-z]*);/gi];
const without = (html: string, parts: readonly RegExp[]) =>
  parts.reduce((rest, part) => rest.replace(part, ''), html);

/** Whether somebody could read anything in it. */
export const hasRenderableText = (html: string): boolean => without(html, UNSEEN).trim() !== '';

/** The reply as it came, if it says anything; else its text, else its beginning. */
export function resolveReplySource({ body_html = '', body_text, preview }: OutreachEmailReply): string {
  if (body_html.trim() && hasRenderableText(body_html)) return body_html;
  return body_text?.trim() || preview?.trim() || '';
}

/** What is translated: the words of the mail, not its styles. */
export const mailPlainText = (source: string): string =>
  isRichTextHtml(source) ? htmlToPlainText(without(source, HIDDEN)) : textToShow(source);
