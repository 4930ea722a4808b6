import { unzip } from '../../files/zip';
import type { Table } from './cells';
import { decodeEntities } from './xml-entities';

const textIn = (xml: string) =>
  [...xml.matchAll(/<t\b[^>]*>([^<]*)<\/t>/g)].map(([, text = '']) => decodeEntities(text)).join('');
const attribute = (xml: string, name: string) => new RegExp(`\\b${name}="([^"]*)"`).exec(xml)?.[1];

/** Zero-based column of a cell reference: "B7" is 1. */
const columnOf = (reference: string) =>
  Array.from(/^[A-Z]+/.exec(reference)?.[0] ?? '').reduce(
    (column, letter) => column * 26 + letter.charCodeAt(0) - 64,
    0,
  ) - 1;

/** The cell styles that show a number as a date, by their position. */
function dateStyles(xml: string): boolean[] {
  const ownFormats = new Map(
    [...xml.matchAll(/<numFmt\b[^>]*>/g)].map(([format]) => [
      attribute(format, 'numFmtId'),
      attribute(format, 'formatCode') ?? '',
    ]),
  );
  const [styles = ''] = /<cellXfs\b[\s\S]*?<\/cellXfs>/.exec(xml) ?? [];
  return [...styles.matchAll(/<xf\b[^>]*>/g)].map(([style]) => {
    const id = attribute(style, 'numFmtId') ?? '';
    const own = ownFormats.get(id);
    return own === undefined
      ? /^(?:1[4-7]|22)$/.test(id)
      : /[dmy]/i.test(own.replaceAll(/"[^"]*"|\[[^\]]*\]/g, ''));
  });
}

/** Some programs write a phone number as 1.3800138E10. */
const NUMBER = /^-?\d+(?:\.\d+)?(?:E[-+]?\d+)?$/i;
/** Rounds away binary errors such as 1.1000000000000001. Dates are stored as days; 25,569 is 1970-01-01. */
const numberText = (value: number, isDate = false): string =>
  isDate
    ? new Date(Math.round((value - 25_569) * 86_400) * 1000).toISOString().slice(0, 10)
    : String(Number(value.toPrecision(15)));

function readSheet(xml: string, shared: readonly string[], dates: readonly boolean[]): Table {
  return [...xml.matchAll(/<row\b[^>]*?(?:\/>|>([\s\S]*?)<\/row>)/g)].map(([, cells = '']) => {
    const row: string[] = [];
    for (const [, about = '', content = ''] of cells.matchAll(/<c\b([^>]*?)(?:\/>|>([\s\S]*?)<\/c>)/g)) {
      const value = /<v\b[^>]*>([^<]*)<\/v>/.exec(content)?.[1] ?? '';
      const [type, reference] = [attribute(about, 't'), attribute(about, 'r')];
      // Empty cells may be missing.
      const column = reference ? columnOf(reference) : row.length;
      while (row.length < column) row.push('');
      if (type === 's') row[column] = shared[Number(value)] ?? '';
      else if (type === 'inlineStr') row[column] = textIn(content);
      else if (type === 'str' || !NUMBER.test(value)) row[column] = decodeEntities(value);
      else row[column] = numberText(Number(value), dates[Number(attribute(about, 's'))]);
    }
    return row;
  });
}

/** Reads the visible sheets of an ".xlsx" file. Throws if it is not a workbook. */
export function readWorkbook(content: Uint8Array): Table[] {
  const files = unzip(content);
  const text = (name: string) => new TextDecoder().decode(files.get(name));
  const shared = [...text('xl/sharedStrings.xml').matchAll(/<si\b[^>]*?(?:\/>|>([\s\S]*?)<\/si>)/g)].map(
    ([, xml = '']) => textIn(xml),
  );
  const dates = dateStyles(text('xl/styles.xml'));
  const places = new Map(
    [...text('xl/_rels/workbook.xml.rels').matchAll(/<Relationship\b[^>]*>/g)].map(([link]) => [
      attribute(link, 'Id'),
      `xl/${attribute(link, 'Target')?.replace(/^\/?xl\//, '')}`,
    ]),
  );
  const sheets = [...text('xl/workbook.xml').matchAll(/<sheet\b[^>]*>/g)]
    .filter(([sheet]) => !/hidden/i.test(attribute(sheet, 'state') ?? ''))
    .map(([sheet]) => places.get(attribute(sheet, 'r:id')) ?? '')
    .filter((name) => files.has(name));
  if (!sheets.length) throw new Error('Not a workbook');
  return sheets.map((name) => readSheet(text(name), shared, dates));
}
