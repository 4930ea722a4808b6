/*
 * Checks the angle and the stop positions that linearGradient writes into its CSS text.
 */
import { expect, it } from 'vitest';
import { linearGradient } from './linear-gradient';

// From (1, 0) to (0, 1), atan2(-1, -1) is -135 degrees, which becomes 225 after adding a full
// turn.
it.each([
  [0.5, 0, 0.5, 1, '180.00'],
  [0, 0, 1, 0, '90.00'],
  [0, 0, 1, 1, '135.00'],
  [1, 0, 0, 1, '225.00'],
  [0, 1, 0, 0, '0.00'],
  [0.3, 0.3, 0.3, 0.3, '180.00'],
])('from (%f, %f) to (%f, %f) runs at %s degrees', (x, y, toX, toY, angle) =>
  expect(linearGradient(['red', 'blue'], { x, y }, { x: toX, y: toY })).toBe(
    `linear-gradient(${angle}deg, red, blue)`,
  ),
);

it('places the stops only when every colour has one', () => {
  expect(linearGradient(['red', 'blue'], undefined, undefined, [0, 0.5])).toContain('red 0.00%, blue 50.00%');
  expect(linearGradient(['red', 'blue'], undefined, undefined, [0])).toContain('deg, red, blue)');
});
