import { expect, test } from 'vitest';
import { deepPatch } from './deep-patch';

interface Slots {
  list: number[];
  number: number | null;
  inner?: { kept: string; changed: string };
}
const slots: Slots = { list: [1, 2], number: 5, inner: { kept: 'a', changed: 'b' } };

test.each([
  ['merges nested records', { inner: { changed: 'c' } }, { ...slots, inner: { kept: 'a', changed: 'c' } }],
  ['replaces a list, even with an empty one', { list: [] }, { ...slots, list: [] }],
  ['sets null', { number: null }, { ...slots, number: null }],
  ['ignores undefined', { number: undefined }, slots],
])('%s', (_, patch, patched) => {
  const before = structuredClone(slots);
  expect(deepPatch(slots, patch)).toEqual(patched);
  expect(slots).toEqual(before);
});
