import { escapeHtml } from '../core';
import { contentType, OFFICE, packOffice, XML_DECLARATION } from './office-package';

export const XLSX_TYPE = 'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet';

/** "A", "Z", "AA". */
const columnName = (at: number): string =>
  (at < 26 ? '' : columnName(Math.floor(at / 26) - 1)) + String.fromCharCode(65 + (at % 26));

/** Creates a workbook with one sheet. Cells have explicit references, because only Excel reads them without. */
export function xlsx(rows: (string | number)[][], sheet = '名单'): Uint8Array {
  const cells = rows.map((row, index) => {
    const cellElements = row.map((value, column) =>
      typeof value === 'number'
        ? `<c r="${columnName(column)}${index + 1}"><v>${value}</v></c>`
        : `<c r="${columnName(column)}${index + 1}" t="inlineStr"><is><t xml:space="preserve">${escapeHtml(value)}</t></is></c>`,
    );
    return `<row r="${index + 1}">${cellElements.join('')}</row>`;
  });
  const main = `${OFFICE}/spreadsheetml/2006/main`;
  const links = `${OFFICE}/officeDocument/2006/relationships`;
  return packOffice(
    contentType('xl/workbook.xml', 'spreadsheetml.sheet.main') +
      contentType('xl/worksheets/sheet1.xml', 'spreadsheetml.worksheet'),
    'xl/workbook.xml',
    [
      {
        name: 'xl/workbook.xml',
        content: `${XML_DECLARATION}<workbook xmlns="${main}" xmlns:r="${links}"><sheets><sheet name="${escapeHtml(sheet)}" sheetId="1" r:id="r1"/></sheets></workbook>`,
      },
      {
        name: 'xl/_rels/workbook.xml.rels',
        content: `${XML_DECLARATION}<Relationships xmlns="${OFFICE}/package/2006/relationships"><Relationship Id="r1" Type="${links}/worksheet" Target="worksheets/sheet1.xml"/></Relationships>`,
      },
      {
        name: 'xl/worksheets/sheet1.xml',
        content: `${XML_DECLARATION}<worksheet xmlns="${main}"><sheetData>${cells.join('')}</sheetData></worksheet>`,
      },
    ],
  );
}

type Column<Item> = readonly [title: string, read: (item: Item) => string | number | null | undefined];
export type Columns<Item> = readonly Column<Item>[];
/** Rows for the items, below the titles of the columns. */
export const toRows = <Item>(columns: Columns<Item>, items: readonly Item[]): (string | number)[][] => [
  columns.map(([title]) => title),
  ...items.map((item) => columns.map(([, read]) => read(item) ?? '')),
];
