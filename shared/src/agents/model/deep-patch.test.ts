import { expect, test } from 'vitest';
import { deepPatch } from './deep-patch';

interface Slots {
  list: number[];
  number: number | null;
  inner?: { kept: string; changed: string };
}
const slots: Slots = { list: [1, 2], number: 5, inner: { kept: 'a', changed: 'b' } };

test.each([
  [
    'a field inside leaves its neighbours',
    { inner: { changed: 'c' } },
    { ...slots, inner: { kept: 'a', changed: 'c' } },
  ],
  ['a list is replaced, also by an empty one', { list: [] }, { ...slots, list: [] }],
  ['null counts', { number: null }, { ...slots, number: null }],
  ['what is missing stays', { number: undefined }, slots],
])('%s', (_, patch, patched) => {
  const before = structuredClone(slots);
  expect(deepPatch(slots, patch)).toEqual(patched);
  expect(slots).toEqual(before);
});
