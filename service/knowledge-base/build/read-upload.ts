import { decodeText } from '../../files/decode-text';
import type { Table } from '../../prospects/import/cells';
import { readTables } from '../../prospects/import/tables';
import { fileNameOf } from '../write-changes';
import { readDocument } from './read-document';

const inCell = (text: string): string =>
  text
    .replaceAll('|', String.raw`\|`)
    .replaceAll(/\s+/g, ' ')
    .trim();

function toMarkdownTable(table: Table): string {
  const [headings, ...rows] = table.filter((row) => row.some((cell) => cell.trim()));
  if (!headings) return '';
  const columns = Array.from({ length: Math.max(...table.map(({ length }) => length)) }, (_, index) => index);
  return [headings, columns.map(() => '---'), ...rows]
    .map((row) => `| ${columns.map((index) => inCell(row[index] ?? '')).join(' | ')} |`)
    .join('\n');
}

function extractText(path: string, mime: string, content: Uint8Array): string {
  if (/\.docx$/i.test(path)) return readDocument(content, toMarkdownTable);
  if (/\.(?:xlsx|xlsm|xls|csv|tsv)$/i.test(path))
    return readTables(path, content).map(toMarkdownTable).filter(Boolean).join('\n\n');
  // Browsers do not know the type of every text file.
  return mime.startsWith('text/') || /\.(?:txt|md|markdown)$/i.test(path) ? decodeText(content) : '';
}

/** The page text for an uploaded file: its tables or text, or a note that it cannot be read. */
export function readUpload(path: string, mime: string, content: Uint8Array): string {
  const fallback = `本地演示读不出 ${fileNameOf(path)} 里的文字。`;
  try {
    return extractText(path, mime, content) || fallback;
  } catch {
    return fallback;
  }
}
