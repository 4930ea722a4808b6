import { decodeText } from '../../files/text';
import { readTables, type Table } from '../../prospects/import/tables';
import { nameOf } from '../write';
import { readDocument } from './read-document';

const inCell = (text: string): string =>
  text
    .replaceAll('|', String.raw`\|`)
    .replaceAll(/\s+/g, ' ')
    .trim();

function drawn(table: Table): string {
  const [headings, ...rows] = table.filter((row) => row.some((cell) => cell.trim()));
  if (!headings) return '';
  const columns = Array.from({ length: Math.max(...table.map(({ length }) => length)) }, (_, at) => at);
  return [headings, columns.map(() => '---'), ...rows]
    .map((row) => `| ${columns.map((at) => inCell(row[at] ?? '')).join(' | ')} |`)
    .join('\n');
}

function wordsOf(path: string, mime: string, content: Uint8Array): string {
  if (/\.docx$/i.test(path)) return readDocument(content, drawn);
  if (/\.(?:xlsx|xlsm|xls|csv|tsv)$/i.test(path))
    return readTables(path, content).map(drawn).filter(Boolean).join('\n\n');
  // Browsers do not know every kind of text.
  return mime.startsWith('text/') || /\.(?:txt|md|markdown)$/i.test(path) ? decodeText(content) : '';
}

/** What a page tells of an uploaded file: its tables or its text. Of others only where it comes from. */
export function readUpload(path: string, mime: string, content: Uint8Array): string {
  const unread = `整理自上传的文件 ${nameOf(path)}。`;
  try {
    return wordsOf(path, mime, content) || unread;
  } catch {
    return unread;
  }
}
