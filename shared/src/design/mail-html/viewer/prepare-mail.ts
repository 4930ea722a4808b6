import { htmlToDisplayText, isRichTextHtml, sanitizeEmailHtml } from '../sanitize';
import { textToShow } from '../sanitize/plain-text';
import { resolveRichTextImageSources } from './resolve-image-sources';

type PreparedMail = { kind: 'html'; html: string } | { kind: 'text'; text: string } | { kind: 'empty' };

const SHOWS_WITHOUT_TEXT = /<(?:img|hr|video|audio|picture)\b/i;

/** What to show of a stored mail. Whether it is HTML or text is read from it as it came. */
export function prepareMail(
  value: string,
  resolveImageSrc: (src: string) => string,
  fallbackToPlainText: boolean,
): PreparedMail {
  if (fallbackToPlainText && !isRichTextHtml(value)) {
    const text = textToShow(value);
    return text ? { kind: 'text', text } : { kind: 'empty' };
  }
  const html = sanitizeEmailHtml(resolveRichTextImageSources(value, resolveImageSrc)).trim();
  const blank = !SHOWS_WITHOUT_TEXT.test(html) && !htmlToDisplayText(html).trim();
  return blank ? { kind: 'empty' } : { kind: 'html', html };
}
