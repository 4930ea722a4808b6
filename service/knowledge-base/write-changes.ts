import { pastTask } from './records';
import type {
  KbFile,
  KbFileFacts,
  KbRevision,
  KbRevisionItem,
  KbRevisionKind,
  KbTask,
  KbVersion,
} from './records';

export interface KbChange {
  path: string;
  /** The new content; null deletes the file. */
  content: KbVersion['content'];
  /** Properties of a new file (a page by default), or changed properties of an existing one. */
  facts?: Partial<KbFileFacts>;
}

export interface Commit {
  kind: KbRevisionKind;
  /** One line for the user. */
  summary: string;
  changes: KbChange[];
  /** The task that made the changes; all changes of a task are one revision. If omitted, a new task is added. */
  taskId?: string;
}

/** The lists that each change updates. */
export interface KbLists {
  files: KbFile[];
  revisions: KbRevision[];
  tasks: KbTask[];
}

/** Older versions of a file are removed. */
const MAX_VERSIONS = 50;

const MODES: Partial<Record<KbRevisionKind, KbTask['mode']>> = {
  supplement: 'enrich',
  upload: 'enrich',
  file_update: 'file_update',
  file_delete: 'file_delete',
  file_restore: 'file_restore',
  kb_restore: 'kb_restore',
};
const BUILDS: readonly KbRevisionKind[] = ['build', 'rebuild', 'add_site', 'supplement', 'upload'];

export const fileNameOf = (path: string): string => path.slice(path.lastIndexOf('/') + 1);
/** File name of a page without its extension. */
export const titleOf = (path: string): string => fileNameOf(path).replace(/\.md$/, '');
/** The heading of a page, or else its file name. */
export const headingIn = (content: unknown, path: string): string =>
  (typeof content === 'string' && /^# (.+)/.exec(content)?.[1]) || titleOf(path);

function hrefOf(path: string): string | null {
  if (path.startsWith('/wiki/')) return `/knowledge-base/wiki?path=${encodeURIComponent(path)}`;
  if (path.startsWith('/deliverables/'))
    return `/knowledge-base/deliverables?slug=${encodeURIComponent(titleOf(path))}`;
  return null;
}

function isSame(a: KbVersion['content'], b: KbVersion['content']): boolean {
  if (a instanceof Uint8Array && b instanceof Uint8Array) return Buffer.compare(a, b) === 0;
  return a === b;
}

const PAGE = {
  kind: 'page',
  mime: 'text/markdown',
  domain: '',
  status: 'saved',
  is_favorite: false,
} as const;

/**
 * Writes the changed files with their versions, one revision and its task. Seeds use it too, so time and ids
 * are passed in. Returns undefined when no file changed.
 */
export function writeChanges(
  { files, revisions, tasks }: KbLists,
  user_id: string,
  { kind, summary, changes, taskId }: Commit,
  { time, newId }: { time: string; newId(kind: string): string },
): KbRevision | undefined {
  const restores = kind === 'file_restore' || kind === 'kb_restore';

  const writeFile = ({ path, content, facts }: KbChange): KbRevisionItem | undefined => {
    const existing = files.find((file) => file.user_id === user_id && file.path === path);
    const previous = existing?.versions.at(-1);
    if (content === null && (previous?.content ?? null) === null) return undefined;
    if (previous && !restores && isSame(previous.content, content)) return undefined;

    const version = { id: newId('kb-version'), no: (previous?.no ?? 0) + 1, content, created_at: time };
    const file: KbFile = existing ?? { ...PAGE, id: newId('kb-file'), user_id, path, versions: [] };
    if (!existing) files.push(file);
    Object.assign(file, facts);
    file.versions.push(version);
    for (const old of file.versions.splice(0, file.versions.length - MAX_VERSIONS)) {
      const writer = revisions.find(({ items }) => items.some((item) => item.afterFileVersionId === old.id));
      if (writer) writer.expiredFiles += 1;
    }
    const exists = previous && previous.content !== null;
    return {
      resourceType: path.startsWith('/src/') ? 'source_file' : 'versioned_file',
      path,
      fileId: file.id,
      displayName: headingIn(content ?? previous?.content, path),
      href: hrefOf(path),
      changeType: content === null ? 'delete' : restores ? 'restore' : exists ? 'update' : 'create',
      versionNo: version.no,
      beforeVersionNo: previous?.no ?? null,
      afterFileVersionId: version.id,
      isTombstone: content === null,
    };
  };

  const items = changes.map(writeFile).filter((item) => item !== undefined);
  if (!items.length) return undefined;
  const task = tasks.find((one) => one.taskId === taskId);
  const openRevision = task?.revision_id && revisions.find(({ id }) => id === task.revision_id);
  if (openRevision) {
    openRevision.items.push(...items);
    return openRevision;
  }

  const revision: KbRevision = {
    id: newId('kb-revision'),
    user_id,
    seq: (revisions.findLast((one) => one.user_id === user_id)?.seq ?? 0) + 1,
    kind,
    summary,
    createdAt: time,
    expiredFiles: 0,
    items,
  };
  revisions.push(revision);
  if (task) task.revision_id = revision.id;
  else
    tasks.push({
      ...pastTask(newId('kb-task'), user_id, time),
      mode: MODES[kind] ?? 'build',
      message: summary,
      revisionOnly: !BUILDS.includes(kind),
      revision_id: revision.id,
    });
  return revision;
}
