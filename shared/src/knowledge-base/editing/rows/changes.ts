import { textOf } from '@/platform/text-of';

/** What a saved turn has changed, file by file, as the service tells it. Anything in it may be missing. */

type Fields = Record<string, unknown>;
type ChangeKind = 'added' | 'modified' | 'deleted';
export interface ChangedFile {
  path: string;
  displayName: string | null;
  kind: ChangeKind;
  diff: string;
  /** The difference was cut. */
  truncated: boolean;
  /** So much is new that the places say nothing. */
  rewrite: boolean;
}

const KIND_ORDER: Record<ChangeKind, number> = { added: 0, modified: 1, deleted: 2 };
const REWRITE_MIN_CHANGED = 20;
const REWRITE_RATIO = 0.8;
const META = /^(?:diff --git|index |--- |\+\+\+ |\\)/;

const recordOf = (value: unknown): Fields =>
  typeof value === 'object' && value !== null ? (value as Fields) : {};
function countOf(value: unknown): number {
  const count = typeof value === 'number' || typeof value === 'string' ? Number(value) : 0;
  return Number.isFinite(count) && count > 0 ? Math.floor(count) : 0;
}
const diffLinesOf = (diff: string): string[] =>
  diff
    ? diff
        .replace(/\n$/, '')
        .split('\n')
        .map((line) => line.replace(/\r$/, ''))
        .filter((line) => !META.test(line))
    : [];

/** Almost nothing of the file has stayed. Without the difference itself the service's counts decide. */
function isRewrite(diff: string, counted: number): boolean {
  const lines = diffLinesOf(diff).filter((line) => !line.startsWith('@@'));
  const changed = lines.filter((line) => /^[+-]/.test(line)).length || counted;
  return changed >= REWRITE_MIN_CHANGED && changed / (lines.length || changed) >= REWRITE_RATIO;
}

function fileOf(value: unknown): ChangedFile | null {
  const file = recordOf(value);
  const path = textOf(file['path']).trim();
  if (!path) return null;
  const kind = textOf(file['kind']);
  const diff = textOf(file['diff']);
  const truncated = file['truncated'] === true;
  const counted = countOf(file['added']) + countOf(file['removed']);
  return {
    path,
    displayName: textOf(file['displayName']).trim() || null,
    kind: kind === 'added' || kind === 'deleted' ? kind : 'modified',
    diff,
    truncated,
    rewrite: file['rewrite'] === true || (!truncated && isRewrite(diff, counted)),
  };
}

/** New files first, deleted ones last. */
export function parseEditChanges(changes: unknown): ChangedFile[] {
  const files = recordOf(changes)['files'];
  return (Array.isArray(files) ? files : [])
    .flatMap((value) => fileOf(value) ?? [])
    .toSorted((a, b) => KIND_ORDER[a.kind] - KIND_ORDER[b.kind] || a.path.localeCompare(b.path));
}

interface ChangedPassage {
  before: string;
  after: string;
}
/** Lines that went and came at one place are one change. */
export function contentChangesOf(diff: string): ChangedPassage[] {
  const places: { before: string[]; after: string[] }[] = [{ before: [], after: [] }];
  for (const line of diffLinesOf(diff)) {
    if (line.startsWith('+')) places.at(-1)?.after.push(line.slice(1));
    else if (line.startsWith('-')) places.at(-1)?.before.push(line.slice(1));
    else places.push({ before: [], after: [] });
  }
  return places
    .map(({ before, after }) => ({ before: before.join('\n').trim(), after: after.join('\n').trim() }))
    .filter(({ before, after }) => before || after);
}
