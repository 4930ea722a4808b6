import type { World } from '../../core/world';
import type { KbRevision, KbRevisionItem } from '../records';
import { kbFiles } from '../seed';

/** Computes the differences between file versions of a revision. */

const CONTEXT_LINES = 3;
const MAX_LINES = 400;

function unifiedDiff(before: string[], after: string[]) {
  let same = 0;
  while (same < before.length && same < after.length && before[same] === after[same]) same++;
  let end = 0;
  while (
    end < Math.min(before.length, after.length) - same &&
    before[before.length - 1 - end] === after[after.length - 1 - end]
  )
    end++;
  const removed = before.slice(same, before.length - end);
  const added = after.slice(same, after.length - end);
  const from = Math.max(0, same - CONTEXT_LINES);
  const lines = [
    ...before.slice(from, same).map((line) => ` ${line}`),
    ...removed.map((line) => `-${line}`),
    ...added.map((line) => `+${line}`),
    ...before.slice(before.length - end, before.length - end + CONTEXT_LINES).map((line) => ` ${line}`),
  ];
  const truncated = lines.length > MAX_LINES;
  const sizes = [removed, added].map(({ length }) => length + lines.length - removed.length - added.length);
  const head = `@@ -${from + 1},${sizes[0]} +${from + 1},${sizes[1]} @@`;
  return {
    added: added.length,
    removed: removed.length,
    diff: [head, ...lines.slice(0, MAX_LINES)].join('\n'),
    truncated,
  };
}

const KINDS = { create: 'added', delete: 'deleted', update: 'modified', restore: 'modified' } as const;

function diffOf(world: World, item: KbRevisionItem) {
  const versions = world.get(kbFiles).find(({ id }) => id === item.fileId)?.versions ?? [];
  const linesOf = (no: number | null) => {
    const content = versions.find((version) => version.no === no)?.content;
    return typeof content === 'string' ? content.trimEnd().split('\n') : [];
  };
  return {
    path: item.path,
    displayName: item.displayName,
    kind: KINDS[item.changeType],
    rewrite: false,
    ...unifiedDiff(linesOf(item.beforeVersionNo), linesOf(item.versionNo)),
  };
}

export function diffRevision(world: World, revision: KbRevision) {
  const files = revision.items
    .filter(({ resourceType }) => resourceType === 'versioned_file')
    .map((item) => diffOf(world, item));
  const sum = (of: 'added' | 'removed') => files.reduce((all, file) => all + file[of], 0);
  return { totals: { files: files.length, added: sum('added'), removed: sum('removed') }, files };
}
