import { expect, it } from 'vitest';
import { getArrowStartIndex, getPressStartIndex, resolveDropdownKey } from './dropdown-keys';

const list = { activeIndex: 4, optionCount: 5, editable: false, commitOnSpace: false };

it.each([
  ['ArrowDown', {}, { move: 0 }],
  ['ArrowDown', { activeIndex: -1 }, { move: 0 }],
  ['ArrowUp', { activeIndex: 0 }, { move: 4 }],
  ['ArrowUp', { activeIndex: -1 }, { move: 4 }],
  ['ArrowUp', { editable: true }, { move: 3 }],
  ['ArrowDown', { optionCount: 0, activeIndex: -1 }, null],
  ['Home', {}, { move: 0 }],
  ['End', { activeIndex: 1 }, { move: 4 }],
  ['Home', { editable: true }, null],
  ['Enter', {}, { commit: 4 }],
  ['Enter', { activeIndex: -1 }, null],
  ['Enter', { activeIndex: 5 }, null],
  ['Enter', { editable: true }, null],
  [' ', {}, null],
  [' ', { commitOnSpace: true }, { commit: 4 }],
  [' ', { commitOnSpace: true, editable: true }, null],
  ['a', {}, null],
])('%s with %o gives %o', (key, change, action) => {
  expect(resolveDropdownKey(key, { ...list, ...change })).toEqual(action);
});

it.each([
  [2, 5, 2, 2, 2],
  [-1, 5, 0, 0, 4],
  [9, 5, 0, 0, 4],
  [-1, 0, -1, -1, -1],
])(
  'with row %i of %i selected, opens at %i (press), %i (down), %i (up)',
  (chosen, count, press, down, up) => {
    expect(getPressStartIndex(chosen, count)).toBe(press);
    expect(getArrowStartIndex('ArrowDown', chosen, count)).toBe(down);
    expect(getArrowStartIndex('ArrowUp', chosen, count)).toBe(up);
  },
);
