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
export interface KbTask {
  taskId: string;
  user_id: string;
  status: 'created' | 'pending' | 'running' | 'succeeded' | 'partial' | 'failed' | 'cancelled';
  stage: string;
  mode: string;
  message: string;
  startedAt: string;
  updatedAt: string;
  finishedAt: string | null;
  /** It only records a change, nothing was built. */
  revisionOnly: boolean;
  revision_id: string | null;
}
