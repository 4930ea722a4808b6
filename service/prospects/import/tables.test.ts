import { inflateRawSync } from 'node:zlib';
import { expect, test } from 'vitest';
import { zip } from '../../files/zip';
import { readTables } from './tables';

const utf8 = (text: string) => new TextEncoder().encode(text);
/**
 * A workbook as spreadsheet programs write it: shared strings, missing empty and merged cells, sheets in any
 * order.
 */
const WORKBOOK = zip([
  {
    name: 'xl/workbook.xml',
    content:
      '<x:sheets><x:sheet name="旧" state="hidden" r:id="r2"/><x:sheet name="新" sheetId="7" r:id="r1"/></x:sheets>',
  },
  {
    name: 'xl/_rels/workbook.xml.rels',
    content:
      '<Relationship Id="r1" Target="worksheets/sheet1.xml"/><Relationship Id="r2" Target="/xl/worksheets/sheet2.xml"/>',
  },
  {
    name: 'xl/worksheets/_rels/sheet1.xml.rels',
    content: '<Relationship Id="r9" Target="https://a.example/?a&amp;b" TargetMode="External"/>',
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
      '<sst><si><t>公司</t></si><si/><si><t>東京_x000D_\n商会</t><rPh sb="0" eb="2"><t>トウキョウ</t></rPh></si><si><r><t>Sun </t></r><r><rPr/><t xml:space="preserve">&amp; Co</t></r></si></sst>',
  },
  {
    name: 'xl/worksheets/sheet1.xml',
    content:
      '<sheetData><row r="1"><c r="A1" t="s"><v>0</v></c><c r="C1"><v>1.1000000000000001</v></c></row><row r="2"><c r="A2" s="1"/><c r="B2" t="s"><v>3</v></c><c r="C2" t="e"><v>#N/A</v></c><c r="D2" t="s"><v>2</v></c></row><row r="3"/><row r="4"><c r="A4"><v>1.3800138E10</v></c><c r="C4" s="1" t="n"><v>43832</v></c></row><row r="5"><c r="A5" t="str"><v>官网</v></c></row></sheetData><hyperlinks><hyperlink ref="A5" r:id="r9"/></hyperlinks><mergeCells><mergeCell ref="A1:D1"/><mergeCell ref="B2:B4"/></mergeCells>',
  },
]);

/** A workbook from before 2007 with a hidden sheet, a merged cell and a date. */
const OLD_WORKBOOK = inflateRawSync(
  Buffer.from(
    '7ZdLT1NBFMd/M729fQClLT6AGDR3Y9QQkYpiwqM0LggJROnCjYlAwNZQgim4YEd8rNSED+DGuHKlbjQxLvADGA1LExMwIW41YeEC' +
      'es09ty0XcMHDoJj+mznp/O8598ycOXNm7qePscWnrxqX2IQufBTsEKaHU4AudaJu32kF27ZLtF3BgcKabduFYjMAP8iaFzx8pf3f' +
      'zdnTPsC7/gEgCISAMFAFVAM1QASodUsAMSAO1AGHgMPAEeAoUA80VHLpn26D7A0GflWqJWqbNk6uzZqlMyVNlgQJpumjbcf+42jx' +
      'r4tnz/bH7eIak+QZZ4RJJhnftf8StmPjxClg8sewU/9eXGy90LoX36FgFEw/I/kPgdC8wgzAEpqXxnu5K3wFrnPbqSfpbCIx3Zdm' +
      'X5CSMQwrZwzzCjqVgULzBE2MBhlbXGSdyBei+U5kp1Q0GMrPX24vrtiKSoreY5GWyAgaxRux+SzMORr5LhZzxc3gVz3kucUwOZqM' +
      'NtqpR1mEB3rTZ6ka6E2fwCJLFovUTYsJJrAwBy2mmMJiYcZ53mQ00EEYNYP7axbFZkYZZVHqLqxsWvsKv7/8Zrh8xxZ+SPLlAWGe' +
      '+ZzMUiolvTkpSUr18AgnVxWrdMs5HJAMVN/GNCp39Wdao9rufHmoUctjxzMmqp9VcuQYI++YttDCeS45VuHyFo1u2KI1krrVaEap' +
      'lf8xSeAoQVaf/1joH7nSfUP408KfEXlXmFm5GLi4J/x997NAR8rlzZVrcnVwLwrQpeO8lrKX9ITjrfI7k0uRCdaRCXpPCXlRNniS' +
      'bHDj4SGvN7bU878xWV9Zrk92feqKqGi7PU20rKlE0yj3HE3n7uXTEalTMddlZjnpPHdHaxafa9F2cSrpMrrMHEv+PtDLRT/aG/ae' +
      'XYddSyuFvYIDil8=',
    'base64',
  ),
);

test.each([
  [
    'an old workbook',
    'a.xls',
    OLD_WORKBOOK,
    [
      ['公司', '电话', '日期'],
      ['Müller', '0049', '2020-01-02'],
      ['Müller', '12.5', '7'],
    ],
  ],
  [
    'a web page, as many programs export it',
    'a.xls',
    utf8(
      '<html><table border="1"><tr><th colspan="2">客户<th>电话</tr><tr>\n<td>A &amp; B</td><td/><td>1<br>2</td></tr></table></html>',
    ),
    [
      ['客户', '', '电话'],
      ['A & B', '', '1\n2'],
    ],
  ],
  [
    'a workbook',
    'a.xlsx',
    WORKBOOK,
    [
      ['公司', '', '1.1'],
      ['', 'Sun & Co', '', '東京\n商会'],
      ['', 'Sun & Co'],
      ['13800138000', 'Sun & Co', '2020-01-02'],
      ['https://a.example/?a&b'],
    ],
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
    Uint8Array.from(Buffer.from('\uFEFF公司\t电话\r\nA, B\t="0123"', 'utf16le')),
    [
      ['公司', '电话'],
      ['A, B', '0123'],
    ],
  ],
  [
    'a European list that names its separator',
    'a.csv',
    Uint8Array.from(Buffer.from("sep=;\r\nMüller, Größe & Söhne;'+49 30\r", 'latin1')),
    [['Müller, Größe & Söhne', '+49 30'], ['']],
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
  ['a web page without a table', utf8('<html><p>公司,电话</p></html>')],
  ['a picture', Uint8Array.from([0xff, 0xd8, 0, 0, 44, 49])],
])('rejects %s', (_what, content) => {
  expect(() => readTables('a.xls', content)).toThrow('Not a table');
});
