import { decodeText } from '../../files/decode-text';
import type { Table } from './cells';
import { readSeparatedValues } from './separated-values';
import { readWorkbook } from './workbook';

type Fields = Record<string, unknown>;
function toText(value: unknown): string {
  if (Array.isArray(value)) return value.map(toText).filter(Boolean).join('; ');
  return typeof value === 'string' || typeof value === 'number' ? String(value) : '';
}

/** Converts JSON records to rows below their field names. Uses the first list in the file. */
function readRecords(text: string): Table {
  const content = JSON.parse(text) as unknown[] | Fields;
  const list = [content, ...Object.values(content)].find((value) => Array.isArray(value)) as
    | Fields[]
    | undefined;
  const records = (list ?? []).filter((item) => typeof item === 'object' && item);
  const names = [...new Set(records.flatMap((record) => Object.keys(record)))];
  return [names, ...records.map((record) => names.map((name) => toText(record[name])))];
}

const startsWith = (content: Uint8Array, ...bytes: number[]) =>
  bytes.every((byte, index) => content[index] === byte);

/** Workbooks with a password, and those of programs before 2007 (".xls"), which are not read here. */
export class UnsupportedWorkbook extends Error {}

/** Reads a file by its content, because names and extensions may be wrong. Throws when it contains no table. */
export function readTables(name: string, content: Uint8Array): Table[] {
  if (startsWith(content, 0xd0, 0xcf, 0x11, 0xe0)) throw new UnsupportedWorkbook();
  // A zip file.
  if (startsWith(content, 0x50, 0x4b)) return readWorkbook(content);
  const text = decodeText(content);
  if (text.includes('\0') || /^\s*</.test(text)) throw new Error('Not a table');
  return [/\.json\s*$/i.test(name) ? readRecords(text) : readSeparatedValues(text)];
}
