import type { EmailMessageDetail } from './types';

const OPENING_TAG = /<\s*!?(?:html|head|body|div|p|span|table|img|a|br|meta|style|script|title|doctype)/i;
/** <anna@acme.com>, <mailto:anna@acme.com>, <https://acme.com> */
const ADDRESS = /<(\s*(?:[^\s<>"'=@]+@[^\s<>"'=@]+|(?:https?|mailto):[^\s<>"']+)\s*)>/gi;

export type MailBody = { html: string } | { text: string } | null;

/** The visible content of a mail: its HTML, HTML that was sent as text, or plain text. */
export function bodyOf({ body_html, body_text }: EmailMessageDetail): MailBody {
  if (body_html?.trim()) return { html: body_html };
  if (!body_text?.trim()) return null;
  // Escapes addresses in angle brackets, which would disappear as unknown tags.
  const html = body_text.replaceAll(ADDRESS, '&lt;$1&gt;');
  return OPENING_TAG.test(html) ? { html } : { text: body_text };
}
