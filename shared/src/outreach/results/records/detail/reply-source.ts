import type { OutreachEmailReply } from '../../../model/email-record';

const UNSEEN = [
  /<!--[\s\S]*?(?:-->|$)/g,
  /<(style|script|head|title)\b[\s\S]*?(?:<\/\1\s*>|$)/gi,
  /<(?<=(?:^|>)[^<>]*<)[^>]*$/,
  /<[^>]*>/g,
  /&(?:#\d+|#x[\da-f]+|[a-z][\da-z]*);/gi,
];

/** Whether somebody could read anything in it. */
export const hasRenderableText = (html: string): boolean =>
  UNSEEN.reduce((rest, part) => rest.replace(part, ''), html).trim() !== '';

/** The reply as it came, if it says anything; else its text, else its beginning. */
export function resolveReplySource({ body_html = '', body_text, preview }: OutreachEmailReply): string {
  if (body_html.trim() && hasRenderableText(body_html)) return body_html;
  return body_text?.trim() || preview?.trim() || '';
}
