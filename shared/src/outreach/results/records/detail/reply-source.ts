import { decodeEntities } from '@/design/mail-html/sanitize';
import type { OutreachEmailReply } from '../../../model/email-record';

/** Comments, elements without visible text, and tags. In a truncated mail, the last one may not be closed. */
const INVISIBLE_PARTS = [
  /<!--[\s\S]*?(?:-->|$)/g,
  /<(style|script|head|title)\b[\s\S]*?(?:<\/\1\s*>|$)/gi,
  /<[^>]*(?:>|$)/g,
];
/** Format characters, such as the zero-width space, and the grapheme joiner. */
const INVISIBLE_CHARACTERS = /[\p{Cf}\u034f]/gu;

/** Whether the HTML contains visible text. */
function hasRenderableText(html: string): boolean {
  const text = INVISIBLE_PARTS.reduce((rest, part) => rest.replace(part, ''), html);
  return decodeEntities(text).replace(INVISIBLE_CHARACTERS, '').trim() !== '';
}

/** The reply's HTML if it has visible text, else its plain text, else its preview. */
export function resolveReplySource({ body_html = '', body_text, preview }: OutreachEmailReply): string {
  if (body_html.trim() && hasRenderableText(body_html)) return body_html;
  return body_text?.trim() || preview?.trim() || '';
}
