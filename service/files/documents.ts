import { escapeHtml } from '../core/responses';
import { blocksOf, type Block, type TextRun } from './document-blocks';
import { columnWidths, wrapText } from './line-layout';
import { toWordDrawing, toPdfObject, type Picture } from './picture';
import { zip, type Entry } from './zip';

const XML = '<?xml version="1.0" encoding="UTF-8" standalone="yes"?>';
const OFFICE = 'http://schemas.openxmlformats.org';

/** Characters that are invalid in XML; a single one would make the whole document unreadable. */
// oxlint-disable-next-line no-control-regex
const FORBIDDEN = /[\u0000-\u0008\u000B\u000C\u000E-\u001F\uFFFE\uFFFF]/g;

const packOffice = (kind: string, main: string, files: Entry[]) =>
  zip([
    {
      name: '[Content_Types].xml',
      content: `${XML}<Types xmlns="${OFFICE}/package/2006/content-types"><Default Extension="rels" ContentType="application/vnd.openxmlformats-package.relationships+xml"/><Default Extension="xml" ContentType="application/xml"/><Default Extension="jpeg" ContentType="image/jpeg"/>${kind}</Types>`,
    },
    {
      name: '_rels/.rels',
      content: `${XML}<Relationships xmlns="${OFFICE}/package/2006/relationships"><Relationship Id="r1" Type="${OFFICE}/officeDocument/2006/relationships/officeDocument" Target="${main}"/></Relationships>`,
    },
    ...files.map(({ name, content }) => ({
      name,
      content: typeof content === 'string' ? content.replaceAll(FORBIDDEN, '') : content,
    })),
  ]);
const contentType = (name: string, type: string) =>
  `<Override PartName="/${name}" ContentType="application/vnd.openxmlformats-officedocument.${type}+xml"/>`;

const HALF_POINTS = [21, 36, 30, 26, 24, 22, 22];

const runs = (list: TextRun[], size: number, bold = false) =>
  list
    .map((run) => {
      const properties = `${run.bold || bold ? '<w:b/>' : ''}<w:sz w:val="${size}"/>`;
      const lines = run.text.split('\n').map((line) => `<w:t xml:space="preserve">${escapeHtml(line)}</w:t>`);
      return `<w:r><w:rPr>${properties}</w:rPr>${lines.join('<w:br/>')}</w:r>`;
    })
    .join('');

function toWordXml({ level, inset, rows, mark, text, picture }: Block, pictures: Picture[]): string {
  if (picture) return `<w:p>${toWordDrawing(picture, pictures.push(picture))}</w:p>`;
  if (!rows) {
    const style = level ? `<w:keepNext/><w:outlineLvl w:val="${level - 1}"/>` : '';
    const format = `${style}<w:spacing w:before="${level ? 240 : 0}" w:after="100"/><w:ind w:left="${inset * 360}"/>`;
    return `<w:p><w:pPr>${format}</w:pPr>${runs([{ text: mark }, ...text], HALF_POINTS[level] ?? 21, level > 0)}</w:p>`;
  }
  const edges = ['top', 'left', 'bottom', 'right', 'insideH', 'insideV']
    .map((edge) => `<w:${edge} w:val="single" w:sz="4" w:color="CCCCCC"/>`)
    .join('');
  const lines = rows.map((cells, row) => {
    const boxes = cells.map(
      (cell) => `<w:tc><w:tcPr/><w:p>${runs(cell.text, HALF_POINTS[0]!, row === 0)}</w:p></w:tc>`,
    );
    return `<w:tr>${boxes.join('')}</w:tr>`;
  });
  const properties = `<w:tblPr><w:tblW w:w="5000" w:type="pct"/><w:tblBorders>${edges}</w:tblBorders></w:tblPr>`;
  const columns = rows[0]?.length ?? 1;
  const grid = `<w:tblGrid>${`<w:gridCol w:w="${Math.round(9000 / columns)}"/>`.repeat(columns)}</w:tblGrid>`;
  return `<w:tbl>${properties}${grid}${lines.join('')}</w:tbl><w:p/>`;
}

/** Creates a Word document with headings, lists and tables. */
export function docx(markdown: string): Uint8Array {
  const pictures: Picture[] = [];
  const body = blocksOf(markdown)
    .map((one) => toWordXml(one, pictures))
    .join('');
  const links = `${OFFICE}/officeDocument/2006/relationships`;
  const content = `${XML}<w:document xmlns:w="${OFFICE}/wordprocessingml/2006/main" xmlns:r="${links}"><w:body>${body}</w:body></w:document>`;
  const media = pictures.map(
    (_, index) => `<Relationship Id="p${index + 1}" Type="${links}/image" Target="media/${index + 1}.jpeg"/>`,
  );
  return packOffice(contentType('word/document.xml', 'wordprocessingml.document.main'), 'word/document.xml', [
    { name: 'word/document.xml', content },
    {
      name: 'word/_rels/document.xml.rels',
      content: `${XML}<Relationships xmlns="${OFFICE}/package/2006/relationships">${media.join('')}</Relationships>`,
    },
    ...pictures.map(({ file }, index) => ({ name: `word/media/${index + 1}.jpeg`, content: file })),
  ]);
}

/** "A", "Z", "AA". */
const columnName = (at: number): string =>
  (at < 26 ? '' : columnName(Math.floor(at / 26) - 1)) + String.fromCharCode(65 + (at % 26));

/**
 * Creates a workbook with one sheet. Cells have explicit references, because only Excel reads them without.
 */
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
        content: `${XML}<workbook xmlns="${main}" xmlns:r="${links}"><sheets><sheet name="${escapeHtml(sheet)}" sheetId="1" r:id="r1"/></sheets></workbook>`,
      },
      {
        name: 'xl/_rels/workbook.xml.rels',
        content: `${XML}<Relationships xmlns="${OFFICE}/package/2006/relationships"><Relationship Id="r1" Type="${links}/worksheet" Target="worksheets/sheet1.xml"/></Relationships>`,
      },
      {
        name: 'xl/worksheets/sheet1.xml',
        content: `${XML}<worksheet xmlns="${main}"><sheetData>${cells.join('')}</sheetData></worksheet>`,
      },
    ],
  );
}

/** In points: an A4 page with its margins. */
const [LEFT, TOP, WIDTH, BOTTOM] = [56, 786, 483, 60];
const SIZES = [10.5, 18, 15, 13, 12, 11, 11];

/** Removes accents that the standard fonts do not contain. */
const withoutAccent = (sign: string): string =>
  sign >= 'Ā' && sign <= 'ɏ' ? (sign.normalize('NFD')[0] ?? '').replace('ł', 'l').replace('Ł', 'L') : sign;

/** Text operators for the two fonts of the page: Latin text in one byte per character, Chinese in UTF-16. */
const textOperators = (text: string, size: number): string =>
  (
    Array.from(text, withoutAccent)
      .join('')
      .match(/[ -ÿ]+|[^ -ÿ]+/g) ?? []
  )
    .map((words) =>
      words <= 'Ā'
        ? `/F2 ${size} Tf <${Buffer.from(words, 'latin1').toString('hex')}> Tj`
        : `/F1 ${size} Tf <${Buffer.from(words, 'utf16le').swap16().toString('hex')}> Tj`,
    )
    .join(' ');

/** The drawing operators of each page, and the pictures that they refer to. */
function layOutPages(markdown: string): { pages: string[]; pictures: Picture[] } {
  const pictures: Picture[] = [];
  const pages: string[][] = [[]];
  let y = TOP;
  const ensureSpace = (height: number) => {
    if (y - height >= BOTTOM) return;
    pages.push([]);
    y = TOP;
  };
  const write = (line: TextRun[], x: number, size: number, bold: boolean) => {
    const words = line.map(
      (run) => `${run.bold || bold ? '2 Tr 0.35 w' : '0 Tr'} ${textOperators(run.text, size)}`,
    );
    pages.at(-1)!.push(`BT ${x} ${y - size} Td ${words.join(' ')} ET`);
  };
  for (const { level, inset, rows, mark, text, picture } of blocksOf(markdown)) {
    if (picture) {
      const { width, height } = picture;
      ensureSpace(height);
      y -= height;
      pages.at(-1)!.push(`q ${width} 0 0 ${height} ${LEFT} ${y} cm /P${pictures.push(picture)} Do Q`);
      y -= 10;
      continue;
    }
    const size = SIZES[level] ?? 10.5;
    const step = size * 1.6;
    if (rows) {
      const widths = columnWidths(rows, size, WIDTH);
      const startOf = (at: number) => widths.slice(0, at).reduce((sum, width) => sum + width, LEFT);
      rows.forEach((cells, row) => {
        const texts = cells.map((cell, index) => wrapText(cell.text, size, (widths[index] ?? 0) - 10));
        const height = Math.max(...texts.map((lines) => lines.length)) * step + 5;
        ensureSpace(height);
        const top = y;
        texts.forEach((lines, column) => {
          lines.forEach((line, index) => {
            y = top - 4 - index * step;
            write(line, startOf(column) + 5, size, row === 0);
          });
        });
        y = top - height;
        pages.at(-1)!.push(`0.8 G 0.5 w ${LEFT} ${y} ${WIDTH} ${height} re S 0 G`);
      });
      y -= 10;
      continue;
    }
    const x = LEFT + inset * 16;
    const lines = wrapText([{ text: mark }, ...text], size, WIDTH - inset * 16);
    if (level) y -= size * 0.6;
    // Keeps a heading on the same page as the text that follows.
    ensureSpace(step * (level ? 3 : 1));
    for (const line of lines) {
      ensureSpace(step);
      write(line, x, size, level > 0);
      y -= step;
    }
    y -= 4;
  }
  return { pages: pages.map((orders) => orders.join('\n')), pictures };
}

/** Creates a plain PDF. The Chinese font is not embedded; PDF readers provide it. */
export function pdf(markdown: string): Uint8Array {
  const { pages, pictures } = layOutPages(markdown);
  const firstPicture = 5 + pages.length * 2;
  const pictureNames = pictures.map((_, index) => `/P${index + 1} ${firstPicture + index} 0 R`).join('');
  const objects = [
    '<</Type/Catalog/Pages 2 0 R>>',
    `<</Type/Pages/Count ${pages.length}/Kids[${pages.map((_, page) => `${5 + page * 2} 0 R`).join(' ')}]>>`,
    '<</Type/Font/Subtype/Type0/BaseFont/STSong-Light/Encoding/UniGB-UTF16-H/DescendantFonts[4 0 R]>>',
    '<</Type/Font/Subtype/CIDFontType0/BaseFont/STSong-Light/CIDSystemInfo<</Registry(Adobe)/Ordering(GB1)/Supplement 4>>/DW 1000/W[1 95 500]/FontDescriptor<</Type/FontDescriptor/FontName/STSong-Light/Flags 4/FontBBox[-25 -254 1000 880]/ItalicAngle 0/Ascent 880/Descent -120/CapHeight 880/StemV 93>>>>',
  ];
  pages.forEach((content, index) => {
    objects.push(
      `<</Type/Page/Parent 2 0 R/MediaBox[0 0 595 842]/Resources<</Font<</F1 3 0 R/F2<</Type/Font/Subtype/Type1/BaseFont/Helvetica/Encoding/WinAnsiEncoding>>>>/XObject<<${pictureNames}>>>>/Contents ${6 + index * 2} 0 R>>`,
      `<</Length ${content.length}>>stream\n${content}\nendstream`,
    );
  });
  objects.push(...pictures.map(toPdfObject));
  let file = '%PDF-1.4\n';
  const offsets = objects.map((object, index) => {
    const offset = file.length;
    file += `${index + 1} 0 obj\n${object}\nendobj\n`;
    return `${String(offset).padStart(10, '0')} 00000 n \n`;
  });
  const table = `xref\n0 ${offsets.length + 1}\n0000000000 65535 f \n${offsets.join('')}`;
  return Buffer.from(
    `${file}${table}trailer<</Size ${offsets.length + 1}/Root 1 0 R>>\nstartxref\n${file.length}\n%%EOF`,
    'latin1',
  );
}
