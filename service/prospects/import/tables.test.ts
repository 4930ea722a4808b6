import { expect, test } from 'vitest';
import { zip } from '../../files/zip';
import { readTables, UnsupportedWorkbook } from './tables';

const utf8 = (text: string) => new TextEncoder().encode(text);
/** A workbook as spreadsheet programs write it: shared strings, missing empty cells, sheets in any order. */
const WORKBOOK = zip([
  {
    name: 'xl/workbook.xml',
    content:
      '<sheets><sheet name="旧" state="hidden" r:id="r2"/><sheet name="新" sheetId="7" r:id="r1"/></sheets>',
  },
  {
    name: 'xl/_rels/workbook.xml.rels',
    content:
      '<Relationship Id="r1" Target="worksheets/sheet1.xml"/><Relationship Id="r2" Target="/xl/worksheets/sheet2.xml"/>',
  },
  { name: 'xl/worksheets/sheet2.xml', content: '<row><c><v>1</v></c></row>' },
  {
    name: 'xl/styles.xml',
    content:
      '<numFmt numFmtId="170" formatCode="yyyy\\-m\\-d"/><cellStyleXfs><xf numFmtId="14"/></cellStyleXfs><cellXfs><xf numFmtId="0"/><xf fontId="0" numFmtId="170"/></cellXfs>',
  },
  {
    name: 'xl/sharedStrings.xml',
    content:
      '<sst><si><t>公司</t></si><si/><si><t>東京\n商会</t></si><si><r><t>Sun </t></r><r><rPr/><t xml:space="preserve">&amp; Co</t></r></si></sst>',
  },
  {
    name: 'xl/worksheets/sheet1.xml',
    content:
      '<sheetData><row r="1"><c r="A1" t="s"><v>0</v></c><c r="C1"><v>1.1000000000000001</v></c></row><row r="2"><c r="A2" s="1"/><c r="B2" t="s"><v>3</v></c><c r="D2" t="s"><v>2</v></c></row><row r="3"/><row r="4"><c r="A4"><v>1.3800138E10</v></c><c r="C4" s="1" t="n"><v>43832</v></c></row></sheetData>',
  },
]);

test.each([
  [
    'a workbook',
    'a.xlsx',
    WORKBOOK,
    [['公司', '', '1.1'], ['', 'Sun & Co', '', '東京\n商会'], [], ['13800138000', '', '2020-01-02']],
  ],
  [
    'quotes that hold separators',
    'a.csv',
    utf8('\uFEFFa,"b, ""c""\nd"\r\n1,2'),
    [
      ['a', 'b, "c"\nd'],
      ['1', '2'],
    ],
  ],
  [
    'semicolons beside many commas',
    'a.csv',
    utf8('a;b\n1;5, Mill Lane, York, UK'),
    [
      ['a', 'b'],
      ['1', '5, Mill Lane, York, UK'],
    ],
  ],
  [
    'Unicode text under another name, with tabs',
    'a.csv',
    Uint8Array.from(Buffer.from('\uFEFF公司\t电话\r\nA, B\t0123', 'utf16le')),
    [
      ['公司', '电话'],
      ['A, B', '0123'],
    ],
  ],
  [
    'a European list',
    'a.csv',
    Uint8Array.from(Buffer.from('Müller, Größe & Söhne;+49 30', 'latin1')),
    [['Müller, Größe & Söhne', '+49 30']],
  ],
  [
    'Chinese from an older program',
    'a.tsv',
    Uint8Array.from([0xb9, 0xab, 0xcb, 0xbe, 0x09, 0x31]),
    [['公司', '1']],
  ],
  [
    'records',
    'a.json',
    utf8('{"companies":[{"name":"A"},{"name":"B","emails":["x","y"]}]}'),
    [
      ['name', 'emails'],
      ['A', ''],
      ['B', 'x; y'],
    ],
  ],
])('reads %s', (_what, name, content, rows) => {
  expect(readTables(name, content)).toEqual([rows]);
});

test.each([
  ['a web page', utf8('<html><table><tr><td>公司</table></html>'), 'Not a table'],
  ['a picture', Uint8Array.from([0xff, 0xd8, 0, 0, 44, 49]), 'Not a table'],
  ['an old or locked workbook', Uint8Array.from(Buffer.from('d0cf11e0a1b11ae1', 'hex')), UnsupportedWorkbook],
])('rejects %s', (_what, content, error) => {
  expect(() => readTables('a.xls', content)).toThrow(error);
});
