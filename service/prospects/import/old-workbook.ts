import { fillMerged, isDateFormat, numberText, write, type Rows, type Table } from './cells';

/** First bytes of workbooks before 2007, and of newer ones with a password. */
const SIGNATURE = Buffer.from('d0cf11e0a1b11ae1', 'hex');
export const isOldWorkbook = (content: Uint8Array): boolean =>
  SIGNATURE.equals(content.subarray(0, SIGNATURE.length));

export class LockedWorkbook extends Error {}

const numbersIn = (part: Buffer): number[] =>
  Array.from({ length: part.length >> 2 }, (_, index) => part.readInt32LE(index * 4));

/** Joins a chain of sectors; `next` maps each sector to the following one. */
function joinSectors(next: readonly number[], first: number, read: (sector: number) => Buffer): Buffer {
  const parts: Buffer[] = [];
  for (let at = first; at >= 0 && parts.length < next.length; at = next[at] ?? -1) parts.push(read(at));
  return Buffer.concat(parts);
}

/** Extracts the workbook stream from the compound file. */
function workbookIn(file: Buffer): Buffer {
  const size = 1 << file.readUInt16LE(30);
  const sector = (number: number) => file.subarray((number + 1) * size, (number + 2) * size);
  const tables = numbersIn(file.subarray(76, 512));
  // In files over 7 MB the list of allocation tables continues in further sectors.
  for (let more = file.readInt32LE(68); more >= 0 && tables.length * size < file.length;) {
    const list = numbersIn(sector(more));
    more = list.pop() ?? -1;
    tables.push(...list);
  }
  const next = tables.filter((number) => number >= 0).flatMap((number) => numbersIn(sector(number)));
  const entries = joinSectors(next, file.readInt32LE(48), sector);
  if (entries.includes(Buffer.from('EncryptedPackage', 'utf16le'))) throw new LockedWorkbook();
  const at = entries.indexOf(Buffer.from('Workbook\0', 'utf16le'));
  if (at < 0) throw new Error('Not a workbook');
  const [first, length] = [entries.readInt32LE(at + 116), entries.readUInt32LE(at + 120)];
  if (length >= file.readUInt32LE(56)) return joinSectors(next, first, sector).subarray(0, length);
  // Small streams are stored in sectors of 64 bytes within the root entry.
  const small = joinSectors(next, entries.readInt32LE(116), sector);
  const nextSmall = numbersIn(joinSectors(next, file.readInt32LE(60), sector));
  return joinSectors(nextSmall, first, (number) => small.subarray(number * 64, number * 64 + 64)).subarray(
    0,
    length,
  );
}

interface BookRecord {
  kind: number;
  parts: Buffer[];
}
const [ENDS, LOCKED, CONTINUES] = [0x0a, 0x2f, 0x3c];
const [SHEET, TEXTS, FORMAT, STYLE] = [0x85, 0xfc, 0x04_1e, 0xe0];
const [SHARED, OWN_TEXT, NUMBER, SHORT_NUMBER, SHORT_NUMBERS, FORMULA, RESULT, MERGED] = [
  0xfd, 0x02_04, 0x02_03, 0x02_7e, 0xbd, 0x06, 0x02_07, 0xe5,
];

/** Reads the records up to the end of a section; continuation records are attached to their predecessor. */
function recordsFrom(book: Buffer, from: number): BookRecord[] {
  const records: BookRecord[] = [];
  for (let at = from; at + 4 <= book.length;) {
    const [kind, length] = [book.readUInt16LE(at), book.readUInt16LE(at + 2)];
    const content = book.subarray(at + 4, at + 4 + length);
    if (kind === ENDS) break;
    if (kind === CONTINUES) records.at(-1)?.parts.push(content);
    else records.push({ kind, parts: [content] });
    at += 4 + length;
  }
  return records;
}

/**
 * Returns a function that reads one string after another. Characters have one or two bytes, which may change
 * where a record continues.
 */
function textsIn([first = Buffer.alloc(0), ...more]: readonly Buffer[], start: number) {
  let [part, at] = [first, start];
  const skip = (count: number) => {
    at += count;
    while (at >= part.length && more.length) {
      at -= part.length;
      part = more.shift() as Buffer;
    }
  };
  return (lengthBytes = 2): string => {
    const length = part.readUIntLE(at, lengthBytes);
    let flags = part.readUInt8(at + lengthBytes);
    at += lengthBytes + 1;
    const runs = flags & 8 ? part.readUInt16LE(at) : 0;
    if (flags & 8) at += 2;
    const extra = flags & 4 ? part.readUInt32LE(at) : 0;
    if (flags & 4) at += 4;
    let text = '';
    while (text.length < length) {
      if (at >= part.length) {
        const next = more.shift();
        if (!next) break;
        [part, at, flags] = [next, 1, next.readUInt8(0)];
      }
      const width = flags & 1 ? 2 : 1;
      const end = Math.min(part.length, at + (length - text.length) * width);
      text += part.toString(width === 2 ? 'utf16le' : 'latin1', at, end);
      at = end;
    }
    skip(runs * 4 + extra);
    return text;
  };
}

/** Decodes a number in four bytes: an integer or the upper half of a double, optionally multiplied by 100. */
function shortNumber(record: Buffer, at: number): number {
  const bits = record.readInt32LE(at);
  const half = Buffer.alloc(8);
  half.writeInt32LE(bits & ~3, 4);
  return (bits & 2 ? bits >> 2 : half.readDoubleLE(0)) / (bits & 1 ? 100 : 1);
}

function readSheet(
  records: readonly BookRecord[],
  shared: readonly string[],
  isDate: (style: number) => boolean,
): Table {
  const rows: Rows = new Map();
  let position: [row: number, column: number] = [0, 0];
  const setCell = (text: string, [number, column] = position) => {
    const row = rows.get(number) ?? [];
    rows.set(number, row);
    write(row, column, text);
  };
  for (const { kind, parts } of records) {
    const [record = Buffer.alloc(0)] = parts;
    if ([SHARED, OWN_TEXT, NUMBER, SHORT_NUMBER, SHORT_NUMBERS, FORMULA].includes(kind))
      position = [record.readUInt16LE(0), record.readUInt16LE(2)];
    const number = (value: number, style = record.readUInt16LE(4)) => numberText(value, isDate(style));
    if (kind === SHARED) setCell(shared[record.readUInt32LE(6)] ?? '');
    else if (kind === OWN_TEXT) setCell(textsIn(parts, 6)());
    else if (kind === NUMBER) setCell(number(record.readDoubleLE(6)));
    else if (kind === SHORT_NUMBER) setCell(number(shortNumber(record, 6)));
    else if (kind === SHORT_NUMBERS)
      for (let at = 4, [row, column] = position; at + 8 <= record.length; at += 6, column += 1)
        setCell(number(shortNumber(record, at + 2), record.readUInt16LE(at)), [row, column]);
    // Formulas with a text result are followed by a separate record.
    else if (kind === FORMULA && record.readUInt16LE(12) !== 0xff_ff) setCell(number(record.readDoubleLE(6)));
    else if (kind === RESULT) setCell(textsIn(parts, 0)());
    else if (kind === MERGED)
      for (let at = 2; at + 8 <= record.length; at += 8)
        fillMerged(rows, record.readUInt16LE(at + 4), record.readUInt16LE(at), record.readUInt16LE(at + 2));
  }
  return [...rows].toSorted(([a], [b]) => a - b).map(([, row]) => row);
}

/** Reads the visible sheets of an ".xls" file. Throws when it is locked or not a workbook. */
export function readOldWorkbook(content: Uint8Array): Table[] {
  const book = workbookIn(Buffer.from(content));
  const records = recordsFrom(book, 0);
  const all = (kind: number) => records.filter((record) => record.kind === kind).map(({ parts }) => parts);
  if (all(LOCKED).length) throw new LockedWorkbook();
  const [texts = []] = all(TEXTS);
  const readText = textsIn(texts, 8);
  const shared = Array.from({ length: texts[0]?.readUInt32LE(4) ?? 0 }, () => readText());
  const formats = new Map(all(FORMAT).map((parts) => [parts[0]!.readUInt16LE(0), textsIn(parts, 2)()]));
  const styles = all(STYLE).map(([style]) => isDateFormat(style!.readUInt16LE(2), formats));
  return all(SHEET)
    .filter(([sheet]) => sheet!.readUInt16LE(4) === 0)
    .map(([sheet]) =>
      readSheet(recordsFrom(book, sheet!.readUInt32LE(0)), shared, (style) => styles[style] ?? false),
    );
}
