import { expect, test } from 'vitest';
import { fitImage, zoomIn, zoomOut } from './fit-image';

const times = (count: number, step: (scale: number) => number, from = 1): number =>
  Array.from({ length: count }).reduce<number>(step, from);

test('fits an image into the window without enlarging it', () => {
  const window = { width: 1400, height: 1000 };
  const fit = (width: number, height: number) => fitImage({ width, height }, window);
  expect(fit(4000, 3000)).toEqual({ width: 1200, height: 900 });
  expect(fit(4000, 1000).height).toBeCloseTo(332.5);
  expect(fit(100, 80)).toEqual({ width: 100, height: 80 });
  expect(fit(0, 0)).toEqual({ width: 840, height: 600 });
});

test('zooms between 0.5 and 3', () => {
  expect(times(6, zoomIn)).toBeCloseTo(2.986, 3);
  expect(times(7, zoomIn)).toBe(3);
  expect(times(4, zoomOut)).toBe(0.5);
});
