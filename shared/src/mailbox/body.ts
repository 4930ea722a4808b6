import type { EmailMessageDetail } from './types';

const OPENING_TAG = /<\s*!?(?:html|head|body|div|p|span|table|img|a|br|meta|style|script|title|doctype)/i;
/** <anna@acme.com>, <mailto:anna@acme.com>, <https://acme.com> */
const ADDRESS = /<(\s*(?:[^\s<>"'=@]+@[^\s<>"'=@]+|(?:https?|mailto):[^\s<>"']+)\s*)>/gi;

export type MailBody = { html: string } | { text: string } | null;

/** What to show of a mail: HTML, also where it was sent as text, before text. */
export function bodyOf({ body_html, body_text }: EmailMessageDetail): MailBody {
  if (body_html?.trim()) return { html: body_html };
  if (!body_text?.trim()) return null;
  // An address in its bracket begins like a tag and would vanish with it.
  const html = body_text.replaceAll(ADDRESS, '&lt;$1&gt;');
  return OPENING_TAG.test(html) ? { html } : { text: body_text };
}
