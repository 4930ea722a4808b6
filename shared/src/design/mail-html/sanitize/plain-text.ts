import { escapeHtml } from './escape-html';
import { isRichTextHtml } from './is-rich-text-html';
import { decodeEntities } from './named-entities';

const SIMPLE_TAG = /<\/?(?:b|i|u|s|em|strong|font|small|big|span|br|p|div)(?:\s[^<>]*)?\/?>/gi;

/** Whether a text contains no markup; addresses in angle brackets are allowed. */
export const isPlainText = (value: string): boolean => !isRichTextHtml(value) && value.search(SIMPLE_TAG) < 0;

/** Converts text for display: removes simple tags, if there are any, and normalizes line breaks. */
export const toDisplayText = (value: string): string =>
  (isPlainText(value) ? value : decodeEntities(value.replace(SIMPLE_TAG, ''))).replace(/\r\n?/g, '\n').trim();

/** Indents and gaps between columns, which HTML would collapse. */
const keepSpaces = (text: string): string => text.replaceAll('\t', '    ').replace(/^ | (?= )/gm, '&nbsp;');

/** Converts plain text to HTML paragraphs and line breaks. */
export const textToHtml = (text: string): string =>
  text
    .trim()
    .split(/(?:\r\n?|\n)[^\S\r\n]*(?:\r\n?|\n)\s*/)
    .filter(Boolean)
    .map((paragraph) => `<p>${keepSpaces(escapeHtml(paragraph)).replace(/\r\n?|\n/g, '<br>')}</p>`)
    .join('');
