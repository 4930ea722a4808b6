// @ts-check
import { greeting } from './mascot.mjs';
import { blob, inside, line, lit, moved, oval, shape } from './pen.mjs';

const box = (/** @type {string} */ light, /** @type {string} */ deep) =>
  shape('M0 10L30 0L60 10V44L30 56L0 44Z', lit(light, deep)) +
  shape('M0 10L30 21L60 10L30 0Z', '#fff', 'opacity=".3"') +
  line('M30 21V56', 2, '#fff', 'opacity=".45"') +
  shape('M13 5.500L43 15.800V24L49 21.800V13.700L19 3.500Z', '#fff', 'opacity=".55"');

/** The mascot between its parcels, with the sea behind it: the picture over the download page. */
export function ashore() {
  const sky = oval(250, 212, 206, 206, '#000');
  return (
    oval(250, 212, 206, 206, lit('#DDF8F4', '#BDE9F6')) +
    inside(
      sky,
      oval(352, 96, 34, 34, '#FFE3A6') +
        blob(136, 118, 44, 13, '#fff', 0.7) +
        blob(160, 106, 26, 15, '#fff', 0.7) +
        blob(382, 158, 38, 11, '#fff', 0.7) +
        shape(
          'M0 262Q40 246 80 262T160 262T240 262T320 262T400 262T500 262V440H0Z',
          lit('#7FD3F2', '#3E9BDD'),
        ) +
        shape(
          'M0 300Q48 284 96 300T192 300T288 300T384 300T500 300V440H0Z',
          lit('#4FB9EC', '#2379C9'),
          'opacity=".75"',
        ) +
        line('M0 300Q48 284 96 300T192 300T288 300T384 300T500 300', 4, '#fff', 'opacity=".7"'),
    ) +
    moved(box('#F7B84B', '#D9822B'), 'translate(66 322) scale(1.400)') +
    moved(box('#FF9F97', '#E76F78'), 'translate(352 334) scale(1.200)') +
    moved(greeting(), 'translate(78 34) scale(1.580 1.680)')
  );
}
