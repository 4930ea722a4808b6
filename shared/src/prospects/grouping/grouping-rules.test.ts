import { expect, it, test } from 'vitest';
import type { ProspectTag } from '../data/tag';
import { updateLabel } from './manage/update-label';
import { getJoinResultToast } from './joining/join-result-toast';
import { ownerOfBatch } from './tagging/owner-of-batch';
import { hasTagChanges, tagIdsToSend } from './tagging/tag-selection';

const tag = (id: number): ProspectTag => ({ id, name: `${id}` });

const [SAVED, UNUSED, DELETED, OF_COLLEAGUE] = [1, 2, 7, 9];
it.each<[string, [number, boolean][], number[], boolean]>([
  ['nothing', [], [SAVED, OF_COLLEAGUE], false],
  ['a tag selected and deselected again', [[UNUSED, false]], [SAVED, OF_COLLEAGUE], false],
  ['a deselected tag', [[SAVED, false]], [OF_COLLEAGUE], true],
  ['a selected tag', [[UNUSED, true]], [SAVED, UNUSED, OF_COLLEAGUE], true],
])('keeps colleagues’ tags and drops deleted ones when changing %s', (_, changes, sent, isChanged) => {
  const selection = {
    offered: [SAVED, UNUSED].map(tag),
    saved: [SAVED, OF_COLLEAGUE, DELETED].map(tag),
    changes: new Map(changes),
  };
  expect(tagIdsToSend(selection, [SAVED, UNUSED, OF_COLLEAGUE].map(tag))).toEqual(sent);
  expect(hasTagChanges(selection)).toBe(isChanged);
});

it.each([
  [0, 0, 5, '选中的公司均已在「欧洲」'],
  [3, 1, 2, '已移至「欧洲」：新增 3 家，转移 1 家，跳过 2 家'],
  [3, 1, 0, '已移至「欧洲」：新增 3 家，其中转移 1 家'],
  [3, 0, 2, '已加入「欧洲」：新增 3 家，跳过 2 家'],
  [3, 0, 0, '已将 3 家公司加入「欧洲」'],
])('%i added, %i moved, %i skipped', (added, moved, skipped, text) =>
  expect(getJoinResultToast('欧洲', { added, moved, skipped })[0]).toBe(text),
);

test('changes or deletes a tag only on its companies', () => {
  const companies = [{ id: 1, tags: [tag(1), tag(2)] }, { id: 2, tags: [tag(2)] }, { id: 3 }];
  const renamed = updateLabel(companies, { field: 'tags', id: 1, change: { name: '老客户' } });
  expect(renamed[0]?.tags?.map(({ name }) => name)).toEqual(['老客户', '2']);
  expect(renamed[1]).toBe(companies[1]);
  expect(renamed[2]).toBe(companies[2]);
  expect(updateLabel(companies, { field: 'tags', id: 1, change: null })[0]?.tags).toEqual([tag(2)]);
  expect(updateLabel(companies, { field: 'tags', id: 5, change: null })).toBe(companies);
});

it.each([
  [[1, 2], 'ann'],
  [[1, 3], undefined],
  [[4, 5], undefined],
])('companies %j belong to %s', (ids, owner) => {
  const companies = [
    { id: 1, user_id: 'ann' },
    { id: 2, user_id: 'ann' },
    { id: 3, user_id: 'bob' },
    { id: 4 },
  ];
  expect(ownerOfBatch(companies, ids)).toBe(owner);
});
