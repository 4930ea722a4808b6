import { escapeHtml } from './escape-html';
import { htmlToDisplayText } from './html-to-display-text';
import { purify } from './mail-purifier';
import { sanitizeRichTextHtml } from './sanitize-rich-text-html';

/** Sanitizes mail HTML for rendering. If the sanitizer fails, returns only the escaped text. */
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
