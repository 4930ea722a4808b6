import { escapeHtml } from './escape-html';
import { htmlToDisplayText } from './html-to-display-text';
import { purify } from './mail-purifier';
import { sanitizeRichTextHtml } from './sanitize-rich-text-html';

/** Mail HTML that may be put into a page. Should the sanitizer fail, the mail's text remains, escaped. */
export function sanitizeEmailHtml(html: string): string {
  const first = sanitizeRichTextHtml(html);
  if (!first) return '';
  try {
    return purify(first);
  } catch (error) {
    console.error('[mail] The sanitizer failed, showing text only:', error);
    return escapeHtml(htmlToDisplayText(first)).replaceAll('\n', '<br>');
  }
}
