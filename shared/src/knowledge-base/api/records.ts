/** The service's records of a knowledge base. Any optional field can be missing or null. */

export type KbTaskStatus =
  | 'created'
  | 'pending'
  | 'running'
  | 'succeeded'
  | 'partial'
  | 'failed'
  | 'cancelled';
export type KbTaskStage =
  | 'created'
  | 'queued'
  | 'starting'
  | 'preparing'
  | 'collect'
  | 'build'
  | 'enrich'
  | 'publish'
  | 'synthesize'
  | 'done';
/** "enrich" reads uploaded files, "build", "fast" and "deep" read web sites. */
export type KbTaskMode =
  | 'build'
  | 'fast'
  | 'deep'
  | 'enrich'
  | 'file_update'
  | 'file_delete'
  | 'file_restore'
  | 'kb_restore';

/** A build's progress on one web site. */
export interface KbSiteProgress {
  url: string;
  status?: string | null;
  /** Pages read. */
  used?: number | null;
  /** Page limit for this site. */
  allocated?: number | null;
  /** A code, or a text for the user. */
  reason?: string | null;
  message?: string | null;
}

/** A build or another change of a knowledge base. */
export interface KbTask {
  taskId: string;
  status?: KbTaskStatus | null;
  stage?: KbTaskStage | null;
  mode?: KbTaskMode | null;
  message?: string | null;
  startedAt?: string | null;
  updatedAt?: string | null;
  finishedAt?: string | null;
  /** Pages read so far, or files for an upload. */
  collected?: number | null;
  /** The sources contained no new content. */
  noop?: boolean | null;
  sites?: KbSiteProgress[] | null;
  rebuild?: { mode?: string | null; targetHost?: string | null; targetUrl?: string | null } | null;
  /** "runtime" for a task submitted by this client that the service does not list yet. */
  source?: string | null;
  /** Only records a change, without a build. */
  revisionOnly?: boolean | null;
  revision?: KbRevision | null;
}

/** A page of the directory, or a folder of pages. */
export interface KbNavEntry {
  /** Starts with "/wiki/"; a page's path ends in ".md". */
  path: string;
  parentPath?: string | null;
  kind: 'dir' | 'page';
  title?: string | null;
  displayName?: string | null;
  sourceCount?: KbStatistic;
  updatedAt?: string | null;
}

/** A count. Read it with `numOf`. */
export type KbStatistic = number | { total?: number | null; visible?: number | null } | null | undefined;

/** The state of the knowledge base and its directory of pages. */
export interface KbOverview {
  /** "none" before the first build, "ready" once the knowledge base can be used. */
  onboarding?: 'none' | 'ready' | (string & {}) | null;
  /** The main web site; has no address if the knowledge base was built from files. */
  binding?: { websiteUrl?: string | null; displayName?: string | null } | null;
  kb?: { title?: string | null } | null;
  latestTask?: KbTask | null;
  nav?: KbNavEntry[] | null;
  stats?: {
    pages?: KbStatistic;
    sources?: KbStatistic;
    /** Passages that the search can find. */
    chunks?: KbStatistic;
    /** The sources by type: files, images, and those that could not be read. */
    sourceBreakdown?: { resources?: number; assets?: number; blocked?: number } | null;
    lastBuildAt?: string | null;
  } | null;
  /** The business documents; `exists` is false until one is written. */
  deliverables?: { kind: string; updatedAt?: string | null; exists?: boolean | null }[] | null;
}

export interface KbSite {
  id: number | string;
  url: string;
  host?: string | null;
  status?: string | null;
  lastCrawledAt?: string | null;
  isPrimary?: boolean | null;
  /** Whether the site belongs to the user's company: "verified" or "user_confirmed". */
  identityVerdict?: string | null;
}
export interface KbSites {
  sites: KbSite[];
  maxSites: number;
}

interface RebuildWindow {
  limit?: number | null;
  used?: number | null;
  resetsAt?: string | null;
  nextAvailableAt?: string | null;
}
export interface KbRebuildQuota {
  unlimited?: boolean | null;
  window24h?: RebuildWindow | null;
  window90d?: RebuildWindow | null;
  resetsAt?: string | null;
  nextAvailableAt?: string | null;
}

/** A source of a page. */
export interface KbSourceRow {
  title?: string | null;
  /** A URL only if it starts with "http://" or "https://". */
  origin?: string | null;
  domain?: string | null;
}
export interface KbPage {
  title?: string | null;
  /** The text; `markdown` where this is missing. */
  content?: string | null;
  markdown?: string | null;
  sourceRows?: KbSourceRow[] | null;
  metadata?: { updatedAt?: string | null } | null;
  /** Image URLs by path, with or without the leading slash. */
  assetUrls?: Record<string, string> | null;
}

export interface KbSearchHit {
  path: string;
  title?: string | null;
  /** Matches are enclosed in "**". */
  snippet?: string | null;
  kind?: string | null;
}
export interface KbSearchQuery {
  q: string;
  scope?: string;
  mode?: string;
  offset?: number;
  limit?: number;
}

export interface KbFileVersion {
  id: string;
  versionNo: number;
  current?: boolean | null;
  /** This version deleted the file. */
  isTombstone?: boolean | null;
  createdAt?: string | null;
  size?: number | null;
}
export interface KbFileVersionContent {
  markdown: string;
  versionNo?: number | null;
  displayName?: string | null;
}

export interface KbRevisionItem {
  /** Only a "versioned_file" can be compared and restored on its own. */
  resourceType?: string | null;
  path: string;
  fileId?: string | null;
  displayName?: string | null;
  /** Its address in the client. */
  href?: string | null;
  changeType?: 'create' | 'update' | 'delete' | 'rename' | 'restore' | null;
  versionNo?: number | null;
  beforeVersionNo?: number | null;
  afterFileVersionId?: string | null;
  isTombstone?: boolean | null;
}
/** A set of changes that were saved together. */
export interface KbRevision {
  id: string;
  seq?: number | null;
  kind?: string | null;
  summary?: string | null;
  createdAt?: string | null;
  changedFiles?: number | null;
  items?: KbRevisionItem[] | null;
  /** Number of its file versions that the service has deleted. */
  expiredFiles?: number | null;
  hasVersionedFiles?: boolean | null;
  restorable?: boolean | null;
}

/** Audiences that the knowledge base suggests. */
export interface KbAudienceProposals {
  status?: string | null;
  /** Read by `audiences`. */
  presets?: unknown;
  kbTitle?: string | null;
  sourceUpdatedAt?: string | null;
}
