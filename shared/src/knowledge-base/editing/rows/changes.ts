import { textOrEmpty } from '@/platform/read-value';
import { recordOrUndefined } from '../../api/result';

type ChangeKind = 'added' | 'modified' | 'deleted';
/** A file that a turn has changed. */
export interface ChangedFile {
  path: string;
  displayName: string | null;
  kind: ChangeKind;
  diff: string;
  /** The diff is incomplete. */
  truncated: boolean;
  /** Most of the file has changed, so its individual changes are not listed. */
  rewrite: boolean;
}

const KIND_ORDER: Record<ChangeKind, number> = { added: 0, modified: 1, deleted: 2 };
const REWRITE_MIN_CHANGED = 20;
const REWRITE_RATIO = 0.8;
/**
 * The two lines with the file's names, "--- a" and "+++ b". Matched together, since "--- a" alone can also be the removed
 * line "-- a".
 */
const FILE_NAMES = /^--- .*\r?\n\+\+\+ .*\r?\n/m;
/** Other lines of a diff that are not part of the file. */
const META = /^(?:diff --git|index |\\)/;

function countOf(value: unknown): number {
  const count = typeof value === 'number' || typeof value === 'string' ? Number(value) : 0;
  return Number.isFinite(count) && count > 0 ? Math.floor(count) : 0;
}
const diffLinesOf = (diff: string): string[] =>
  diff
    ? diff
        .replace(FILE_NAMES, '')
        .replace(/\n$/, '')
        .split('\n')
        .map((line) => line.replace(/\r$/, ''))
        .filter((line) => !META.test(line))
    : [];

/** Whether most lines have changed. Without a diff, the service's counts are used. */
function isRewrite(diff: string, reportedCount: number): boolean {
  const lines = diffLinesOf(diff).filter((line) => !line.startsWith('@@'));
  const changed = lines.filter((line) => /^[+-]/.test(line)).length || reportedCount;
  return changed >= REWRITE_MIN_CHANGED && changed / (lines.length || changed) >= REWRITE_RATIO;
}

function fileOf(value: unknown): ChangedFile | null {
  const file = recordOrUndefined(value) ?? {};
  const path = textOrEmpty(file['path']).trim();
  if (!path) return null;
  const kind = textOrEmpty(file['kind']);
  const diff = textOrEmpty(file['diff']);
  const truncated = file['truncated'] === true;
  const reportedCount = countOf(file['added']) + countOf(file['removed']);
  return {
    path,
    displayName: textOrEmpty(file['displayName']).trim() || null,
    kind: kind === 'added' || kind === 'deleted' ? kind : 'modified',
    diff,
    truncated,
    rewrite: file['rewrite'] === true || (!truncated && isRewrite(diff, reportedCount)),
  };
}

/** Reads the service's list, in which any field may be missing. New files come first, deleted ones last. */
export function parseEditChanges(changes: unknown): ChangedFile[] {
  const files = recordOrUndefined(changes)?.['files'];
  return (Array.isArray(files) ? files : [])
    .flatMap((value) => fileOf(value) ?? [])
    .toSorted((a, b) => KIND_ORDER[a.kind] - KIND_ORDER[b.kind] || a.path.localeCompare(b.path));
}

interface ChangedPassage {
  before: string;
  after: string;
}
/** Groups adjacent removed and added lines. */
export function contentChangesOf(diff: string): ChangedPassage[] {
  const groups: { before: string[]; after: string[] }[] = [{ before: [], after: [] }];
  for (const line of diffLinesOf(diff)) {
    if (line.startsWith('+')) groups.at(-1)?.after.push(line.slice(1));
    else if (line.startsWith('-')) groups.at(-1)?.before.push(line.slice(1));
    else groups.push({ before: [], after: [] });
  }
  return groups
    .map(({ before, after }) => ({ before: before.join('\n').trim(), after: after.join('\n').trim() }))
    .filter(({ before, after }) => before || after);
}
