import { expect, test } from 'vitest';
import { countFittingBars, getOutlineWindow } from './outline-window';

test('shows as many bars as fit around the active item', () => {
  expect([0, 40, 300, 2000].map(countFittingBars)).toEqual([20, 4, 20, 20]);
  const items = Array.from({ length: 30 }, (_, index) => index);
  const ends = (active: number, of = items) => {
    const { startIndex, items: shown } = getOutlineWindow(of, active, 20);
    return [startIndex, shown[0], shown.at(-1)];
  };
  expect([-1, 5, 12, 15, 29].map((active) => ends(active))).toEqual([
    [0, 0, 19],
    [0, 0, 19],
    [2, 2, 21],
    [5, 5, 24],
    [10, 10, 29],
  ]);
  expect(ends(1, [0, 1, 2])).toEqual([0, 0, 2]);
});
