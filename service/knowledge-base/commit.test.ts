import { expect, test } from 'vitest';
import { ACCOUNTS } from '../account/seed';
import { requestAs } from '../ask';
import { createService } from '../core/service';
import { commit } from './commit';
import { kbFiles, kbRevisions, kbTasks } from './seed';

const { user_id } = ACCOUNTS.complete;
const path = '/wiki/认证.md';

test('each change of a page adds a version, a revision and a task; a deleted page can be restored', async () => {
  const service = createService();
  const { world } = service;
  const read = async () => {
    const response = await requestAs(service, 'complete')('GET', `/kb/read?path=${encodeURIComponent(path)}`);
    return response.status === 200 ? (await response.json()).data.markdown : response.status;
  };
  const change = (kind: 'file_update' | 'file_delete' | 'file_restore', content: string | null) =>
    commit(world, user_id, { kind, summary: '', changes: [{ path, content }] })?.items[0];

  expect(change('file_update', 'CE')).toMatchObject({ changeType: 'create', beforeVersionNo: null });
  expect(change('file_update', 'CE')).toBeUndefined();
  expect(change('file_delete', null)).toMatchObject({ changeType: 'delete', isTombstone: true });
  expect(await read()).toBe(404);
  const last = change('file_restore', 'CE');
  expect(last).toMatchObject({ changeType: 'restore', beforeVersionNo: 2, versionNo: 3 });
  expect(await read()).toBe('CE');
  const revision = world.get(kbRevisions).at(-1);
  expect(revision?.items).toEqual([last]);
  expect(world.get(kbTasks).at(-1)).toMatchObject({ revisionOnly: true, revision_id: revision?.id });
});

test('a file keeps its last 50 versions, and revisions count the removed ones', () => {
  const { world } = createService();
  const written = Array.from({ length: 52 }, (_, index) =>
    commit(world, user_id, {
      kind: 'file_update',
      summary: '',
      changes: [{ path, content: `第 ${index} 稿` }],
    }),
  );
  const versions = world.get(kbFiles).find((file) => file.path === path)?.versions;
  expect([versions?.length, versions?.[0]?.no]).toEqual([50, 3]);
  expect(written.slice(0, 3).map((revision) => revision?.expiredFiles)).toEqual([1, 1, 0]);
});
