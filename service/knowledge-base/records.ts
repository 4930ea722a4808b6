import type {
  KbSite,
  KbTask as ShownTask,
  KbTaskMode,
  KbTaskStage,
  KbTaskStatus,
} from '@/knowledge-base/api/records';

/** One state of a file. A deleted file has a last version without content, so that it can be restored. */
export interface KbVersion {
  id: string;
  /** Counted from 1 for each file. */
  no: number;
  /** Text of a page, bytes of anything else; null when this version deleted the file. */
  content: string | Uint8Array | null;
  created_at: string;
}

/** What a file is, apart from its content. */
export interface KbFileFacts {
  kind: 'page' | 'image' | 'resource' | 'upload';
  mime: string;
  /** The web site that it came from; '' for what the user uploaded. */
  domain: string;
  /** How its collection went. */
  status: 'saved' | 'ok' | 'partial' | 'blocked' | 'error' | 'unsupported' | 'pending';
  /** What a page was written from: web addresses, and paths below "/src/". */
  sources?: string[];
  /** Whether a picture can also be had without a session: it can, it is said to, or not. */
  publicAddress?: 'works' | 'broken';
}

export interface KbFile extends KbFileFacts {
  id: string;
  /** Whose knowledge base it belongs to. */
  user_id: string;
  /** Below "/wiki/" (pages), "/deliverables/" (business documents) or "/src/" (what they were made from). */
  path: string;
  is_favorite: boolean;
  /** Oldest first; the last one is in force. */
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

/** A file as one revision changed it. */
export interface KbRevisionItem {
  /** Only pages and business documents can be compared and restored one by one. */
  resourceType: 'versioned_file' | 'source_file';
  path: string;
  fileId: string;
  displayName: string;
  /** Where the client shows it. */
  href: string | null;
  changeType: 'create' | 'update' | 'delete' | 'restore';
  versionNo: number;
  beforeVersionNo: number | null;
  afterFileVersionId: string;
  isTombstone: boolean;
}

/** Everything that changed at once. */
export interface KbRevision {
  id: string;
  user_id: string;
  /** Counted from 1 for each knowledge base. */
  seq: number;
  kind: KbRevisionKind;
  summary: string;
  createdAt: string;
  /** How many of its file versions have been cleaned away. */
  expiredFiles: number;
  items: KbRevisionItem[];
}

/** An entry of the list of work on a knowledge base. */
export interface KbTask extends Pick<ShownTask, 'collected' | 'noop' | 'sites' | 'rebuild'> {
  taskId: string;
  user_id: string;
  status: KbTaskStatus;
  stage: KbTaskStage;
  mode: KbTaskMode;
  message: string;
  startedAt: string;
  updatedAt: string;
  finishedAt: string | null;
  /** It only records a change, nothing was built. */
  revisionOnly: boolean;
  revision_id: string | null;
}

/** That somebody has a knowledge base, or that their first one is being built. */
export interface KnowledgeBase {
  user_id: string;
  displayName: string;
  /** Null for one made from files. */
  websiteUrl: string | null;
  /** Its first pages are there. */
  ready: boolean;
  /** The membership for a first one has been given. */
  gifted: boolean;
}

export interface KbSiteRecord extends KbSite {
  id: number;
  user_id: string;
  host: string;
}

/** Files that wait to be read. */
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
