// @ts-check
/** Cover images of announcements, 480 × 226 each. */
import { numbered } from './characters.mjs';
import { coin, sparkle } from './coins.mjs';
import { head } from './mascot.mjs';
import { blob, CREAM, line, lit, moved, oval, shape } from './pen.mjs';

const ground = (/** @type {string} */ light, /** @type {string} */ deep) =>
  `<rect width="480" height="226" fill="${lit(light, deep, 'x1="0" y1="0" x2="0" y2="1"')}"/>`;

const character = (/** @type {number} */ index, /** @type {string} */ place) =>
  moved(numbered[index]?.() ?? '', place);

/** The mascot in a gift box, with two characters beside it. */
export const gift = () =>
  ground('#FFF7E3', '#FFE0B0') +
  oval(240, 118, 150, 104, '#fff', 'opacity=".45"') +
  oval(240, 118, 104, 76, '#fff', 'opacity=".5"') +
  character(3, 'translate(44 98) scale(1.050)') +
  character(1, 'translate(332 98) scale(1.050)') +
  moved(head({ mouth: 'laugh', edge: 2.5 }), 'translate(178 14) scale(1.240)') +
  shape('M168 140H312V214Q312 226 300 226H180Q168 226 168 214Z', lit('#4FDCCB', '#1FA997')) +
  shape(
    'M158 126H322Q328 126 328 132V146Q328 152 322 152H158Q152 152 152 146V132Q152 126 158 126Z',
    lit('#6BE8D8', '#2FBFAE'),
  ) +
  shape('M228 126H252V226H228Z', lit('#FFD45E', '#F5A93B')) +
  shape(
    'M240 140C226 118 200 122 206 136C210 146 228 146 240 142C252 146 270 146 274 136C280 122 254 118 240 140Z',
    lit('#FFE08A', '#F5A93B'),
  ) +
  oval(240, 141, 7, 6, '#F09A2C') +
  moved(coin(0, 0, 17), 'translate(150 66) rotate(-14)') +
  moved(coin(0, 0, 13), 'translate(338 58) rotate(12)') +
  moved(coin(0, 0, 11), 'translate(112 40)') +
  moved(coin(0, 0, 10), 'translate(382 32)') +
  sparkle(190, 34, 7, '#FFB84D') +
  sparkle(306, 30, 8, '#FFB84D') +
  sparkle(422, 78, 7, '#fff') +
  sparkle(52, 72, 7, '#fff');

const page = (
  /** @type {number} */ x,
  /** @type {number} */ y,
  /** @type {string} */ color,
  /** @type {string} */ drawing,
) =>
  moved(
    `<rect width="92" height="66" rx="12" fill="#fff" stroke="${color}" stroke-opacity=".35" stroke-width="1.500"/>` +
      `<rect x="12" y="12" width="26" height="26" rx="8" fill="${color}" opacity=".18"/>` +
      drawing +
      line('M48 19H78M48 30H68', 4, color, 'opacity=".55"') +
      line('M14 51H78', 4, '#DCE6EC'),
    `translate(${x} ${y})`,
  );

/** The knowledge base: an open book with pages around it. */
export const companyBook = () =>
  ground('#EAFBFF', '#BFE9F6') +
  blob(92, 40, 40, 11, '#fff', 0.7) +
  blob(400, 34, 34, 10, '#fff', 0.7) +
  page(42, 66, '#FF8A6E', shape('M19 32V22L25 18L31 22V32Z', '#FF8A6E')) +
  page(348, 66, '#7190FF', line('M18 31V26M25 31V20M32 31V23', 4, '#7190FF')) +
  line('M140 104Q154 112 164 126M342 104Q326 112 316 126', 2.4, '#40C9B8', 'stroke-dasharray="1 6"') +
  moved(head({ edge: 2.5 }), 'translate(176 24) scale(1.280)') +
  shape('M104 156Q172 130 240 156Q308 130 376 156V226H104Z', lit('#3FB4E8', '#2379C9')) +
  shape('M116 152Q178 126 240 154V226H116Z', CREAM) +
  shape('M364 152Q302 126 240 154V226H364Z', '#fff') +
  line('M240 154V226', 2.4, '#BFD6E4') +
  line('M140 166Q180 152 218 166M140 184Q180 170 218 184M140 202Q180 188 218 202', 4.5, '#E8D8B8') +
  line('M262 166Q302 152 340 166M262 184Q302 170 322 178', 4.5, '#CFE3EE') +
  oval(322, 203, 14, 14, '#40D2BF') +
  line('M315.500 203L320.500 208L329 198', 3.4, '#fff') +
  sparkle(160, 50, 7, '#fff') +
  sparkle(322, 42, 8, '#fff');
