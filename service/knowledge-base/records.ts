import type {
  KbRevisionItem as ShownItem,
  KbSite,
  KbTask as ShownTask,
  KbTaskMode,
  KbTaskStage,
  KbTaskStatus,
} from '@/knowledge-base/api/records';

/** One version of a file. Deleting a file adds a version without content, so that the file can be restored. */
export interface KbVersion {
  id: string;
  /** Starts at 1 for each file. */
  no: number;
  /** Text of a page, bytes of other files; null when this version deleted the file. */
  content: string | Uint8Array | null;
  created_at: string;
}

/** Properties of a file other than its content. */
export interface KbFileFacts {
  kind: 'page' | 'image' | 'resource' | 'upload';
  mime: string;
  /** The web site from which the file comes; '' for uploads. */
  domain: string;
  /** Result of reading the file from the web site. */
  status: 'saved' | 'ok' | 'partial' | 'blocked' | 'unsupported';
  /** Sources of a page: web addresses and paths below "/src/". */
  sources?: string[];
  /** Whether a picture has an address that works without a session: "broken" has one that does not work. */
  publicAddress?: 'works' | 'broken';
}

export interface KbFile extends KbFileFacts {
  id: string;
  /** Owner of the knowledge base. */
  user_id: string;
  /** Below "/wiki/" (pages), "/deliverables/" (business documents) or "/src/" (sources). */
  path: string;
  is_favorite: boolean;
  /** Oldest first; the last one is the current version. */
  versions: KbVersion[];
}

export type KbRevisionKind =
  | 'build'
  | 'rebuild'
  | 'add_site'
  | 'supplement'
  | 'upload'
  | 'baseline'
  | 'file_update'
  | 'file_delete'
  | 'file_restore'
  | 'kb_restore';

/** The change of one file in a revision. */
export interface KbRevisionItem extends ShownItem {
  changeType: 'create' | 'update' | 'delete' | 'restore';
  versionNo: number;
  beforeVersionNo: number | null;
}

/** All changes that were made together. */
export interface KbRevision {
  id: string;
  user_id: string;
  /** Starts at 1 for each knowledge base. */
  seq: number;
  kind: KbRevisionKind;
  summary: string;
  createdAt: string;
  /** Number of its file versions that were removed since. */
  expiredFiles: number;
  items: KbRevisionItem[];
}

/** An entry in the task list of a knowledge base: by default a build that has succeeded. */
export const pastTask = (taskId: string, user_id: string, time: string) => ({
  taskId,
  user_id,
  status: 'succeeded' as KbTaskStatus,
  stage: 'done' as KbTaskStage,
  mode: 'build' as KbTaskMode,
  message: '',
  startedAt: time,
  updatedAt: time,
  finishedAt: time as string | null,
  /** Records a change without a build. */
  revisionOnly: false,
  revision_id: null as string | null,
});
export type KbTask = ReturnType<typeof pastTask> &
  Pick<ShownTask, 'collected' | 'noop' | 'sites' | 'rebuild'>;

/** Exists as soon as a user's first knowledge base is being built. */
export interface KnowledgeBase {
  user_id: string;
  displayName: string;
  /** Null when it was made from files. */
  websiteUrl: string | null;
  /** The first pages are available. */
  ready: boolean;
  /** The membership for the first knowledge base was granted. */
  gifted: boolean;
}

export interface KbSiteRecord extends KbSite {
  id: number;
  user_id: string;
  host: string;
}

/** Uploaded files that have not been read yet. */
export interface KbUpload {
  id: string;
  user_id: string;
  created_at: string;
  files: KbUploadedFile[];
}
export interface KbUploadedFile {
  path: string;
  mime: string;
  content: Uint8Array;
}
