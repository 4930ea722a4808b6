import { openCompoundFile } from './compound-file';
import { fillMerged, isDateFormat, numberText, write, type Rows, type Table } from './cells';

/** Reads Excel workbooks before 2007 (".xls"). Their format, BIFF8, is a sequence of records in a compound file. */

/** First bytes of workbooks before 2007, and of newer ones with a password. */
const SIGNATURE = Buffer.from('d0cf11e0a1b11ae1', 'hex');
export const isOldWorkbook = (content: Uint8Array): boolean =>
  SIGNATURE.equals(content.subarray(0, SIGNATURE.length));

export class LockedWorkbook extends Error {}

/** The content of the workbook, which is a stream of the file. */
function workbookIn(content: Buffer): Buffer {
  const file = openCompoundFile(content);
  if (file.has('EncryptedPackage')) throw new LockedWorkbook();
  const workbook = file.read('Workbook');
  if (!workbook) throw new Error('Not a workbook');
  return workbook;
}

interface BookRecord {
  type: number;
  parts: Buffer[];
}
/** The used types of records, under their names in the format (BIFF8). */
const TYPE = {
  EOF: 0x0a,
  /** Present if the workbook has a password. */
  FILEPASS: 0x2f,
  CONTINUE: 0x3c,
  BOUNDSHEET: 0x85,
  /** All texts that cells refer to: the "shared string table". */
  SST: 0xfc,
  FORMAT: 0x04_1e,
  /** The style of a cell. */
  XF: 0xe0,
  LABELSST: 0xfd,
  LABEL: 0x02_04,
  NUMBER: 0x02_03,
  /** A number in four bytes. */
  RK: 0x02_7e,
  /** Several of them, in neighbouring cells. */
  MULRK: 0xbd,
  FORMULA: 0x06,
  /** The text that results from the preceding formula. */
  STRING: 0x02_07,
  MERGEDCELLS: 0xe5,
};
const CELLS = [TYPE.LABELSST, TYPE.LABEL, TYPE.NUMBER, TYPE.RK, TYPE.MULRK, TYPE.FORMULA];

/** Reads the records of a section. The parts of a record are its own content and that of the CONTINUE records after it. */
function recordsFrom(book: Buffer, from: number): BookRecord[] {
  const records: BookRecord[] = [];
  for (let at = from; at + 4 <= book.length;) {
    const [type, length] = [book.readUInt16LE(at), book.readUInt16LE(at + 2)];
    const content = book.subarray(at + 4, at + 4 + length);
    if (type === TYPE.EOF) break;
    if (type === TYPE.CONTINUE) records.at(-1)?.parts.push(content);
    else records.push({ type, parts: [content] });
    at += 4 + length;
  }
  return records;
}

/** Flags of a string. */
const [TWO_BYTES, PHONETIC, FORMATTED] = [1, 4, 8];
/** Returns a function that reads one string after another. Characters have one or two bytes, which may change where a record continues. */
function textsIn([first = Buffer.alloc(0), ...more]: readonly Buffer[], start: number) {
  let [part, at] = [first, start];
  const skip = (count: number) => {
    at += count;
    while (at >= part.length && more.length) {
      at -= part.length;
      part = more.shift() as Buffer;
    }
  };
  return (): string => {
    const length = part.readUInt16LE(at);
    let flags = part.readUInt8(at + 2);
    at += 3;
    const formatSize = flags & FORMATTED ? part.readUInt16LE(at) * 4 : 0;
    if (flags & FORMATTED) at += 2;
    const phoneticSize = flags & PHONETIC ? part.readUInt32LE(at) : 0;
    if (flags & PHONETIC) at += 4;
    let text = '';
    while (text.length < length) {
      if (at >= part.length) {
        const next = more.shift();
        if (!next) break;
        [part, at, flags] = [next, 1, next.readUInt8(0)];
      }
      const width = flags & TWO_BYTES ? 2 : 1;
      const end = Math.min(part.length, at + (length - text.length) * width);
      text += part.toString(width === 2 ? 'utf16le' : 'latin1', at, end);
      at = end;
    }
    skip(formatSize + phoneticSize);
    return text;
  };
}

/** Decodes an RK number: an integer or the upper half of a double, which may be 100 times the value. */
function readRk(record: Buffer, at: number): number {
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
  for (const { type, parts } of records) {
    const [record = Buffer.alloc(0)] = parts;
    if (CELLS.includes(type)) position = [record.readUInt16LE(0), record.readUInt16LE(2)];
    const number = (value: number, style = record.readUInt16LE(4)) => numberText(value, isDate(style));
    switch (type) {
      case TYPE.LABELSST:
        setCell(shared[record.readUInt32LE(6)] ?? '');
        break;
      case TYPE.LABEL:
        setCell(textsIn(parts, 6)());
        break;
      case TYPE.NUMBER:
        setCell(number(record.readDoubleLE(6)));
        break;
      case TYPE.RK:
        setCell(number(readRk(record, 6)));
        break;
      case TYPE.MULRK:
        for (let at = 4, [row, column] = position; at + 8 <= record.length; at += 6, column += 1)
          setCell(number(readRk(record, at + 2), record.readUInt16LE(at)), [row, column]);
        break;
      case TYPE.FORMULA:
        // Formulas with a text result are followed by a STRING record.
        if (record.readUInt16LE(12) !== 0xff_ff) setCell(number(record.readDoubleLE(6)));
        break;
      case TYPE.STRING:
        setCell(textsIn(parts, 0)());
        break;
      case TYPE.MERGEDCELLS:
        for (let at = 2; at + 8 <= record.length; at += 8)
          fillMerged(rows, record.readUInt16LE(at + 4), record.readUInt16LE(at), record.readUInt16LE(at + 2));
    }
  }
  return [...rows].toSorted(([a], [b]) => a - b).map(([, row]) => row);
}

/** Reads the visible sheets of an ".xls" file. Throws when it is locked or not a workbook. */
export function readOldWorkbook(content: Uint8Array): Table[] {
  const book = workbookIn(Buffer.from(content));
  const records = recordsFrom(book, 0);
  const all = (type: number) => records.filter((record) => record.type === type).map(({ parts }) => parts);
  if (all(TYPE.FILEPASS).length) throw new LockedWorkbook();
  const [texts = []] = all(TYPE.SST);
  const readText = textsIn(texts, 8);
  const shared = Array.from({ length: texts[0]?.readUInt32LE(4) ?? 0 }, () => readText());
  const formats = new Map(all(TYPE.FORMAT).map((parts) => [parts[0]!.readUInt16LE(0), textsIn(parts, 2)()]));
  const styles = all(TYPE.XF).map(([style]) => isDateFormat(style!.readUInt16LE(2), formats));
  return all(TYPE.BOUNDSHEET)
    .filter(([sheet]) => sheet!.readUInt16LE(4) === 0)
    .map(([sheet]) =>
      readSheet(recordsFrom(book, sheet!.readUInt32LE(0)), shared, (style) => styles[style] ?? false),
    );
}
