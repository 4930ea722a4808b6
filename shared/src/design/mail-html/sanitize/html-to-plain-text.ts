import { decodeEntities } from './named-entities';

/** These stand within a word or before its comma. */
const INLINE = /<\/?(?:a|b|code|del|em|font|i|s|small|span|strong|sub|sup|u)(?:\s[^<>]*)?>/gi;
/** Begins at the first bracket only: a mail made of unclosed ones cannot freeze the window. */
const TAG = /<(?<=(?:^|>)[^<>]*<)[^>]*>/g;

/** HTML as one line of text. */
export const htmlToPlainText = (html: string): string =>
  decodeEntities(html.replace(INLINE, '').replace(TAG, ' ')).replace(/\s+/g, ' ').trim();
