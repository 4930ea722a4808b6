import { expect, test } from 'vitest';
import type { ProspectCompany } from '../data/company';
import { mergeCompaniesForIncrementalDisplay, reconcileCompaniesWithPrevious } from './merge';

const [A, B, C, D]: ProspectCompany[] = [1, 2, 3, 4].map((id) => ({
  id,
  tags: [{ id: 9, name: '老客户' }],
})) as [ProspectCompany, ProspectCompany, ProspectCompany, ProspectCompany];
const current = [A, B, C];
const newB: ProspectCompany = { id: 2, is_read: true };

test('a page brings known companies up to date in their places, the end puts them in the service’s order', () => {
  const shown = mergeCompaniesForIncrementalDisplay(current, [D, newB]);
  const merged = { ...B, is_read: true };
  expect(shown).toEqual([A, merged, C, D]);
  expect(reconcileCompaniesWithPrevious(shown, [D, newB, A], { begun: current, keepsAll: false })).toEqual([
    D,
    merged,
    A,
  ]);
  expect(reconcileCompaniesWithPrevious(shown, [D, newB, A], { begun: current, keepsAll: true })).toEqual([
    D,
    merged,
    A,
    C,
  ]);
});

test('what was changed, removed or added here is newer than the page that was asked for before', () => {
  const tagged = { ...A, tags: [] };
  const now = [tagged, C, D];
  expect(mergeCompaniesForIncrementalDisplay(now, [A, B, newB, { ...C, is_read: true }], current)).toEqual([
    tagged,
    { ...C, is_read: true },
    D,
  ]);
  expect(reconcileCompaniesWithPrevious(now, [B, A], { begun: current, keepsAll: false })).toEqual([
    tagged,
    D,
  ]);
});

test('what did not change stays the very same list', () => {
  const again = structuredClone(current);
  expect(mergeCompaniesForIncrementalDisplay(current, again)).toBe(current);
  expect(reconcileCompaniesWithPrevious(current, again, { begun: current, keepsAll: false })).toBe(current);
  expect(mergeCompaniesForIncrementalDisplay(current, [newB])[0]).toBe(A);
});
