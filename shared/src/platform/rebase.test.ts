import { expect, it } from 'vitest';
import { isSame, rebase } from './rebase';

const mail = (id: string, goal: string, notes = '') => ({ id, goal, notes });
const [ann, bob] = ['ann', 'bob'].map((clientKey) => ({ clientKey, phone: '1' })) as [object, object];
const [a, b] = [mail('a', 'intro'), mail('b', 'offer')];

it.each([
  ['takes what only the others have changed', { x: 1, y: 1 }, { x: 1, y: 2 }, { x: 3, y: 1 }, { x: 3, y: 2 }],
  ['takes the user’s value where both differ', { x: 'a' }, { x: 'b' }, { x: 'c' }, { x: 'b' }],
  ['ignores blanks around a text', { x: 'a' }, { x: ' a ' }, { x: 'c' }, { x: 'c' }],
  ['merges items', [a, b], [mail('a', 'mine'), b], [mail('a', 'intro', 'x')], [mail('a', 'mine', 'x')]],
  ['keeps new items of both sides', [a], [a, mail('c', '1')], [a, b], [a, mail('c', '1'), b]],
  ['keeps a removed item only if it was edited', [a, b], [a, mail('b', 'mine')], [a], [a, mail('b', 'mine')]],
  ['edits a replaced list at the same place', [a], [mail('a', 'intro', 'x')], [b], [mail('b', 'offer', 'x')]],
  ['never edits another person', [ann], [{ ...ann, phone: '2' }], [bob], [{ ...ann, phone: '2' }, bob]],
  ['never removes another person', [ann], [], [bob], [bob]],
])('%s', (_, before, now, newest, result) => {
  expect(rebase<unknown>(before, now, newest)).toEqual(result);
});

it.each([
  [{ a: ' x ', b: { d: 1, c: undefined } }, { b: { d: 1 }, a: 'x' }, true],
  [{ a: null }, {}, false],
  [['a', 'b'], ['b', 'a'], false],
])('compares %o with %o', (one, other, result) => expect(isSame(one, other)).toBe(result));
