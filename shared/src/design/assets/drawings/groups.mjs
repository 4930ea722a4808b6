// @ts-check
import { demonstration, numbered } from './characters.mjs';
import { line, lit, moved, oval, shape } from './pen.mjs';

/** Illustrations of how prospects get into groups and pools. They contain no text, so they need no translation. */

/** @param {number} x @param {number} y @param {number} width @param {number} height */
const box = (x, y, width, height, fill = '#fff', more = '', round = 12) =>
  `<rect x="${x}" y="${y}" width="${width}" height="${height}" rx="${round}" fill="${fill}" ${more}/>`;

/** A company: a house with windows on a small card. @param {number} x @param {number} y @param {string} color */
const company = (x, y, color, more = '') =>
  moved(
    box(0, 0, 44, 44, '#fff', 'stroke="#DCE6EC"', 10) +
      shape('M13 34V15Q13 12 16 12H25Q28 12 28 15V34Z', color) +
      shape('M28 34V21H31.500Q33.500 21 33.500 23V34Z', color, 'opacity=".55"') +
      [17, 22]
        .map((at) => [16, 21, 26].map((down) => box(at, down, 2.6, 2.6, '#fff', '', 0.6)).join(''))
        .join('') +
      more,
    `translate(${x} ${y})`,
  );

/** @param {number} fromX @param {number} fromY @param {number} toX @param {number} toY */
const arrow = (fromX, fromY, toX, toY, color = '#40C9B8') => {
  const middle = (fromX + toX) / 2;
  return (
    line(
      `M${fromX} ${fromY}C${middle} ${fromY} ${middle} ${toY} ${toX - 4} ${toY}`,
      2.4,
      color,
      'stroke-dasharray="1 6"',
    ) + line(`M${toX - 9} ${toY - 6}L${toX - 2} ${toY}L${toX - 9} ${toY + 6}`, 2.4, color)
  );
};

/** @param {() => string} draw @param {number} x @param {number} y @param {number} size */
const head = (draw, x, y, size) =>
  oval(x + size / 2, y + size / 2, size * 0.68, size * 0.68, '#fff') +
  moved(draw(), `translate(${x} ${y}) scale(${size / 100})`);

const paper = (/** @type {number} */ width, /** @type {number} */ height) =>
  box(0, 0, width, height, lit('#F4FDFB', '#E3F6F6', 'x1="0" y1="0" x2="0" y2="1"'), '', 16);

const COLORS = ['#FF8A6E', '#7190FF', '#F5B52E'];

/** Companies are sorted into groups, and an assistant works on each group; 602 × 380. */
export const groupFlow = () =>
  paper(602, 380) +
  box(28, 50, 132, 280, '#fff', 'opacity=".75"') +
  [0, 1, 2, 3, 4, 5, 6, 7, 8, 9]
    .map((at) =>
      company(
        44 + (at % 2) * 56,
        62 + Math.floor(at / 2) * 52,
        COLORS[(at * 2 + Math.floor(at / 4)) % 3] ?? '',
      ),
    )
    .join('') +
  COLORS.map((color, row) => {
    const y = 34 + row * 108;
    return (
      arrow(166, 190, 232, y + 48, color) +
      box(236, y, 194, 96, '#fff', `stroke="${color}" stroke-opacity=".5" stroke-width="1.500"`) +
      box(250, y + 13, 64, 8, color, 'opacity=".75"', 4) +
      [0, 1, 2].map((at) => company(250 + at * 56, y + 36, color)).join('') +
      arrow(436, y + 48, 492, y + 48, color) +
      head(numbered[[0, 3, 4][row] ?? 0] ?? demonstration, 504, y + 16, 62)
    );
  }).join('');

const lock = (/** @type {string} */ color) =>
  moved(
    oval(0, 0, 9, 9, '#fff') +
      line('M-2.800 -1V-3A2.800 2.800 0 0 1 2.800 -3V-1', 1.7, color) +
      box(-4.5, -1, 9, 6.5, color, '', 1.6),
    'translate(39 39)',
  );

/** Each assistant has its own pool; companies in it are locked for the other assistants. 424 × 219. */
export const poolFlow = () =>
  paper(424, 219) +
  [COLORS[1] ?? '', '#2FB5A4']
    .map((color, side) => {
      const x = 20 + side * 204;
      return (
        box(x, 62, 180, 137, '#fff', `stroke="${color}" stroke-opacity=".5" stroke-width="1.500"`) +
        head((side ? numbered[1] : numbered[3]) ?? demonstration, x + 63, 22, 54) +
        [0, 1, 2, 3, 4, 5]
          .map((at) => company(x + 14 + (at % 3) * 54, 90 + Math.floor(at / 3) * 52, color, lock(color)))
          .join('')
      );
    })
    .join('');
