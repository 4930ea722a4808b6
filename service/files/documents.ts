import { escapeHtml } from '../core/answers';
import { zip } from './zip';

interface Line {
  text: string;
  /** 1 to 3 for headings, 0 for everything else. */
  level: number;
}

/** Markdown as the lines of a plain document. */
function linesOf(markdown: string): Line[] {
  return markdown
    .split('\n')
    .filter((line) => !/^\s*\|?[\s:|-]+\|[\s:|-]*$/.test(line) && line.trim() !== '---')
    .map((line) => {
      const level = Math.min(3, /^#+/.exec(line)?.[0].length ?? 0);
      const text = line
        .replace(/^#+\s*|^>\s?/, '')
        .replace(/^\|(.*)\|\s*$/, (_row, cells: string) =>
          cells
            .split('|')
            .map((cell) => cell.trim())
            .join('    '),
        )
        .replace(/^(\s*)[-*]\s+/, '$1• ')
        .replaceAll(/\*\*|`/g, '');
      return { text, level };
    });
}

const XML = '<?xml version="1.0" encoding="UTF-8" standalone="yes"?>';
const OFFICE = 'http://schemas.openxmlformats.org';

const packed = (kind: string, main: string, files: { name: string; content: string }[]) =>
  zip([
    {
      name: '[Content_Types].xml',
      content: `${XML}<Types xmlns="${OFFICE}/package/2006/content-types"><Default Extension="rels" ContentType="application/vnd.openxmlformats-package.relationships+xml"/><Default Extension="xml" ContentType="application/xml"/>${kind}</Types>`,
    },
    {
      name: '_rels/.rels',
      content: `${XML}<Relationships xmlns="${OFFICE}/package/2006/relationships"><Relationship Id="r1" Type="${OFFICE}/officeDocument/2006/relationships/officeDocument" Target="${main}"/></Relationships>`,
    },
    ...files,
  ]);
const part = (name: string, type: string) =>
  `<Override PartName="/${name}" ContentType="application/vnd.openxmlformats-officedocument.${type}+xml"/>`;

export function docx(markdown: string): Uint8Array {
  const paragraphs = linesOf(markdown).map(({ text, level }) => {
    const look = level ? `<w:rPr><w:b/><w:sz w:val="${40 - level * 4}"/></w:rPr>` : '';
    return `<w:p><w:r>${look}<w:t xml:space="preserve">${escapeHtml(text)}</w:t></w:r></w:p>`;
  });
  const content = `${XML}<w:document xmlns:w="${OFFICE}/wordprocessingml/2006/main"><w:body>${paragraphs.join('')}</w:body></w:document>`;
  return packed(part('word/document.xml', 'wordprocessingml.document.main'), 'word/document.xml', [
    { name: 'word/document.xml', content },
  ]);
}

/** A workbook with one sheet. */
export function xlsx(rows: (string | number)[][], sheet = '名单'): Uint8Array {
  const cells = rows.map((row) => {
    const written = row.map((value) =>
      typeof value === 'number'
        ? `<c><v>${value}</v></c>`
        : `<c t="inlineStr"><is><t>${escapeHtml(value)}</t></is></c>`,
    );
    return `<row>${written.join('')}</row>`;
  });
  const main = `${OFFICE}/spreadsheetml/2006/main`;
  const links = `${OFFICE}/officeDocument/2006/relationships`;
  return packed(
    part('xl/workbook.xml', 'spreadsheetml.sheet.main') + part('xl/sheet1.xml', 'spreadsheetml.worksheet'),
    'xl/workbook.xml',
    [
      {
        name: 'xl/workbook.xml',
        content: `${XML}<workbook xmlns="${main}" xmlns:r="${links}"><sheets><sheet name="${escapeHtml(sheet)}" sheetId="1" r:id="r1"/></sheets></workbook>`,
      },
      {
        name: 'xl/_rels/workbook.xml.rels',
        content: `${XML}<Relationships xmlns="${OFFICE}/package/2006/relationships"><Relationship Id="r1" Type="${links}/worksheet" Target="sheet1.xml"/></Relationships>`,
      },
      {
        name: 'xl/sheet1.xml',
        content: `${XML}<worksheet xmlns="${main}"><sheetData>${cells.join('')}</sheetData></worksheet>`,
      },
    ],
  );
}

const WIDTH = 46;
const PAGE_LINES = 44;

/** Breaks a line for the page; Latin letters are half as wide as Chinese ones. */
function wrapped({ text, level }: Line): Line[] {
  const rows = [''];
  let width = 0;
  for (const sign of text) {
    const size = sign.charCodeAt(0) < 0x2e80 ? 0.5 : 1;
    if (width + size > WIDTH - level * 4) {
      rows.push('');
      width = 0;
    }
    rows[rows.length - 1] += sign;
    width += size;
  }
  return rows.map((row) => ({ text: row, level }));
}

/** Text of a PDF in UTF-16, which is what its font is told to read. */
const hex = (text: string) => Buffer.from(text, 'utf16le').swap16().toString('hex');

/** A plain PDF; readers bring the Chinese font themselves. */
export function pdf(markdown: string): Uint8Array {
  const lines = linesOf(markdown).flatMap(wrapped);
  const pages = Array.from({ length: Math.ceil(lines.length / PAGE_LINES) || 1 }, (_, page) =>
    lines.slice(page * PAGE_LINES, (page + 1) * PAGE_LINES),
  );
  const objects = [
    '<</Type/Catalog/Pages 2 0 R>>',
    `<</Type/Pages/Count ${pages.length}/Kids[${pages.map((_, page) => `${5 + page * 2} 0 R`).join(' ')}]>>`,
    '<</Type/Font/Subtype/Type0/BaseFont/STSong-Light/Encoding/UniGB-UTF16-H/DescendantFonts[4 0 R]>>',
    '<</Type/Font/Subtype/CIDFontType0/BaseFont/STSong-Light/CIDSystemInfo<</Registry(Adobe)/Ordering(GB1)/Supplement 4>>/DW 1000/W[1 95 500]/FontDescriptor<</Type/FontDescriptor/FontName/STSong-Light/Flags 4/FontBBox[-25 -254 1000 880]/ItalicAngle 0/Ascent 880/Descent -120/CapHeight 880/StemV 93>>>>',
  ];
  pages.forEach((page, index) => {
    const text = page.map(
      ({ text: row, level }) => `/F1 ${level ? 18 - level * 2 : 10.5} Tf<${hex(row)}>Tj T*`,
    );
    const content = `BT 56 790 Td 16.5 TL\n${text.join('\n')}\nET`;
    objects.push(
      `<</Type/Page/Parent 2 0 R/MediaBox[0 0 595 842]/Resources<</Font<</F1 3 0 R>>>>/Contents ${6 + index * 2} 0 R>>`,
      `<</Length ${content.length}>>stream\n${content}\nendstream`,
    );
  });
  let file = '%PDF-1.4\n';
  const places = objects.map((object, index) => {
    const place = file.length;
    file += `${index + 1} 0 obj${object}endobj\n`;
    return `${String(place).padStart(10, '0')} 00000 n \n`;
  });
  const table = `xref\n0 ${places.length + 1}\n0000000000 65535 f \n${places.join('')}`;
  return Buffer.from(
    `${file}${table}trailer<</Size ${places.length + 1}/Root 1 0 R>>\nstartxref\n${file.length}\n%%EOF`,
    'latin1',
  );
}
