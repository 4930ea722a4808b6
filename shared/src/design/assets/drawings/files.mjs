// @ts-check
import { line, lit, moved, oval, shape } from './pen.mjs';

const PAGE = 'M24 5H58L81 28V84A11 11 0 0 1 70 95H24A11 11 0 0 1 13 84V16A11 11 0 0 1 24 5Z';
const FOLD = 'M58 5L81 28H66A8 8 0 0 1 58 20Z';

/** A file icon in the colour of its file type. @param {string} light @param {string} deep @param {string} mark */
const sheet = (light, deep, mark) => () =>
  moved(shape(PAGE, lit(light, deep)) + shape(FOLD, '#fff', 'opacity=".45"') + mark, 'translate(3 0)');
const white = (/** @type {string} */ d, width = 6) => line(d, width, '#fff');
const letters = (/** @type {string} */ text, size = 40, y = 75) =>
  `<text x="47" y="${y}" text-anchor="middle" font-family="Noto Sans CJK SC" font-weight="700" font-size="${size}" fill="#fff" stroke="#fff" stroke-width="1.200">${text}</text>`;

export const files = {
  pdf: sheet('#FF8A7E', '#E5483F', letters('PDF', 29, 71)),
  docx: sheet('#6FA8FF', '#3468DC', letters('W', 44)),
  xlsx: sheet('#5FD39A', '#1E9C63', letters('X', 46)),
  pptx: sheet('#FFA66B', '#EE6A32', letters('P', 46)),
  csv: sheet('#8BDB9B', '#3FAE68', white('M28 44H66V78H28ZM28 55.500H66M28 66.500H66M41 44V78', 4.6)),
  rtf: sheet('#A99BF5', '#7461DC', letters('A', 36, 66) + white('M28 78H66', 5)),
  html: sheet('#FFC15E', '#EE8E1F', white('M36 48L25 60L36 72M58 48L69 60L58 72M51 44L43 76', 5.6)),
  md: sheet('#8CA0B8', '#566B86', white('M26 74V50L36 62L46 50V74M62 49V72M54 65L62 74L70 65', 5.4)),
  txt: sheet('#B4C1D0', '#8193A8', white('M28 46H66M28 60H66M28 74H52', 5.8)),
  tendata: sheet(
    '#5FE0CE',
    '#1FA595',
    shape('M23 68H71L65.500 79.500Q64.500 82 62 82H32Q29.500 82 28.500 79.500Z', '#fff') +
      shape('M31 56H42V65H31ZM44.500 56H55.500V65H44.500ZM44.500 44.500H55.500V53.500H44.500Z', '#fff') +
      white('M62 65V50', 4.4) +
      oval(62, 48, 3, 3, '#fff'),
  ),
};
/** A report that the assistant wrote: figures above, text below. */
export const report = sheet(
  '#8FD4FF',
  '#3F9FE4',
  white('M30 54V45M42 54V37M54 54V47', 6.4) + white('M28 66H66M28 78H54', 5.6),
);
export const SHEET = Object.values(files);
