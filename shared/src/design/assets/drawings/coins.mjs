// @ts-check
import { FISH_BODY, FISH_RIBS } from './fish.mjs';
import { line, lit, moved, oval, shape } from './pen.mjs';

/** A coin around a middle, seen from the front. @param {number} x @param {number} y @param {number} r */
export const coin = (x, y, r, turn = -14) =>
  oval(x, y, r, r, lit('#FFD968', '#F2A21B')) +
  oval(x, y, r * 0.8, r * 0.8, lit('#FFE58F', '#FFC43A')) +
  `<circle cx="${x}" cy="${y}" r="${r * 0.8}" fill="none" stroke="#E8930C" stroke-opacity=".35" stroke-width="${r * 0.05}"/>` +
  moved(
    shape(FISH_BODY, '#B8620B') + line(FISH_RIBS, 1, '#FFD866') + oval(6.9, 11.4, 0.95, 0.95, '#FFD866'),
    `translate(${x} ${y}) rotate(${turn}) scale(${r * 0.064}) translate(-12.300 -12)`,
  );

/** @param {number} x @param {number} y @param {number} size */
export const sparkle = (x, y, size, color = '#FFC93C') =>
  shape(
    `M${x} ${y - size}Q${x + size * 0.16} ${y - size * 0.16} ${x + size} ${y}Q${x + size * 0.16} ${y + size * 0.16} ${x} ${y + size}Q${x - size * 0.16} ${y + size * 0.16} ${x - size} ${y}Q${x - size * 0.16} ${y - size * 0.16} ${x} ${y - size}Z`,
    color,
  );

/** A coin lying flat, as in a pile. @param {number} x @param {number} y */
const lying = (x, y, rx = 26) =>
  shape(
    `M${x - rx} ${y}v8a${rx} ${rx * 0.34} 0 0 0 ${rx * 2} 0v-8z`,
    lit('#F9B934', '#E08C0E', 'x1="0" x2="1"'),
  ) +
  oval(x, y, rx, rx * 0.34, lit('#FFE58F', '#FFC43A')) +
  oval(x, y, rx * 0.72, rx * 0.22, '#F7B32B', 'opacity=".55"');

export const fifty = () => coin(50, 52, 40) + sparkle(88, 16, 10) + sparkle(11, 20, 6);
export const hundred = () =>
  coin(66, 40, 31, -8) + coin(36, 60, 33) + sparkle(20, 14, 9) + sparkle(90, 82, 7);
export const fourHundred = () =>
  lying(28, 84, 24) +
  lying(74, 84, 24) +
  lying(30, 73, 24) +
  lying(72, 73, 24) +
  lying(51, 80, 25) +
  coin(51, 41, 33) +
  sparkle(89, 18, 10) +
  sparkle(11, 22, 8) +
  sparkle(92, 52, 5);
export const SHEET = [fifty, hundred, fourHundred];
