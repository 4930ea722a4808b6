import { decodeEntities } from './named-entities';

/** These stand within a word or before its comma. */
const INLINE = /<\/?(?:a|b|code|del|em|font|i|s|small|span|strong|sub|sup|u)(?:\s[^>]*)?>/gi;

/** HTML as one line of text. */
export const htmlToPlainText = (html: string): string =>
  decodeEntities(html.replace(INLINE, '').replace(/<[^>]*>/g, ' '))
    .replace(/\s+/g, ' ')
    .trim();
