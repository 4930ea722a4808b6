import type { World } from '../../core';
import type { KbRevision, KbRevisionItem } from '../records';
import { kbFiles } from '../seed';

const CONTEXT_LINES = 3;
const MAX_LINES = 400;

/** A unified diff with a single hunk: everything between the lines that both versions have at the start and the end. */
function unifiedDiff(before: string[], after: string[]) {
  const shorter = Math.min(before.length, after.length);
  let sameStart = 0;
  while (sameStart < shorter && before[sameStart] === after[sameStart]) sameStart += 1;
  let sameEnd = 0;
  while (sameEnd < shorter - sameStart && before.at(-1 - sameEnd) === after.at(-1 - sameEnd)) sameEnd += 1;

  const removed = before.slice(sameStart, before.length - sameEnd);
  const added = after.slice(sameStart, after.length - sameEnd);
  const from = Math.max(0, sameStart - CONTEXT_LINES);
  const contextBefore = before.slice(from, sameStart);
  const contextAfter = before.slice(before.length - sameEnd).slice(0, CONTEXT_LINES);
  const lines = [
    ...contextBefore.map((line) => ` ${line}`),
    ...removed.map((line) => `-${line}`),
    ...added.map((line) => `+${line}`),
    ...contextAfter.map((line) => ` ${line}`),
  ];
  const truncated = lines.length > MAX_LINES;
  const context = contextBefore.length + contextAfter.length;
  const head = `@@ -${from + 1},${removed.length + context} +${from + 1},${added.length + context} @@`;
  return {
    added: added.length,
    removed: removed.length,
    diff: [head, ...lines.slice(0, MAX_LINES)].join('\n'),
    truncated,
  };
}

const KINDS = { create: 'added', delete: 'deleted', update: 'modified', restore: 'modified' } as const;

function diffOf(world: World, item: KbRevisionItem) {
  const versions = world.byId(kbFiles, item.fileId)?.versions ?? [];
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

/** The differences between the file versions of a revision. */
export function diffRevision(world: World, revision: KbRevision) {
  const files = revision.items
    .filter(({ resourceType }) => resourceType === 'versioned_file')
    .map((item) => diffOf(world, item));
  const sum = (of: 'added' | 'removed') => files.reduce((all, file) => all + file[of], 0);
  return { totals: { files: files.length, added: sum('added'), removed: sum('removed') }, files };
}
