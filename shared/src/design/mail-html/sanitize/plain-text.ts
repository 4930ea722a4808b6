import { escapeHtml } from './escape-html';
import { isRichTextHtml } from './is-rich-text-html';
import { decodeEntities } from './named-entities';

const SIMPLE_TAG = /<\/?(?:b|i|u|s|em|strong|font|small|big|span|br|p|div)(?:\s[^<>]*)?\/?>/gi;

/** Text without any markup, down to an address in angle brackets. */
export const isPlainText = (value: string): boolean => !isRichTextHtml(value) && value.search(SIMPLE_TAG) < 0;

/** Text is shown as it is; only text marked up with simple tags loses these. */
export const textToShow = (value: string): string =>
  (isPlainText(value) ? value : decodeEntities(value.replace(SIMPLE_TAG, ''))).replace(/\r\n?/g, '\n').trim();

/** Plain text as HTML that looks the same. */
export const textToHtml = (text: string): string =>
  text
    .trim()
    .split(/(?:\r\n?|\n)[^\S\r\n]*(?:\r\n?|\n)\s*/)
    .filter(Boolean)
    .map((paragraph) => `<p>${escapeHtml(paragraph).replace(/\r\n?|\n/g, '<br>')}</p>`)
    .join('');
