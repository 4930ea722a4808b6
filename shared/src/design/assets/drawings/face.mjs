// @ts-check
import { BLUSH, INK, line, oval } from './pen.mjs';

const MOUTHS = {
  cat: (/** @type {number} */ x, /** @type {number} */ y) =>
    line(`M${x - 7} ${y}c1 4 6 4.6 7 0c1 4.6 6 4 7 0`, 2.5),
  smile: (/** @type {number} */ x, /** @type {number} */ y) => line(`M${x - 5.5} ${y}q5.5 6 11 0`, 2.5),
  laugh: (/** @type {number} */ x, /** @type {number} */ y) =>
    `<path d="M${x - 6.5} ${y - 1}h13c0 10.500-13 10.500-13 0z" fill="#7A2E3A" stroke="${INK}" stroke-width="1.600" stroke-linejoin="round"/><path d="M${x - 3.5} ${y + 5}q3.500-3 7 0q-3.500 3-7 0z" fill="#FF8F8A"/>`,
  small: (/** @type {number} */ x, /** @type {number} */ y) => oval(x, y + 1, 2.6, 3, '#7A2E3A'),
};

/** An eye with two highlights. */
const eye = (/** @type {number} */ x, /** @type {number} */ y, /** @type {number} */ r) =>
  oval(x, y, r, r * 1.15, INK) +
  oval(x - r * 0.28, y - r * 0.42, r * 0.38, r * 0.4, '#fff') +
  oval(x + r * 0.34, y + r * 0.46, r * 0.17, r * 0.17, '#fff', 'opacity=".8"');

/**
 * The face that all characters share: wide-set round eyes, a small mouth between them, rosy cheeks.
 * @param {{ y?: number, gap?: number, r?: number, mouth?: keyof typeof MOUTHS | null, mouthY?: number, wink?: boolean,
 *   blush?: string | null, x?: number }} [look]
 */
export function face({
  x = 50,
  y = 56,
  gap = 18,
  r = 5.8,
  mouth = 'smile',
  mouthY = y + 9,
  wink,
  blush = BLUSH,
} = {}) {
  const right = wink ? line(`M${x + gap - r} ${y + 1}q${r}-${r * 1.1} ${r * 2} 0`, 2.8) : eye(x + gap, y, r);
  const cheeks = blush
    ? oval(x - gap - 7.5, y + 9, 5, 3.2, blush, 'opacity=".8"') +
      oval(x + gap + 7.5, y + 9, 5, 3.2, blush, 'opacity=".8"')
    : '';
  return cheeks + eye(x - gap, y, r) + right + (mouth ? MOUTHS[mouth](x, mouthY) : '');
}
