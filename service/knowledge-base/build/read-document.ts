import { unzip } from '../../files/zip';
import type { Table } from '../../prospects/import/cells';
import { decodeEntities } from '../../prospects/import/xml-entities';

const textIn = (xml: string): string =>
  [...xml.matchAll(/<w:(t|tab|br)\b[^>]*?(?:\/>|>([^<]*)<)/g)]
    .map(([, kind, text = '']) => (kind === 't' ? decodeEntities(text) : kind === 'br' ? '\n' : ' '))
    .join('')
    .trim();

/** Headings use the style "Heading1", in Chinese programs "1", or an outline level. */
function paragraph(xml: string): string {
  const text = textIn(xml);
  const [, style, level] =
    /<w:pStyle w:val="(?:heading)?([1-6])"|<w:outlineLvl w:val="([0-5])"/i.exec(xml) ?? [];
  if (!text) return '';
  if (style ?? level) return `${'#'.repeat(Number(style ?? Number(level) + 1))} ${text}`;
  return /<w:numPr>/.test(xml) ? `- ${text}` : text;
}

/** Extracts headings, text, lists and tables from a Word document. Throws when it is not one. */
export function readDocument(content: Uint8Array, formatTable: (table: Table) => string): string {
  const xml = new TextDecoder().decode(unzip(content).get('word/document.xml'));
  return [...xml.matchAll(/<w:tbl>[\s\S]*?<\/w:tbl>|<w:p(?: [^>]*[^/])?>[\s\S]*?<\/w:p>/g)]
    .map(([block]) =>
      block.startsWith('<w:tbl>')
        ? formatTable(
            block
              .split('</w:tr>')
              .slice(0, -1)
              .map((row) => row.split('</w:tc>').slice(0, -1).map(textIn)),
          )
        : paragraph(block),
    )
    .filter(Boolean)
    .join('\n\n')
    .replaceAll(/(^- .*)\n\n(?=- )/gm, '$1\n');
}
