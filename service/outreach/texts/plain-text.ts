import { decodeEntities } from '../../prospects/import/xml-entities';

/** The lines of an HTML text. Signatures written in the client are tables with a row for each line. */
export const plainText = (html: string): string =>
  decodeEntities(
    html
      .replaceAll(/(?:\s*<\/?(?:p|div|table|tr|li|h\d)\b[^>]*>\s*)+/gi, '\n')
      .replaceAll(/<br\s*\/?>/gi, '\n')
      .replaceAll(/<[^>]*>/g, ''),
  ).trim();
