import { decodeEntities } from './named-entities';

/** Inline tags, which are removed without adding a space. */
const INLINE = /<\/?(?:a|b|code|del|em|font|i|s|small|span|strong|sub|sup|u)(?:\s[^<>]*)?>/gi;
/** Matches only from the first "<", to avoid quadratic time for a mail with many unclosed ones. */
const TAG = /<(?<=(?:^|>)[^<>]*<)[^>]*>/g;

/** Converts HTML to a single line of text. */
export const htmlToPlainText = (html: string): string =>
  decodeEntities(html.replace(INLINE, '').replace(TAG, ' ')).replace(/\s+/g, ' ').trim();
