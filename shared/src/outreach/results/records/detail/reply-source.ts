import type { OutreachEmailReply } from '../../../model/email-record';

/** Comments, elements without visible text, tags and entities. In a truncated mail, the last one may not be closed. */
const INVISIBLE_PARTS = [
  /<!--[\s\S]*?(?:-->|$)/g,
  /<(style|script|head|title)\b[\s\S]*?(?:<\/\1\s*>|$)/gi,
  /<[^>]*(?:>|$)/g,
  /&(?:#\d+|#x[\da-f]+|[a-z][\da-z]*);/gi,
];

/** Whether the HTML contains visible text. */
const hasRenderableText = (html: string): boolean =>
  INVISIBLE_PARTS.reduce((rest, part) => rest.replace(part, ''), html).trim() !== '';

/** The reply's HTML if it has visible text, else its plain text, else its preview. */
export function resolveReplySource({ body_html = '', body_text, preview }: OutreachEmailReply): string {
  if (body_html.trim() && hasRenderableText(body_html)) return body_html;
  return body_text?.trim() || preview?.trim() || '';
}
