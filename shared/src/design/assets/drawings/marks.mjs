// @ts-check
import { head } from './mascot.mjs';
import { blob, inside, line, lit, moved, oval, shape } from './pen.mjs';

/** The background of all marks: a rounded square. */
const tile = (/** @type {string} */ fill) => blob(50, 50, 48, 48, fill, 0.86);

/** The mascot looking out of the waves. @param {(fill: string) => string} ground */
const seaside = (ground) =>
  ground(lit('#2CC7B8', '#0C7C93')) +
  inside(
    ground('#000'),
    oval(22, 8, 46, 30, '#fff', 'opacity=".13"') +
      moved(head({ edge: 2.2 }), 'translate(10.500 7) scale(.79)') +
      shape('M-2 76Q10 68 22 75T48 75T74 75T102 73V102H-2Z', lit('#4FB9EC', '#2379C9')) +
      line('M-2 76Q10 68 22 75T48 75T74 75T102 73', 2.6, '#fff', 'opacity=".85"') +
      shape('M-2 88Q12 81 26 87T54 87T82 87T104 85V102H-2Z', '#1D66B3', 'opacity=".55"'),
  );

/** Logo and application icon. */
export const logo = () => seaside(tile);
/** The round version of the logo, for the public pages. */
export const disc = () => seaside((fill) => oval(50, 50, 49, 49, fill));

/** The head alone; its white rim separates it from a background in the brand colour. */
export const emblem = () => moved(head({ edge: 3 }), 'translate(6 4) scale(.88)');

export const message = () =>
  tile(lit('#7CC4FA', '#3B7FE0')) +
  inside(tile('#000'), shape('M-2 80Q14 70 30 78T62 78T104 76V102H-2Z', '#fff', 'opacity=".16"')) +
  shape(
    'M50 22C70 22 82 33 82 48S70 74 50 74C46 74 42.500 73.600 39.300 72.700L27.500 79.500C26 80.300 24.300 79 24.800 77.300L27.400 67.300C21.300 62.700 18 56 18 48C18 33 30 22 50 22Z',
    '#fff',
  ) +
  line('M32 50Q38 41 44 48T56 48T68 46', 5.4, '#40D2BF');

export const wordmark = () =>
  `<text x="0.500 30" y="22.400" font-family="Noto Sans CJK SC" font-weight="700" font-size="26.500" fill="${lit('#16A696', '#2379C9', 'x1="0" y1="0.2" x2="1" y2="0.8"')}">澜策</text>`;
export const SHEET = [logo, emblem, message];
