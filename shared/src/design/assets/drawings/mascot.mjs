// @ts-check
import { face } from './face.mjs';
import { FISH_BODY, FISH_RIBS } from './fish.mjs';
import { blob, CREAM, inside, INK, line, lit, mirrored, moved, oval, shape } from './pen.mjs';

const LIGHT = '#66E6D4';
const DEEP = '#28BCAA';
const EAR = 'M9 54C4 32 8 15 15.500 13C24 11 38 22 45 33Z';

/** The wave on the forehead, shared by mascot and logo. */
const CURL =
  'M28.500 42.500C25 24 38 12 55.500 14C71.500 16 75 36 61.500 38.500C52.500 40 48.500 31.500 55 28C48 26.500 43.500 33 45.500 43.500C45.700 45.500 44.500 46 43 44.800C39.500 42 35.500 41.800 31.500 43.800C29.800 44.600 28.800 44 28.500 42.500Z';

/**
 * The mascot's head in a 100 × 100 box. `edge` adds a white rim for backgrounds in the brand colour.
 * @param {{ mouth?: 'cat' | 'laugh' | 'small', wink?: boolean, edge?: number }} [look]
 */
export function head({ mouth = 'cat', wink = false, edge = 0 } = {}) {
  const skull = blob(50, 61, 43, 33, LIGHT, 0.7);
  const rim = edge
    ? `<g stroke="#fff" stroke-width="${edge * 2}" stroke-linejoin="round">${mirrored(shape(EAR, '#fff'))}${skull}${shape(CURL, '#fff')}</g>`
    : '';
  return (
    rim +
    mirrored(
      shape(EAR, lit(LIGHT, DEEP)) + shape('M16 43C14 31 15 22 18.500 21C23 20 31 27 34.500 32Z', '#FFC4B8'),
    ) +
    blob(50, 61, 43, 33, lit(LIGHT, DEEP), 0.7) +
    inside(skull, oval(50, 101, 46, 14, '#0E8F80', 'opacity=".22"')) +
    shape(CURL, lit('#3FB4E8', '#2379C9')) +
    line(
      'M33 34C33.500 23.500 43 17.300 53.500 18.200C59 18.800 63 21.500 64.500 25',
      2.8,
      '#fff',
      'opacity=".7"',
    ) +
    blob(50, 76, 23, 13, CREAM, 0.6) +
    face({ y: 60, gap: 21, r: 6.6, mouth, mouthY: 74.5, wink, blush: '#FF9F97' }) +
    shape('M46.300 69q3.700-2.200 7.400 0q-1 4-3.700 4t-3.700-4z', INK)
  );
}

/** The whole mascot, waving and holding a dried fish; 220 × 220. */
export function greeting() {
  const fur = () => lit(LIGHT, DEEP);
  return (
    oval(110, 205, 82, 10, '#40D2BF', 'opacity=".16"') +
    oval(110, 205, 58, 6.5, '#40D2BF', 'opacity=".22"') +
    // Fish tail.
    line('M140 190Q172 194 178 168', 17, DEEP) +
    shape(
      'M178 176C164 168 160 150 166 143C172 147 177 150 180 155C184 150 190 147 197 146C201 156 194 172 178 176Z',
      lit('#3FB4E8', '#2379C9'),
    ) +
    blob(110, 168, 40, 38, fur(), 0.62) +
    blob(110, 174, 24, 27, CREAM, 0.6) +
    mirrored(blob(88, 202, 15, 8.5, lit('#5FE0CE', '#22AE9D'), 0.6), 110) +
    line('M146 152Q166 146 176 122', 19, '#3ECDBA') +
    oval(177, 118, 12, 12, lit('#66E6D4', '#35C7B5')) +
    mirrored(oval(172.5, 114, 2.1, 2.7, '#FFC4B8'), 177) +
    oval(177, 112, 2.1, 2.7, '#FFC4B8') +
    oval(177, 121, 4.4, 3.6, '#FFC4B8') +
    line('M194 104q5 5 5 12M199 95q9 8 9 20', 3, '#7FDCF2') +
    moved(head(), 'translate(36 2) scale(1.480)') +
    moved(
      shape(FISH_BODY, lit('#F7B84B', '#D9822B')) +
        line(FISH_RIBS, 1, '#FFE3A6') +
        oval(6.9, 11.4, 1, 1, '#5A3212'),
      'translate(42 192) rotate(-62) scale(2.900)',
    ) +
    line('M78 156Q70 160 70 166', 18, '#45D3C0') +
    oval(70, 167, 11, 10.5, lit('#66E6D4', '#2FC2B0'))
  );
}
