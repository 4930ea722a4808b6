import { decodeText } from '../../files/decode-text';
import { unzip } from '../../files/zip';
import { fillMerged, isDateFormat, numberText, write, type Rows, type Table } from './cells';
import { isOldWorkbook, readOldWorkbook } from './old-workbook';

/** Removes the marks that prevent spreadsheet programs from reading a cell as a number or formula. */
const removeMarks = (cell: string): string => cell.replace(/^="(.*)"$/s, '$1').replace(/^'(?=[=+\-@])/, '');

/**
 * The separator named in the file, or the one that occurs in most lines. The number of occurrences does
 * not count, since addresses may contain many commas.
 */
function findSeparator(text: string): string {
  const givenSeparator = /^sep=(.)\r?\n/.exec(text)?.[1];
  const lines = text
    .slice(0, 10_000)
    .replaceAll(/"[^"]*"?/g, '')
    .split(/[\r\n]+/);
  const count = (sign: string) => lines.filter((line) => line.includes(sign)).length;
  return givenSeparator ?? ['\t', ';', ','].reduce((best, sign) => (count(sign) > count(best) ? sign : best));
}

/** Reads separated values; quoted cells may contain separators and line breaks. */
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
  return rows.map((row) => row.map(removeMarks));
}

const ENTITIES: Record<string, string> = { amp: '&', lt: '<', gt: '>', quot: '"', apos: "'", nbsp: ' ' };
/** Decodes the entities of an XML or HTML text. */
export const decodeEntities = (xml: string): string =>
  xml
    .replaceAll(/&(?:#x([\da-f]+)|#(\d+)|(\w+));/gi, (all, hex?: string, code?: string, name?: string) =>
      name ? (ENTITIES[name] ?? all) : String.fromCodePoint(hex ? Number.parseInt(hex, 16) : Number(code)),
    )
    // Workbooks write carriage returns in this way.
    .replaceAll(/_x000D_/gi, '');
/** Joins the texts of a cell with several formats, without phonetic hints. */
const textIn = (xml: string) =>
  [...xml.replaceAll(/<rPh\b[\s\S]*?<\/rPh>/g, '').matchAll(/<t\b[^>]*>([^<]*)<\/t>/g)]
    .map(([, text = '']) => decodeEntities(text))
    .join('');

/** Zero-based column of a cell reference: "B7" is 1. */
const columnOf = (reference: string) =>
  Array.from(/^[A-Z]+/.exec(reference)?.[0] ?? '').reduce(
    (column, letter) => column * 26 + letter.charCodeAt(0) - 64,
    0,
  ) - 1;

type Links = ReadonlyMap<string | undefined, string | undefined>;
const linksIn = (xml: string): Links =>
  new Map(
    [...xml.matchAll(/<Relationship\b[^>]*>/g)].map(([link]) => [
      /\bId="([^"]*)"/.exec(link)?.[1],
      /\bTarget="([^"]*)"/.exec(link)?.[1],
    ]),
  );

/** Cells that only contain a link label, such as "官网"; the linked address is used instead. */
const ONLY_LINK = /^(?:官网|网站|网址|链接|查看|点击.{0,4}|links?|website|homepage|visit|view)$/i;
function fillLinks(rows: Rows, xml: string, links: Links): void {
  for (const [cell] of xml.matchAll(/<hyperlink\b[^>]*>/g)) {
    const [, column = '', number] = /\bref="([A-Z]+)(\d+)"/.exec(cell) ?? [];
    const row = rows.get(Number(number));
    const address = links.get(/\br:id="([^"]*)"/.exec(cell)?.[1]);
    if (row && address && ONLY_LINK.test(row[columnOf(column)]?.trim() ?? ''))
      row[columnOf(column)] = decodeEntities(address);
  }
}

/** Indexes of the cell styles that show dates. */
function dateStyles(xml: string): ReadonlySet<string> {
  const own = new Map(
    [...xml.matchAll(/<numFmt\b[^>]*\bnumFmtId="(\d+)"[^>]*\bformatCode="([^"]*)"/g)].map(
      ([, id, code = '']) => [Number(id), decodeEntities(code)],
    ),
  );
  const formats =
    /<cellXfs\b[\s\S]*?<\/cellXfs>/.exec(xml)?.[0].matchAll(/<xf\b[^>]*?\bnumFmtId="(\d+)"/g) ?? [];
  return new Set(
    [...formats].flatMap(([, id], style) => (isDateFormat(Number(id), own) ? String(style) : [])),
  );
}

/** Some programs write a phone number as 1.3800138E10. */
const NUMBER = /^-?\d+(?:\.\d+)?(?:E[-+]?\d+)?$/i;

function readSheet(xml: string, links: Links, shared: readonly string[], dates: ReadonlySet<string>): Table {
  const rows: Rows = new Map();
  for (const [, aboutRow = '', cells = ''] of xml.matchAll(/<row\b([^>]*?)(?:\/>|>([\s\S]*?)<\/row>)/g)) {
    const row: string[] = [];
    for (const [, about = '', content = ''] of cells.matchAll(/<c\b([^>]*?)(?:\/>|>([\s\S]*?)<\/c>)/g)) {
      const value = /<v\b[^>]*>([^<]*)<\/v>/.exec(content)?.[1] ?? '';
      const reference = /\br="([A-Z]+\d+)"/.exec(about)?.[1];
      const setCell = (text: string) => write(row, reference ? columnOf(reference) : row.length, text);
      // Errors such as "#N/A" count as empty.
      if (/\bt="e"/.test(about)) setCell('');
      else if (/\bt="s"/.test(about)) setCell(shared[Number(value)] ?? '');
      else if (/\bt="inlineStr"/.test(about)) setCell(textIn(content));
      else if (/\bt="str"/.test(about) || !NUMBER.test(value)) setCell(decodeEntities(value));
      else setCell(numberText(Number(value), dates.has(/\bs="(\d+)"/.exec(about)?.[1] ?? '')));
    }
    rows.set(Number(/\br="(\d+)"/.exec(aboutRow)?.[1] ?? rows.size + 1), row);
  }
  fillLinks(rows, xml, links);
  for (const [, column = '', top, , bottom] of xml.matchAll(/<mergeCell ref="([A-Z]+)(\d+):([A-Z]+)(\d+)"/g))
    fillMerged(rows, columnOf(column), Number(top), Number(bottom));
  return [...rows.values()];
}

/** The paths of the visible sheets, in their order. */
function sheetsIn(files: ReadonlyMap<string, unknown>, text: (name: string) => string): string[] {
  const places = linksIn(text('xl/_rels/workbook.xml.rels'));
  return [...text('xl/workbook.xml').matchAll(/<sheet\b[^>]*>/g)]
    .filter(([sheet]) => !/\bstate="(?:hidden|veryHidden)"/.test(sheet))
    .map(([sheet]) => `xl/${places.get(/\br:id="([^"]*)"/.exec(sheet)?.[1])?.replace(/^\/?xl\//, '')}`)
    .filter((name) => files.has(name));
}

function readWorkbook(content: Uint8Array): Table[] {
  const files = unzip(content);
  // Some programs prefix all element names.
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

/**
 * Reads a file by its content, because names and extensions may be wrong. Throws when it contains no table.
 */
export function readTables(name: string, content: Uint8Array): Table[] {
  if (content[0] === 0x50 && content[1] === 0x4b) return readWorkbook(content);
  if (isOldWorkbook(content)) return readOldWorkbook(content);
  const text = decodeText(content);
  if (text.includes('\0')) throw new Error('Not a table');
  if (/^\s*<(?:[!?a-z])/i.test(text)) return readPage(text);
  if (/\.json\s*$/i.test(name)) return readRecords(text);
  return [readSeparated(text.replace(/^sep=.\r?\n/, ''), findSeparator(text))];
}
