/** A JPEG picture in a document. */
export interface Picture {
  file: Buffer;
  /** In pixels. */
  columns: number;
  rows: number;
  /** In points. */
  width: number;
  height: number;
}

const START_OF_FRAME = new Set([0xc0, 0xc1, 0xc2]);

/** Reads a JPEG from a data URL; undefined for other addresses, since the local service fetches nothing. */
export function readPicture(address: string): Picture | undefined {
  const [, content] = /^data:image\/jpeg;base64,(.+)$/.exec(address) ?? [];
  if (!content) return undefined;
  const file = Buffer.from(content, 'base64');
  const density = (file[13] === 1 && file.readUInt16BE(14)) || 72;
  for (let at = 2; at + 9 < file.length; at += 2 + file.readUInt16BE(at + 2)) {
    if (!START_OF_FRAME.has(file[at + 1]!)) continue;
    const [rows, columns] = [file.readUInt16BE(at + 5), file.readUInt16BE(at + 7)];
    return { file, columns, rows, width: (columns * 72) / density, height: (rows * 72) / density };
  }
  return undefined;
}

const DRAWING = 'http://schemas.openxmlformats.org/drawingml/2006';
/** Word's unit of length (EMU), per point. */
const EMU = 12_700;

/** The XML of a Word document that shows the picture with this number. */
export function toWordDrawing({ width, height }: Picture, number: number): string {
  const [cx, cy] = [width, height].map((side) => Math.round(side * EMU));
  const name = `id="${number}" name="picture${number}"`;
  const shape = `<a:xfrm><a:off x="0" y="0"/><a:ext cx="${cx}" cy="${cy}"/></a:xfrm><a:prstGeom prst="rect"><a:avLst/></a:prstGeom>`;
  const picture = `<pic:pic xmlns:pic="${DRAWING}/picture"><pic:nvPicPr><pic:cNvPr ${name}/><pic:cNvPicPr/></pic:nvPicPr><pic:blipFill><a:blip r:embed="p${number}"/><a:stretch><a:fillRect/></a:stretch></pic:blipFill><pic:spPr>${shape}</pic:spPr></pic:pic>`;
  return `<w:r><w:drawing><wp:inline xmlns:wp="${DRAWING}/wordprocessingDrawing"><wp:extent cx="${cx}" cy="${cy}"/><wp:docPr ${name}/><a:graphic xmlns:a="${DRAWING}/main"><a:graphicData uri="${DRAWING}/picture">${picture}</a:graphicData></a:graphic></wp:inline></w:drawing></w:r>`;
}

/** The PDF object of a picture. */
export const toPdfObject = ({ file, columns, rows }: Picture): string =>
  `<</Type/XObject/Subtype/Image/Width ${columns}/Height ${rows}/ColorSpace/DeviceRGB/BitsPerComponent 8/Filter/DCTDecode/Length ${file.length}>>stream\n${file.toString('latin1')}\nendstream`;
