import { htmlToDisplayText, isRichTextHtml, sanitizeEmailHtml } from '../sanitize';
import { toDisplayText } from '../sanitize/plain-text';
import { resolveRichTextImageSources } from './resolve-image-sources';

type PreparedMail = { kind: 'html'; html: string } | { kind: 'text'; text: string } | { kind: 'empty' };

const SHOWS_WITHOUT_TEXT = /<(?:img|hr|video|audio|picture)\b/i;

/** Detects whether a stored mail is HTML, text or empty, and prepares it for display. */
export function prepareMail(
  value: string,
  resolveImageSrc: (src: string) => string,
  fallbackToPlainText: boolean,
): PreparedMail {
  if (fallbackToPlainText && !isRichTextHtml(value)) {
    const text = toDisplayText(value);
    return text ? { kind: 'text', text } : { kind: 'empty' };
  }
  const html = sanitizeEmailHtml(resolveRichTextImageSources(value, resolveImageSrc)).trim();
  const isEmpty = !SHOWS_WITHOUT_TEXT.test(html) && !htmlToDisplayText(html).trim();
  return isEmpty ? { kind: 'empty' } : { kind: 'html', html };
}
