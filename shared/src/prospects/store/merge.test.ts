import { expect, test } from 'vitest';
import type { ProspectCompany } from '../data/company';
import { mergeCompaniesForIncrementalDisplay, reconcileCompaniesWithPrevious } from './merge';

const [A, B, C, D]: ProspectCompany[] = [1, 2, 3, 4].map((id) => ({
  id,
  tags: [{ id: 9, name: '老客户' }],
})) as [ProspectCompany, ProspectCompany, ProspectCompany, ProspectCompany];
const current = [A, B, C];
const newB: ProspectCompany = { id: 2, is_read: true };

test('a page updates companies in place; the end of a load sorts them in the service’s order', () => {
  const shown = mergeCompaniesForIncrementalDisplay(current, [D, newB]);
  const merged = { ...B, is_read: true };
  expect(shown).toEqual([A, merged, C, D]);
  expect(
    reconcileCompaniesWithPrevious(shown, [D, newB, A], { atStart: current, keepMissing: false }),
  ).toEqual([D, merged, A]);
  expect(
    reconcileCompaniesWithPrevious(shown, [D, newB, A], { atStart: current, keepMissing: true }),
  ).toEqual([D, merged, A, C]);
});

test('keeps local changes made after a page was requested', () => {
  const tagged = { ...A, tags: [] };
  const now = [tagged, C, D];
  expect(mergeCompaniesForIncrementalDisplay(now, [A, B, newB, { ...C, is_read: true }], current)).toEqual([
    tagged,
    { ...C, is_read: true },
    D,
  ]);
  expect(reconcileCompaniesWithPrevious(now, [B, A], { atStart: current, keepMissing: false })).toEqual([
    tagged,
    D,
  ]);
});

test('returns the same list if nothing changed', () => {
  const again = structuredClone(current);
  expect(mergeCompaniesForIncrementalDisplay(current, again)).toBe(current);
  expect(reconcileCompaniesWithPrevious(current, again, { atStart: current, keepMissing: false })).toBe(
    current,
  );
  expect(mergeCompaniesForIncrementalDisplay(current, [newB])[0]).toBe(A);
});
