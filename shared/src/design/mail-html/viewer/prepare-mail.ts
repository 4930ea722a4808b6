import { decodeEntities, htmlToDisplayText, isRichTextHtml, sanitizeEmailHtml } from '../sanitize';
import { resolveRichTextImageSources } from './resolve-image-sources';

export type PreparedMail =
  | { kind: 'html'; html: string }
  | { kind: 'text'; text: string }
  | { kind: 'empty' };

const SIMPLE_TAG = /<\/?(?:b|i|u|s|em|strong|font|small|big|span|br|p|div)(?:\s[^<>]*)?\/?>/gi;
const SHOWS_WITHOUT_TEXT = /<(?:img|hr|video|audio|picture)\b/i;

/** Text is shown as it is, down to an address in angle brackets; only text marked up with simple tags loses these. */
function plainText(value: string): string {
  const text = value.replace(SIMPLE_TAG, '');
  return (text === value ? value : decodeEntities(text)).replace(/\r\n?/g, '\n').trim();
}

/** What to show of a stored mail. Whether it is HTML or text is read from it as it came. */
export function prepareMail(
  value: string,
  resolveImageSrc: (src: string) => string,
  fallbackToPlainText: boolean,
): PreparedMail {
  if (fallbackToPlainText && !isRichTextHtml(value)) {
    const text = plainText(value);
    return text ? { kind: 'text', text } : { kind: 'empty' };
  }
  const html = sanitizeEmailHtml(resolveRichTextImageSources(value, resolveImageSrc)).trim();
  const blank = !SHOWS_WITHOUT_TEXT.test(html) && !htmlToDisplayText(html).trim();
  return blank ? { kind: 'empty' } : { kind: 'html', html };
}
