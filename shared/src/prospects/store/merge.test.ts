import { expect, test } from 'vitest';
import type { ProspectCompany } from '../data/company';
import {
  mapCompanyInList,
  mergeCompaniesForIncrementalDisplay,
  reconcileCompaniesWithPrevious,
  upsertCompanyInList,
} from './merge';

const [A, B, C, D]: ProspectCompany[] = [1, 2, 3, 4].map((id) => ({
  id,
  tags: [{ id: 9, name: '老客户' }],
})) as [ProspectCompany, ProspectCompany, ProspectCompany, ProspectCompany];
const current = [A, B, C];
const newB: ProspectCompany = { id: 2, is_read: true };

test('a page brings known companies up to date in their places, the whole list puts them in the service’s order', () => {
  const shown = mergeCompaniesForIncrementalDisplay(current, [D, newB]);
  const merged = { ...B, is_read: true };
  expect(shown).toEqual([A, merged, C, D]);
  expect(reconcileCompaniesWithPrevious(shown, [D, newB, A])).toEqual([D, merged, A]);
});

test('what did not change stays the very same list', () => {
  const again = structuredClone(current);
  expect(reconcileCompaniesWithPrevious(current, again)).toBe(current);
  expect(mergeCompaniesForIncrementalDisplay(current, again)).toBe(current);
  expect(upsertCompanyInList(current, structuredClone(B))).toBe(current);
  expect(mapCompanyInList(current, 4, () => A)).toBe(current);
  const next = upsertCompanyInList(current, newB);
  expect([next[0], next[2]]).toEqual([A, C]);
  expect(next[0]).toBe(A);
});
