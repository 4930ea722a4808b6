import { unzip } from '../../files/zip';

/** A sheet as it is read: texts only, rows of different lengths. */
export type Table = string[][];

/** Spreadsheet programs in China still write text files in GBK. */
function decode(content: Uint8Array): string {
  try {
    return new TextDecoder('utf-8', { fatal: true }).decode(content);
  } catch {
    return new TextDecoder('gbk').decode(content);
  }
}

/** Cells may stand in quotes, and then hold anything. */
function readSeparated(text: string, separator: string): Table {
  const rows: Table = [['']];
  let isQuoted = false;
  for (let at = 0; at < text.length; at += 1) {
    const sign = text[at] as string;
    const row = rows.at(-1) as string[];
    const cell = row.length - 1;
    if (isQuoted) {
      if (sign !== '"') row[cell] += sign;
      else if (text[at + 1] === '"') {
        row[cell] += '"';
        at += 1;
      } else isQuoted = false;
    } else if (sign === '"' && row[cell] === '') isQuoted = true;
    else if (sign === separator) row.push('');
    else if (sign === '\n') rows.push(['']);
    else if (sign !== '\r') row[cell] += sign;
  }
  return rows;
}

const ENTITIES: Record<string, string> = { amp: '&', lt: '<', gt: '>', quot: '"', apos: "'" };
const plain = (xml: string) =>
  xml
    .replaceAll(/&(?:#x([\da-f]+)|#(\d+)|(\w+));/gi, (all, hex?: string, code?: string, name?: string) =>
      name ? (ENTITIES[name] ?? all) : String.fromCodePoint(hex ? Number.parseInt(hex, 16) : Number(code)),
    )
    // How a workbook writes the carriage returns of its texts.
    .replaceAll('_x000D_', '');
/** All texts inside, as a cell with several formats has them, without how they are pronounced. */
const textIn = (xml: string) =>
  [...xml.replaceAll(/<rPh\b[\s\S]*?<\/rPh>/g, '').matchAll(/<t\b[^>]*>([^<]*)<\/t>/g)]
    .map(([, text = '']) => plain(text))
    .join('');

/** "B7" is the second column: 1. */
const columnOf = (place: string) =>
  Array.from(/^[A-Z]+/.exec(place)?.[0] ?? '').reduce(
    (column, letter) => column * 26 + letter.charCodeAt(0) - 64,
    0,
  ) - 1;

function readSheet(xml: string, shared: readonly string[]): Table {
  return [...xml.matchAll(/<row\b[^>]*>([\s\S]*?)<\/row>/g)].map(([, cells = '']) => {
    const row: string[] = [];
    for (const [, about = '', content = ''] of cells.matchAll(/<c\b([^>]*?)(?:\/>|>([\s\S]*?)<\/c>)/g)) {
      const value = /<v\b[^>]*>([^<]*)<\/v>/.exec(content)?.[1] ?? '';
      const place = /\br="([A-Z]+\d+)"/.exec(about)?.[1];
      const at = place ? columnOf(place) : row.length;
      while (row.length < at) row.push('');
      // "#N/A" and the like are no texts.
      if (/\bt="e"/.test(about)) row[at] = '';
      else if (/\bt="s"/.test(about)) row[at] = shared[Number(value)] ?? '';
      else row[at] = /\bt="inlineStr"/.test(about) ? textIn(content) : plain(value);
    }
    return row;
  });
}

function readWorkbook(content: Uint8Array): Table[] {
  const files = unzip(content);
  const text = (name: string) => new TextDecoder().decode(files.get(name));
  const shared = [...text('xl/sharedStrings.xml').matchAll(/<si\b[^>]*?(?:\/>|>([\s\S]*?)<\/si>)/g)].map(
    ([, xml = '']) => textIn(xml),
  );
  const sheets = [...files.keys()].filter((name) => /^xl\/(worksheets\/)?sheet\d+\.xml$/.test(name));
  if (!sheets.length) throw new Error('Not a workbook');
  return sheets.toSorted().map((name) => readSheet(text(name), shared));
}

type Fields = Record<string, unknown>;
function written(value: unknown): string {
  if (Array.isArray(value)) return value.map(written).filter(Boolean).join('; ');
  return typeof value === 'string' || typeof value === 'number' ? String(value) : '';
}

/** Records become rows below the names of their fields. They are the list itself, or the first one inside. */
function readRecords(text: string): Table[] {
  const read = JSON.parse(text) as unknown[] | Fields;
  const list = [read, ...Object.values(read)].find((value) => Array.isArray(value)) as Fields[] | undefined;
  const records = (list ?? []).filter((item) => typeof item === 'object' && item);
  const names = [...new Set(records.flatMap((record) => Object.keys(record)))];
  return [[names, ...records.map((record) => names.map((name) => written(record[name])))]];
}

/** Reads a file by the ending of its name. Throws when it is not what the name says. */
export function readTables(name: string, content: Uint8Array): Table[] {
  const ending = name.trim().toLowerCase().split('.').at(-1);
  if (ending === 'xlsx' || ending === 'xlsm') return readWorkbook(content);
  const text = decode(content).replace(/^\uFEFF/, '');
  if (ending === 'json') return readRecords(text);
  const [first = ''] = text.split('\n');
  const separator = ending === 'tsv' ? '\t' : first.split(';').length > first.split(',').length ? ';' : ',';
  return [readSeparated(text, separator)];
}
