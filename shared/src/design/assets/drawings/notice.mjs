// @ts-check
import { coin, sparkle } from './coins.mjs';
import { head } from './mascot.mjs';
import { blob, line, lit, moved, oval, shape } from './pen.mjs';

/** A row of waves across the picture. */
const waves = (
  /** @type {number} */ y,
  /** @type {number} */ shift,
  /** @type {string} */ fill,
  height = 9,
) => {
  let crest = `M${-80 + shift} ${y}`;
  for (let x = 0; x < 9; x += 1) crest += `q20 ${-height} 40 0t40 0`;
  return shape(`${crest}V240H-140Z`, fill) + line(crest, 2, '#fff', 'opacity=".5"');
};

const ship = () =>
  shape('M0 20H78L70 33Q68.500 36 65 36H12Q8 36 6.500 33Z', lit('#4A6292', '#2F4368')) +
  [
    [10, 10, '#FF8A6E'],
    [23, 10, '#FFC93C'],
    [36, 10, '#40D2BF'],
    [16, 0, '#7190FF'],
    [29, 0, '#FF8A6E'],
  ]
    .map(([x, y, color]) => `<rect x="${x}" y="${y}" width="12" height="9" rx="1.500" fill="${color}"/>`)
    .join('') +
  shape('M54 20V3Q54 0 57 0H66Q69 0 69 3V20Z', '#fff') +
  shape('M57 4H66V8.500H57Z', '#7CC4FA');

const bottle = () =>
  shape(
    'M0 14Q0 0 14 0H52Q60 0 64 7H78V21H64Q60 28 52 28H14Q0 28 0 14Z',
    lit('#FFFFFF', '#BFE9F6'),
    'opacity=".8"',
  ) +
  shape('M78 5H87Q89 5 89 7V21Q89 23 87 23H78Z', '#C98B4E') +
  shape('M12 7H50V21H12Z', '#FFF3D6') +
  line('M18 12H44M18 16.500H36', 1.8, '#E0B36A') +
  line('M10 5H40', 2, '#fff', 'opacity=".9"');

/** The default picture of a notice without its own; 480 × 226. */
export const notice = () =>
  `<rect width="480" height="226" fill="${lit('#F2FEFC', '#B9F1E8', 'x1="0" y1="0" x2="0" y2="1"')}"/>` +
  oval(388, 58, 30, 30, '#FFE08A') +
  oval(388, 58, 42, 42, '#FFE08A', 'opacity=".3"') +
  [
    [70, 44, 1],
    [300, 34, 0.75],
  ]
    .map(([x, y, scale]) =>
      moved(
        blob(0, 0, 34, 10, '#fff') + oval(-8, -8, 14, 12, '#fff') + oval(10, -5, 11, 9, '#fff'),
        `translate(${x} ${y}) scale(${scale})`,
      ),
    )
    .join('') +
  moved(ship(), 'translate(60 92)') +
  waves(128, 0, lit('#A5EDE3', '#5FD9CA', 'x1="0" y1="0" x2="0" y2="1"')) +
  moved(head({ mouth: 'laugh', edge: 2.5 }), 'translate(172 48) scale(1.360)') +
  moved(bottle(), 'translate(336 142) rotate(-16) scale(1.050)') +
  waves(164, -26, lit('#5CC9EE', '#2F8FD6', 'x1="0" y1="0" x2="0" y2="1"'), 10) +
  moved(coin(0, 0, 15), 'translate(112 166)') +
  waves(190, -58, lit('#3A94DC', '#2369B8', 'x1="0" y1="0" x2="0" y2="1"'), 9) +
  sparkle(334, 96, 8, '#fff') +
  sparkle(148, 72, 6, '#fff') +
  sparkle(440, 112, 6, '#fff');
