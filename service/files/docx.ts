import { escapeHtml } from '../core';
import { blocksOf, type Block, type TextRun } from './document-blocks';
import { contentType, OFFICE, packOffice, XML_DECLARATION } from './office-package';
import { toWordDrawing, type Picture } from './picture';

export const DOCX_TYPE = 'application/vnd.openxmlformats-officedocument.wordprocessingml.document';

/** The font size of normal text and of each heading level, in half points. */
const FONT_SIZES = [21, 36, 30, 26, 24, 22, 22];

const toRunsXml = (text: TextRun[], size: number, bold = false) =>
  text
    .map((run) => {
      const properties = `${run.bold || bold ? '<w:b/>' : ''}${run.isStruck ? '<w:strike/>' : ''}<w:sz w:val="${size}"/>`;
      const lines = run.text.split('\n').map((line) => `<w:t xml:space="preserve">${escapeHtml(line)}</w:t>`);
      return `<w:r><w:rPr>${properties}</w:rPr>${lines.join('<w:br/>')}</w:r>`;
    })
    .join('');

function toWordXml({ level, inset, rows, mark, text, picture }: Block, pictures: Picture[]): string {
  if (picture) return `<w:p>${toWordDrawing(picture, pictures.push(picture))}</w:p>`;
  if (!rows) {
    const style = level ? `<w:keepNext/><w:outlineLvl w:val="${level - 1}"/>` : '';
    const format = `${style}<w:spacing w:before="${level ? 240 : 0}" w:after="100"/><w:ind w:left="${inset * 360}"/>`;
    return `<w:p><w:pPr>${format}</w:pPr>${toRunsXml([{ text: mark }, ...text], FONT_SIZES[level] ?? 21, level > 0)}</w:p>`;
  }
  const edges = ['top', 'left', 'bottom', 'right', 'insideH', 'insideV']
    .map((edge) => `<w:${edge} w:val="single" w:sz="4" w:color="CCCCCC"/>`)
    .join('');
  const lines = rows.map((cells, row) => {
    const boxes = cells.map(
      (cell) => `<w:tc><w:tcPr/><w:p>${toRunsXml(cell.text, FONT_SIZES[0]!, row === 0)}</w:p></w:tc>`,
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
  const content = `${XML_DECLARATION}<w:document xmlns:w="${OFFICE}/wordprocessingml/2006/main" xmlns:r="${links}"><w:body>${body}</w:body></w:document>`;
  const media = pictures.map(
    (_, index) => `<Relationship Id="p${index + 1}" Type="${links}/image" Target="media/${index + 1}.jpeg"/>`,
  );
  return packOffice(contentType('word/document.xml', 'wordprocessingml.document.main'), 'word/document.xml', [
    { name: 'word/document.xml', content },
    {
      name: 'word/_rels/document.xml.rels',
      content: `${XML_DECLARATION}<Relationships xmlns="${OFFICE}/package/2006/relationships">${media.join('')}</Relationships>`,
    },
    ...pictures.map(({ file }, index) => ({ name: `word/media/${index + 1}.jpeg`, content: file })),
  ]);
}
