import { findOr404, firstOr404, HttpError, pageOf, routes, type Call, type World } from '../core';
import { assertNotBuilding, revisionBody } from './build/start';
import { commit } from './commit';
import { ownerOf } from './files';
import type { KbFile, KbRevision, KbVersion } from './records';
import { kbFiles, kbRevisions } from './seed';
import { headingIn, type KbChange } from './write-changes';

const bytesIn = ({ content }: KbVersion): number =>
  typeof content === 'string' ? Buffer.byteLength(content) : (content?.length ?? 0);

/** A file with its versions, including deleted files. */
function historyOf(call: Call, which: (file: KbFile) => boolean): KbFile {
  const owner = ownerOf(call);
  return firstOr404(call.world.get(kbFiles), (one) => one.user_id === owner && which(one), '文件不存在');
}

const WAIT = '正在整理中，完成后再恢复';

const revisionsOf = (world: World, owner: string): KbRevision[] => world.ownedBy(kbRevisions, owner);

/** The changes that restore pages and documents to their state after a revision; null when a version was removed. */
function changesToRestore(world: World, owner: string, revision: KbRevision): KbChange[] | null {
  const changes: KbChange[] = [];
  const files = world.ownedBy(kbFiles, owner).filter(({ path }) => !path.startsWith('/src/'));
  for (const { id, path, versions } of files) {
    const lastChange = revisionsOf(world, owner)
      .filter(({ seq }) => seq <= revision.seq)
      .flatMap(({ items }) => items)
      .findLast(({ fileId }) => fileId === id);
    const version = versions.find((one) => one.id === lastChange?.afterFileVersionId);
    if (lastChange && !version) return null;
    const content = version?.content ?? null;
    if (content !== (versions.at(-1)?.content ?? null)) changes.push({ path, content });
  }
  return changes;
}

export default routes((on) => {
  on.get('/kb/file-versions', (call) => {
    const { versions } = historyOf(call, ({ path }) => path === call.query.get('path'));
    return {
      data: {
        versions: versions.toReversed().map((version, index) => ({
          id: version.id,
          versionNo: version.no,
          createdAt: version.created_at,
          size: bytesIn(version),
          current: index === 0,
          isTombstone: version.content === null,
        })),
      },
    };
  });
  on.get('/kb/file-versions/content', (call) => {
    const { query } = call;
    const file = historyOf(call, ({ id, path }) =>
      query.get('fileId') ? id === query.get('fileId') : path === query.get('path'),
    );
    const { content, no } = findOr404(file.versions, query.get('versionId'), '这个版本已被清理');
    const markdown = typeof content === 'string' ? content : '';
    return { data: { markdown, versionNo: no, displayName: headingIn(content, file.path) } };
  });
  on.post('/kb/file-versions/restore', (call) => {
    const owner = ownerOf(call);
    assertNotBuilding(call.world, owner, WAIT);
    const { path, versions } = historyOf(call, (file) => file.path === call.text('path'));
    const { content, no } = findOr404(versions, call.text('versionId'), '这个版本已被清理');
    const summary = `「${headingIn(content, path)}」恢复到版本 ${no}`;
    const changes = [{ path, content }];
    const { id = null } = commit(call.world, owner, { kind: 'file_restore', summary, changes }) ?? {};
    return { data: { revisionId: id } };
  });

  on.get('/kb/versions', (call) => {
    const owner = ownerOf(call);
    const all = revisionsOf(call.world, owner).toReversed();
    const { items, total } = pageOf(call, all, 20);
    return {
      data: {
        total,
        items: items.map((revision) => ({
          ...revisionBody(revision),
          restorable: changesToRestore(call.world, owner, revision) !== null,
        })),
      },
    };
  });
  on.post('/kb/versions/:id/restore', (call) => {
    const owner = ownerOf(call);
    const { world } = call;
    assertNotBuilding(world, owner, WAIT);
    const revision = findOr404(revisionsOf(world, owner), call.params['id'], '这个版本不存在');
    const changes = changesToRestore(world, owner, revision);
    if (!changes) throw new HttpError(409, '这个版本的部分文件已被清理，不能恢复');
    const summary = `恢复到第 ${revision.seq} 版`;
    const { id = null } = commit(world, owner, { kind: 'kb_restore', summary, changes }) ?? {};
    return { data: { revisionId: id } };
  });
});
