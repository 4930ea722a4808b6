import { decodeText } from '../../files/decode-text';
import type { Table } from './cells';
import { isOldWorkbook, readOldWorkbook } from './old-workbook';
import { readSeparatedValues } from './separated-values';
import { readWorkbook } from './workbook';
import { decodeEntities } from './xml-entities';

type Fields = Record<string, unknown>;
function toText(value: unknown): string {
  if (Array.isArray(value)) return value.map(toText).filter(Boolean).join('; ');
  return typeof value === 'string' || typeof value === 'number' ? String(value) : '';
}

/** Converts JSON records to rows below their field names. Uses the first list in the file. */
function readRecords(text: string): Table[] {
  const content = JSON.parse(text) as unknown[] | Fields;
  const list = [content, ...Object.values(content)].find((value) => Array.isArray(value)) as
    | Fields[]
    | undefined;
  const records = (list ?? []).filter((item) => typeof item === 'object' && item);
  const names = [...new Set(records.flatMap((record) => Object.keys(record)))];
  return [[names, ...records.map((record) => names.map((name) => toText(record[name])))]];
}

/** Reads the tables of an HTML page; many programs export one as ".xls". */
function readPage(html: string): Table[] {
  const rows = [...html.matchAll(/<tr\b[^>]*>([\s\S]*?)(?=<\/?tr\b|<\/table|$)/gi)].map(([, cells = '']) =>
    [...cells.matchAll(/<t[dh]\b([^>]*)>([\s\S]*?)(?=<\/?t[dh]\b|$)/gi)].flatMap(
      ([, about = '', content = '']) => {
        const text = decodeEntities(
          content
            .replaceAll(/\s+/g, ' ')
            .replaceAll(/<br\b[^>]*>/gi, '\n')
            .replaceAll(/<[^>]*>/g, ''),
        );
        const width = Number(/\bcolspan=["']?(\d+)/i.exec(about)?.[1] ?? 1);
        return [text.trim(), ...Array<string>(Math.max(0, Math.min(width, 100) - 1)).fill('')];
      },
    ),
  );
  if (!rows.length) throw new Error('Not a table');
  return [rows];
}

/** Reads a file by its content, because names and extensions may be wrong. Throws when it contains no table. */
export function readTables(name: string, content: Uint8Array): Table[] {
  // Zip files start with "PK".
  if (content[0] === 0x50 && content[1] === 0x4b) return readWorkbook(content);
  if (isOldWorkbook(content)) return readOldWorkbook(content);
  const text = decodeText(content);
  if (text.includes('\0')) throw new Error('Not a table');
  if (/^\s*<(?:[!?a-z])/i.test(text)) return readPage(text);
  if (/\.json\s*$/i.test(name)) return readRecords(text);
  return [readSeparatedValues(text)];
}
