import { describe, expect, it } from 'vitest';
import type { PopoverPlacement } from './placement';
import { clampPosition, flipPlacement, getArrowOffset, getPosition } from './position';

const anchor = { x: 300, y: 200, width: 100, height: 40 };
const size = { width: 60, height: 20 };
const WINDOW = [1000, 800, 12] as const;

describe('getPosition', () => {
  it.each<[PopoverPlacement, number, number]>([
    ['top', 172, 320],
    ['top-start', 172, 300],
    ['top-end', 172, 340],
    ['bottom', 248, 320],
    ['bottom-end', 248, 340],
    ['left', 210, 232],
    ['left-start', 200, 232],
    ['right', 210, 408],
    ['right-end', 220, 408],
  ])('%s', (placement, top, left) => {
    expect(getPosition(placement, anchor, size, 8)).toEqual({ top, left });
  });
});

/** Positions content like a popover does: preferred side, at most one flip, then clamped. */
function place(placement: PopoverPlacement, at: Partial<typeof anchor>, content = size) {
  const trigger = { ...anchor, ...at };
  const used = flipPlacement(placement, getPosition(placement, trigger, content, 8), content, ...WINDOW);
  return { used, ...clampPosition(getPosition(used, trigger, content, 8), content, ...WINDOW) };
}

describe('near the window edges', () => {
  it.each([
    ['flips up and keeps the alignment', 'bottom-start', { y: 750 }, size, 'top-start', 722, 300],
    ['never flips for the other axis', 'bottom-start', { x: 960 }, size, 'bottom-start', 248, 928],
    ['flips to the right', 'left', { x: 20 }, size, 'right', 210, 128],
    [
      'fits on neither side: flips once, then stays at the margin',
      'bottom',
      { y: 400 },
      { width: 60, height: 500 },
      'top',
      12,
      320,
    ],
    ['wider than the window', 'bottom', {}, { width: 1200, height: 20 }, 'bottom', 248, 12],
  ] as const)('%s', (_name, placement, at, content, used, top, left) => {
    expect(place(placement, at, content)).toEqual({ used, top, left });
  });
});

it('points the arrow at the trigger and keeps it off the corners', () => {
  const content = { width: 200, height: 100 };
  expect(getArrowOffset('bottom', anchor, { top: 248, left: 300 }, content, 8)).toBe(46);
  expect(getArrowOffset('bottom', { ...anchor, x: 0, width: 10 }, { top: 248, left: 12 }, content, 8)).toBe(
    8,
  );
  expect(getArrowOffset('left', { ...anchor, y: 780 }, { top: 688, left: 90 }, content, 8)).toBe(84);
});
