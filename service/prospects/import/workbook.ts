import { unzip } from '../../files/zip';
import { fillMerged, isDateFormat, numberText, write, type Rows, type Table } from './cells';
import { decodeEntities } from './xml-entities';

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

/** Reads the visible sheets of an ".xlsx" file. Throws if it is not a workbook. */
export function readWorkbook(content: Uint8Array): Table[] {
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
