import { decodeEntities } from './named-entities';

/** HTML as one line of text. */
export const htmlToPlainText = (html: string): string =>
  decodeEntities(html.replace(/<[^>]*>/g, ' '))
    .replace(/\s+/g, ' ')
    .trim();
