// @ts-check
/** Avatars of outreach assistants: heads of sea creatures that differ in outline and colour. */
import { face } from './face.mjs';
import { blob, CREAM, inside, INK, line, lit, mirrored, moved, oval, shape } from './pen.mjs';

const whiskers = (color = INK) =>
  mirrored(oval(33, 72, 1.5, 1.5, color) + oval(28.5, 69, 1.5, 1.5, color) + oval(29, 75, 1.5, 1.5, color));
const muzzle = (y = 72, rx = 19, ry = 12, color = CREAM) => blob(50, y, rx, ry, color, 0.6);
const nose = (y = 66, color = INK) => shape(`M46 ${y}q4-2.400 8 0q-1 4.400-4 4.400t-4-4.400z`, color);
const round = (/** @type {string} */ light, /** @type {string} */ deep, y = 54, rx = 42, ry = 38) =>
  blob(50, y, rx, ry, lit(light, deep), 0.66);

const seal = () =>
  round('#B9CBDD', '#7F9AB8', 53, 43, 38) +
  shape('M36 19q14-8 28 0q-4 8-14 8t-14-8z', '#8FA8C4', 'opacity=".55"') +
  muzzle(71, 21, 13, '#F4F8FC') +
  whiskers('#7F9AB8') +
  face({ y: 54, gap: 20, r: 6.6, mouth: 'cat', mouthY: 72 }) +
  nose(65);

const octopus = () =>
  [14, 32, 50, 68, 86].map((x) => blob(x, 82, 10.5, 12, lit('#FF9C7E', '#F0664F'), 0.6)).join('') +
  shape('M10 78C4 34 22 6 50 6S96 34 90 78Q70 86 50 84T10 78Z', lit('#FFAF8F', '#F4735A')) +
  oval(27, 26, 5, 4, '#FFD0BA', 'opacity=".8" transform="rotate(-35 27 26)"') +
  oval(37, 18, 3, 2.4, '#FFD0BA', 'opacity=".8" transform="rotate(-25 37 18)"') +
  face({ y: 53, gap: 18, r: 6.4, mouth: 'small', mouthY: 63, blush: '#E84B4B' });

const puffer = () =>
  Array.from({ length: 11 }, (_, index) =>
    moved(
      shape(
        'M43.500 19L50 4L56.500 19Z',
        '#EDA528',
        'stroke="#EDA528" stroke-width="2" stroke-linejoin="round"',
      ),
      `rotate(${-100 + index * 20} 50 54)`,
    ),
  ).join('') +
  blob(50, 54, 41, 40, lit('#FFDE73', '#F7B733'), 0.6) +
  inside(blob(50, 54, 41, 40, '#000', 0.6), oval(50, 92, 44, 30, CREAM)) +
  face({ y: 50, gap: 22, r: 6.4, mouth: null }) +
  oval(50, 62.5, 7, 5.4, '#F08A5D') +
  line('M45.500 62.500h9', 2, '#9C4A2C');

const whale = () =>
  line('M50 22V12M50 12q-2-9-12-7M50 12q2-9 12-7', 5, '#7CC8F4') +
  blob(50, 58, 45, 35, lit('#6FA8F5', '#3A6FD8'), 0.72) +
  inside(
    blob(50, 58, 45, 35, '#000', 0.72),
    oval(50, 96, 46, 26, '#EEF6FF') +
      [34, 42, 50, 58, 66].map((x) => line(`M${x} 79v14`, 2, '#B9D4F4')).join(''),
  ) +
  face({ y: 56, gap: 26, r: 6, mouth: 'smile', mouthY: 62 });

const penguin = () =>
  shape('M44 12q2-9 10-9q-3 4-1 9z', '#2F4368') +
  round('#4A6292', '#2A3C61', 54, 42, 41) +
  inside(
    blob(50, 54, 42, 41, '#000'),
    oval(33, 60, 21, 25, '#fff') + oval(67, 60, 21, 25, '#fff') + oval(50, 78, 30, 20, '#fff'),
  ) +
  face({ y: 55, gap: 17, r: 6, mouth: null }) +
  shape('M41 64q9-6 18 0q-3 9-9 9t-9-9z', lit('#FFC94D', '#F59B23')) +
  line('M42.500 65q7.500 3 15 0', 1.8, '#C06F12');

const turtle = () =>
  shape('M6 50C8 18 28 5 50 5S92 18 94 50Z', lit('#C79A5B', '#94683A')) +
  shape('M50 7L64 16L60 33H40L36 16Z', '#E0BC82', 'opacity=".75"') +
  mirrored(shape('M31 17L35 34L22 44L10 42Q13 26 31 17Z', '#E0BC82', 'opacity=".75"')) +
  blob(50, 63, 40, 32, lit('#A6DE7B', '#5DB35A'), 0.68) +
  face({ y: 60, gap: 19, r: 6.4, mouth: 'smile', mouthY: 70 });

const crab = () =>
  mirrored(
    shape(
      'M20 40C2 38-1 20 8 10C8 18 12 22 17 21C17 16 21 12 25 12C31 22 30 34 20 40Z',
      lit('#FF8A6E', '#E4503F'),
    ) + line('M36 40V26', 5, '#E4503F'),
  ) +
  blob(50, 65, 45, 29, lit('#FF8A6E', '#E4503F'), 0.64) +
  mirrored(
    oval(36, 25, 12, 12.5, lit('#FF8A6E', '#EC5E49')) +
      oval(36, 25, 8.6, 9.2, '#fff') +
      oval(37, 25.5, 5.6, 6.4, INK) +
      oval(35.4, 23, 2, 2.2, '#fff'),
  ) +
  mirrored(oval(24, 67, 6, 3.6, '#FFC0A8', 'opacity=".8"')) +
  `<path d="M41 60h18c0 14-18 14-18 0z" fill="#7A2E3A"/><path d="M45 69q5-4 10 0q-5 3-10 0z" fill="#FF8F8A"/>`;

const shark = () =>
  shape('M40 26C42 12 50 3 64 1C60 9 61 18 66 27Z', lit('#8FA9BE', '#5F7D96')) +
  round('#9DB6CA', '#64839D', 56, 43, 37) +
  inside(blob(50, 56, 43, 37, '#000'), oval(50, 88, 40, 26, '#F6FAFD')) +
  face({ y: 51, gap: 22, r: 6, mouth: null }) +
  shape('M32 66Q50 74 68 66Q64 84 50 84T32 66Z', '#6E2A38') +
  shape(
    'M33.500 66.600L38 74L42 68.800L46 76L50 70L54 76L58 68.800L62 74L66.500 66.600Q50 73.500 33.500 66.600Z',
    '#fff',
  );

const jellyfish = () =>
  [20, 35, 50, 65, 80]
    .map((x, index) =>
      line(`M${x} 64q${index % 2 ? 6 : -6} 9 0 16t0 14`, 6.5, index % 2 ? '#B79BF2' : '#D3BFFB'),
    )
    .join('') +
  shape(
    'M6 60C4 24 24 4 50 4S96 24 94 60C94 70 84 72 80 66C76 74 64 74 60 67C56 74 44 74 40 67C36 74 24 74 20 66C16 72 6 70 6 60Z',
    lit('#DCCBFF', '#A583EE'),
  ) +
  oval(30, 21, 9, 5, '#fff', 'opacity=".55" transform="rotate(-32 30 21)"') +
  face({ y: 44, gap: 18, r: 6.2, mouth: 'smile', mouthY: 53, blush: '#F56FA6' });

const starfish = () =>
  `<path d="M50 9L62 36L91 39L69 59L76 88L50 73L24 88L31 59L9 39L38 36Z" fill="${lit('#FFD25E', '#F79A2E')}" stroke="${lit('#FFD25E', '#F79A2E')}" stroke-width="13" stroke-linejoin="round"/>` +
  [
    [50, 14],
    [15, 41],
    [85, 41],
    [27, 84],
    [73, 84],
  ]
    .map(([x = 0, y = 0]) => oval(x, y, 2.8, 2.8, '#FFE9AE'))
    .join('') +
  face({ y: 50, gap: 14, r: 6, mouth: 'laugh', mouthY: 60 });

const clownfish = () => {
  const body = blob(50, 55, 38, 38, '#000', 0.64);
  return (
    mirrored(shape('M17 44C2 34-2 50 3 58C-1 66 6 78 17 70Z', lit('#FF9B45', '#E8641F'))) +
    shape('M34 22C38 6 62 6 66 22Z', lit('#FF9B45', '#E8641F')) +
    blob(50, 55, 38, 38, lit('#FFA64F', '#F0702A'), 0.64) +
    inside(
      body,
      ['#4A2B26', '#fff']
        .map((color, index) => {
          const width = 12.5 - index * 4.5;
          return (
            line('M26 25Q50 38 74 25', width, color) + mirrored(line('M17 38Q27 60 17 86', width, color))
          );
        })
        .join(''),
    ) +
    face({ y: 54, gap: 15, r: 6.2, mouth: 'smile', mouthY: 65, blush: '#E8483A' })
  );
};

const bear = () =>
  mirrored(oval(19, 25, 13.5, 13.5, lit('#EAF2F8', '#B4CDE0')) + oval(20, 26, 7, 7, '#FFC4B8')) +
  round('#FFFFFF', '#B4CDE0', 56, 43, 37) +
  muzzle(71, 18, 12.5, '#F7FBFE') +
  face({ y: 55, gap: 20, r: 6, mouth: 'cat', mouthY: 72 }) +
  shape('M43.500 64q6.500-3.500 13 0q-1.500 6-6.500 6t-6.500-6z', INK);

const otter = () =>
  mirrored(oval(14, 31, 10, 10, '#7C5238') + oval(15, 32, 5, 5, '#D99C7C')) +
  round('#B07F5B', '#7E5539', 54, 43, 39) +
  inside(blob(50, 54, 43, 39, '#000'), mirrored(oval(36, 78, 24, 21, '#F7E3C8'))) +
  whiskers('#A87C58') +
  face({ y: 52, gap: 19, r: 6.2, mouth: 'cat', mouthY: 71.5 }) +
  shape('M42.500 62q7.500-4 15 0q-1.500 7.500-7.500 7.500t-7.500-7.500z', INK);

const narwhal = () =>
  shape('M43 27L53 0L58 26Z', lit('#FFE6A0', '#F2B33D')) +
  line('M46 20l10.500-3M48.500 12.500l6-2', 2, '#D9922A') +
  mirrored(shape('M12 60C-3 58-1 76 8 82C14 82 18 76 18 70Z', '#5CB6DC')) +
  round('#A5E3F5', '#5DB9DE', 59, 42, 35) +
  muzzle(78, 24, 12, '#F1FCFF') +
  [
    [28, 37],
    [36, 32],
    [70, 36],
  ]
    .map(([x = 0, y = 0]) => oval(x, y, 3, 2.4, '#4AA5CC', 'opacity=".6"'))
    .join('') +
  face({ y: 59, gap: 20, r: 6.4, mouth: 'smile', mouthY: 70 });

const axolotl = () =>
  mirrored(
    ['M24 38Q10 34 8 20', 'M20 52Q8 52 5 42', 'M22 66Q12 72 6 67']
      .map((d) => line(d, 8.5, '#F0588F'))
      .join(''),
  ) +
  blob(50, 55, 37, 34, lit('#FFD3E2', '#FB9DBF'), 0.72) +
  face({ y: 54, gap: 21, r: 5.8, mouth: 'smile', mouthY: 60, blush: '#F0588F' });

const walrus = () =>
  round('#C79C9A', '#94676F', 52, 43, 39) +
  shape('M40 72L38 97Q44 99 47 74Z', lit('#FFFFFF', '#E8E0D0')) +
  shape('M60 72L62 97Q56 99 53 74Z', lit('#FFFFFF', '#E8E0D0')) +
  mirrored(blob(38, 69, 15.5, 12, '#F3DCCF', 0.6)) +
  whiskers('#A87C7C') +
  face({ y: 48, gap: 20, r: 5.8, mouth: null }) +
  shape('M43 57q7-3.500 14 0q-1.500 7-7 7t-7-7z', INK);

/** The avatar of the demonstration assistant: a cat with a headset. */
const mimi = () =>
  mirrored(
    shape('M10 50C5 28 8 9 15.500 8C25 7 39 18 46 29Z', lit('#FFF3DF', '#F3D7AE')) +
      shape('M17 38C15 26 16 18 19 17.500C24 17 32 24 35.500 29Z', '#FFB3A6'),
  ) +
  round('#FFF6E6', '#F4DAB4', 57, 42, 34) +
  inside(
    blob(50, 57, 42, 34, '#000') + shape('M10 50C5 28 8 9 15.500 8C25 7 39 18 46 29Z', '#000'),
    shape('M0 0H40Q46 34 22 47Q10 50 0 46Z', '#F0A04B'),
  ) +
  line('M10 56C6 14 30 4 50 4S94 14 90 56', 5, '#2BBBA9') +
  mirrored(blob(9, 62, 8.5, 12.5, lit('#5FE0CE', '#1FA595'), 0.7)) +
  line('M91 72Q88 88 66 86', 3.4, '#1FA595') +
  oval(63, 86, 5, 3.8, '#1FA595') +
  face({ y: 57, gap: 19, r: 6.4, mouth: 'cat', mouthY: 71 }) +
  shape('M46.500 66q3.500-2 7 0q-1 3.800-3.500 3.800t-3.500-3.800z', '#E9786C');

export const numbered = [
  otter,
  seal,
  octopus,
  penguin,
  whale,
  puffer,
  turtle,
  jellyfish,
  crab,
  bear,
  clownfish,
  shark,
  axolotl,
  narwhal,
  starfish,
  walrus,
];
export const demonstration = mimi;
export const SHEET = [...numbered, mimi];
