/*
 * Checks when a side counts as hidden and how offsets are clamped.
 */
import { expect, it } from 'vitest';
import { clampOffset, getHiddenSides } from './scroll-position';

// The scroll range is 2000 - 600 = 1400. Up to 2 px from an end count as being there, and so does
// a total range of 1 px; a view of width 0 hides nothing.
it.each([
  [2000, 600, 0, 'right'],
  [2000, 600, 2, 'right'],
  [2000, 600, 3, 'left right'],
  [2000, 600, 1397, 'left right'],
  [2000, 600, 1400, 'left'],
  [601, 600, 0, ''],
  [600, 0, 0, ''],
])('content %i in a view of %i at %i hides: %s', (contentWidth, containerWidth, scrollX, sides) => {
  const { left, right } = getHiddenSides({ contentWidth, containerWidth, scrollX });
  expect([left && 'left', right && 'right'].filter(Boolean).join(' ')).toBe(sides);
});

it('limits the scroll offset to the content', () => {
  const record = { contentWidth: 2000, containerWidth: 600, scrollX: 1260 };
  expect([clampOffset(record, 1680), clampOffset(record, -5)]).toEqual([1400, 0]);
  // A view wider than its content leaves only offset 0.
  expect(clampOffset({ ...record, containerWidth: 2100 })).toBe(0);
});
