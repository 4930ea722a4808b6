import { decodeText } from '../../files/text';
import { unzip } from '../../files/zip';

/** A sheet as it is read: texts only, rows of different lengths. */
export type Table = string[][];

/** Without what keeps spreadsheet programs from taking a number for one, or a text for a formula. */
const unmarked = (cell: string): string => cell.replace(/^="(.*)"$/s, '$1').replace(/^'(?=[=+\-@])/, '');

/**
 * The sign between the cells, unless the file names it: the one that most lines have. Addresses may hold more commas than a
 * line has cells, but headings hold none.
 */
function separatorIn(text: string): string {
  const named = /^sep=(.)\r?\n/.exec(text)?.[1];
  const lines = text
    .slice(0, 10_000)
    .replaceAll(/"[^"]*"?/g, '')
    .split(/[\r\n]+/);
  const count = (sign: string) => lines.filter((line) => line.includes(sign)).length;
  return named ?? ['\t', ';', ','].reduce((best, sign) => (count(sign) > count(best) ? sign : best));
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
    else if (sign === '\n' || (sign === '\r' && text[at + 1] !== '\n')) rows.push(['']);
    else if (sign !== '\r') row[cell] += sign;
  }
  return rows.map((row) => row.map(unmarked));
}

const ENTITIES: Record<string, string> = { amp: '&', lt: '<', gt: '>', quot: '"', apos: "'" };
const plain = (xml: string) =>
  xml
    .replaceAll(/&(?:#x([\da-f]+)|#(\d+)|(\w+));/gi, (all, hex?: string, code?: string, name?: string) =>
      name ? (ENTITIES[name] ?? all) : String.fromCodePoint(hex ? Number.parseInt(hex, 16) : Number(code)),
    )
    // How a workbook writes the carriage returns of its texts.
    .replaceAll(/_x000D_/gi, '');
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

/** What is written over several rows belongs to each of them; a title over several columns stands once. */
function fillMerged(rows: Map<number, string[]>, xml: string): void {
  for (const [, column = '', top, , bottom] of xml.matchAll(
    /<mergeCell ref="([A-Z]+)(\d+):([A-Z]+)(\d+)"/g,
  )) {
    const at = columnOf(column);
    const text = rows.get(Number(top))?.[at] ?? '';
    for (let number = Number(top) + 1; number <= Number(bottom); number += 1) {
      const row = rows.get(number);
      if (!row) continue;
      while (row.length <= at) row.push('');
      row[at] = text;
    }
  }
}

type Links = ReadonlyMap<string | undefined, string | undefined>;
const linksIn = (xml: string): Links =>
  new Map(
    [...xml.matchAll(/<Relationship\b[^>]*>/g)].map(([link]) => [
      /\bId="([^"]*)"/.exec(link)?.[1],
      /\bTarget="([^"]*)"/.exec(link)?.[1],
    ]),
  );

/** A cell that only says "官网" means the address behind it. */
const ONLY_LINK = /^(?:官网|网站|网址|链接|查看|点击.{0,4}|links?|website|homepage|visit|view)$/i;
function fillLinks(rows: Map<number, string[]>, xml: string, links: Links): void {
  for (const [cell] of xml.matchAll(/<hyperlink\b[^>]*>/g)) {
    const [, column = '', number] = /\bref="([A-Z]+)(\d+)"/.exec(cell) ?? [];
    const row = rows.get(Number(number));
    const address = links.get(/\br:id="([^"]*)"/.exec(cell)?.[1]);
    if (row && address && ONLY_LINK.test(row[columnOf(column)]?.trim() ?? ''))
      row[columnOf(column)] = plain(address);
  }
}

/** Styles that show a number of days as a date. */
function dateStyles(xml: string): ReadonlySet<string> {
  const own = new Map(
    [...xml.matchAll(/<numFmt\b[^>]*\bnumFmtId="(\d+)"[^>]*\bformatCode="([^"]*)"/g)].map(
      ([, id = '', code = '']) => [id, /[dmy]/i.test(plain(code).replaceAll(/"[^"]*"|\[[^\]]*\]|\\./g, ''))],
    ),
  );
  const formats =
    /<cellXfs\b[\s\S]*?<\/cellXfs>/.exec(xml)?.[0].matchAll(/<xf\b[^>]*?\bnumFmtId="(\d+)"/g) ?? [];
  const isDate = (id: string) => own.get(id) ?? /^(?:1[4-7]|22|2[7-9]|3[0-6]|5[0-8])$/.test(id);
  return new Set([...formats].flatMap(([, id = ''], style) => (isDate(id) ? String(style) : [])));
}
const isDay = (value: string): boolean => Number(value) >= 1 && Number(value) < 2_958_466;
/** Workbooks count days; 25,569 is the first of 1970. */
const dayOf = (count: string): string =>
  new Date(Math.round((Number(count) - 25_569) * 86_400) * 1000).toISOString().slice(0, 10);

/** The price 1.1 stands there as 1.1000000000000001, and some programs write a phone number as 1.3800138E10. */
const numberOf = (value: string): string =>
  /^-?\d+(?:\.\d+)?(?:E[-+]?\d+)?$/i.test(value) ? String(Number(Number(value).toPrecision(15))) : value;

function readSheet(xml: string, links: Links, shared: readonly string[], dates: ReadonlySet<string>): Table {
  const rows = new Map<number, string[]>();
  for (const [, aboutRow = '', cells = ''] of xml.matchAll(/<row\b([^>]*?)(?:\/>|>([\s\S]*?)<\/row>)/g)) {
    const row: string[] = [];
    for (const [, about = '', content = ''] of cells.matchAll(/<c\b([^>]*?)(?:\/>|>([\s\S]*?)<\/c>)/g)) {
      const value = /<v\b[^>]*>([^<]*)<\/v>/.exec(content)?.[1] ?? '';
      const place = /\br="([A-Z]+\d+)"/.exec(about)?.[1];
      const at = place ? columnOf(place) : row.length;
      while (row.length < at) row.push('');
      // "#N/A" and the like are no texts.
      if (/\bt="e"/.test(about)) row[at] = '';
      else if (/\bt="s"/.test(about)) row[at] = shared[Number(value)] ?? '';
      else if (dates.has(/\bs="(\d+)"/.exec(about)?.[1] ?? '') && isDay(value)) row[at] = dayOf(value);
      else if (/\bt="inlineStr"/.test(about)) row[at] = textIn(content);
      else row[at] = /\bt="str"/.test(about) ? plain(value) : numberOf(value);
    }
    rows.set(Number(/\br="(\d+)"/.exec(aboutRow)?.[1] ?? rows.size + 1), row);
  }
  fillLinks(rows, xml, links);
  fillMerged(rows, xml);
  return [...rows.values()];
}

/** The sheets that somebody who opens the workbook sees, in their order. */
function sheetsIn(files: ReadonlyMap<string, unknown>, text: (name: string) => string): string[] {
  const places = linksIn(text('xl/_rels/workbook.xml.rels'));
  return [...text('xl/workbook.xml').matchAll(/<sheet\b[^>]*>/g)]
    .filter(([sheet]) => !/\bstate="(?:hidden|veryHidden)"/.test(sheet))
    .map(([sheet]) => `xl/${places.get(/\br:id="([^"]*)"/.exec(sheet)?.[1])?.replace(/^\/?xl\//, '')}`)
    .filter((name) => files.has(name));
}

function readWorkbook(content: Uint8Array): Table[] {
  const files = unzip(content);
  // Some programs write a prefix before the name of every element.
  const text = (name: string) => new TextDecoder().decode(files.get(name)).replaceAll(/(<\/?)x:/g, '$1');
  const shared = [...text('xl/sharedStrings.xml').matchAll(/<si\b[^>]*?(?:\/>|>([\s\S]*?)<\/si>)/g)].map(
    ([, xml = '']) => textIn(xml),
  );
  const sheets = sheetsIn(files, text);
  if (!sheets.length) throw new Error('Not a workbook');
  const dates = dateStyles(text('xl/styles.xml'));
  return sheets.map((name) => {
    const links = linksIn(text(name.replace(/[^/]*$/, '_rels/$&.rels')));
    return readSheet(text(name), links, shared, dates);
  });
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

/** Reads a file by what is in it: names are changed by hand. Throws when there is no table. */
export function readTables(name: string, content: Uint8Array): Table[] {
  if (content[0] === 0x50 && content[1] === 0x4b) return readWorkbook(content);
  const text = decodeText(content);
  // Another kind of file, or a web page, as many programs export it under ".xls": its marks would become companies.
  if (text.includes('\0') || /^\s*<(?:[!?a-z])/i.test(text)) throw new Error('Not a table');
  if (/\.json\s*$/i.test(name)) return readRecords(text);
  return [readSeparated(text.replace(/^sep=.\r?\n/, ''), separatorIn(text))];
}
