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
  /** The file's new content; null deletes it. */
  content: KbVersion['content'];
  /** What a new file is, when it is no page; what changes of a known one. */
  facts?: Partial<KbFileFacts>;
}

export interface Commit {
  kind: KbRevisionKind;
  /** One line for the user. */
  summary: string;
  changes: KbChange[];
  /** The entry of the task list that did the work; without it one is added. All that it writes is one revision. */
  taskId?: string;
}

/** The lists that every change of a knowledge base is written into. */
export interface KbLists {
  files: KbFile[];
  revisions: KbRevision[];
  tasks: KbTask[];
}

/** Older versions of a file are cleaned away. */
const MOST_VERSIONS = 50;

const MODES: Partial<Record<KbRevisionKind, KbTask['mode']>> = {
  supplement: 'enrich',
  upload: 'enrich',
  file_update: 'file_update',
  file_delete: 'file_delete',
  file_restore: 'file_restore',
  kb_restore: 'kb_restore',
};
const BUILDS: readonly KbRevisionKind[] = ['build', 'rebuild', 'add_site', 'supplement', 'upload'];

export const nameOf = (path: string): string => path.slice(path.lastIndexOf('/') + 1);
/** The name of a page's file. */
export const titleOf = (path: string): string => nameOf(path).replace(/\.md$/, '');
/** What a page calls itself. */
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

const PAGE: KbFileFacts = { kind: 'page', mime: 'text/markdown', domain: '', status: 'saved' };

/**
 * Writes changed files, their versions, one revision and its entry in the task list. Seeds use it as well, so it takes
 * time and ids from outside. Gives nothing when no file changes.
 */
export function write(
  { files, revisions, tasks }: KbLists,
  user_id: string,
  { kind, summary, changes, taskId }: Commit,
  { time, newId }: { time: string; newId(kind: string): string },
): KbRevision | undefined {
  const restores = kind === 'file_restore' || kind === 'kb_restore';

  const writeFile = ({ path, content, facts }: KbChange): KbRevisionItem | undefined => {
    const known = files.find((file) => file.user_id === user_id && file.path === path);
    const before = known?.versions.at(-1);
    if (content === null && (before?.content ?? null) === null) return undefined;
    if (before && !restores && isSame(before.content, content)) return undefined;

    const version = { id: newId('kb-version'), no: (before?.no ?? 0) + 1, content, created_at: time };
    const file: KbFile = known ?? {
      ...PAGE,
      id: newId('kb-file'),
      user_id,
      path,
      is_favorite: false,
      versions: [],
    };
    if (!known) files.push(file);
    Object.assign(file, facts);
    file.versions.push(version);
    for (const old of file.versions.splice(0, file.versions.length - MOST_VERSIONS)) {
      const writer = revisions.find(({ items }) => items.some((item) => item.afterFileVersionId === old.id));
      if (writer) writer.expiredFiles += 1;
    }
    const exists = before && before.content !== null;
    return {
      resourceType: path.startsWith('/src/') ? 'source_file' : 'versioned_file',
      path,
      fileId: file.id,
      displayName: headingIn(content ?? before?.content, path),
      href: hrefOf(path),
      changeType: content === null ? 'delete' : restores ? 'restore' : exists ? 'update' : 'create',
      versionNo: version.no,
      beforeVersionNo: before?.no ?? null,
      afterFileVersionId: version.id,
      isTombstone: content === null,
    };
  };

  const items = changes.map(writeFile).filter((item) => item !== undefined);
  if (!items.length) return undefined;
  const task = tasks.find((one) => one.taskId === taskId);
  const begun = task?.revision_id && revisions.find(({ id }) => id === task.revision_id);
  if (begun) {
    begun.items.push(...items);
    return begun;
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
  else {
    tasks.push({
      taskId: newId('kb-task'),
      user_id,
      status: 'succeeded',
      stage: 'done',
      mode: MODES[kind] ?? 'build',
      message: summary,
      startedAt: time,
      updatedAt: time,
      finishedAt: time,
      revisionOnly: !BUILDS.includes(kind),
      revision_id: revision.id,
    });
  }
  return revision;
}
