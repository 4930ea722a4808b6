/** What the service tells of a company's knowledge base. Whatever it leaves out is absent or null. */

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
/** "enrich" reads uploaded files; "build", "fast" and "deep" read web sites. */
export type KbTaskMode =
  | 'build'
  | 'fast'
  | 'deep'
  | 'enrich'
  | 'file_update'
  | 'file_delete'
  | 'file_restore'
  | 'kb_restore';

/** How far a build has come with one web site. */
export interface KbSiteProgress {
  url: string;
  status?: string | null;
  /** Pages read. */
  used?: number | null;
  /** Pages that it may read this time. */
  allocated?: number | null;
  /** A code, or a text for the user. */
  reason?: string | null;
  message?: string | null;
}

/** An entry of the list of work on a knowledge base. */
export interface KbTask {
  taskId: string;
  status?: KbTaskStatus | null;
  stage?: KbTaskStage | null;
  mode?: KbTaskMode | null;
  message?: string | null;
  startedAt?: string | null;
  updatedAt?: string | null;
  finishedAt?: string | null;
  /** Pages read so far, or files where it works on files. */
  collected?: number | null;
  /** It has found nothing new. */
  noop?: boolean | null;
  sites?: KbSiteProgress[] | null;
  rebuild?: { mode?: string | null; targetHost?: string | null; targetUrl?: string | null } | null;
  /** "runtime" for one that was submitted here and is not listed yet. */
  source?: string | null;
  /** It only records a change; nothing was built. */
  revisionOnly?: boolean | null;
  revision?: KbRevision | null;
}

/** A page of the directory, or a folder of pages. */
export interface KbNavEntry {
  /** Below "/wiki/"; a page's ends in ".md". */
  path: string;
  parentPath?: string | null;
  kind: 'dir' | 'page';
  title?: string | null;
  displayName?: string | null;
  sourceCount?: KbStatistic;
  updatedAt?: string | null;
}

/** Read it with `numOf`. */
export type KbStatistic = number | { total?: number | null; visible?: number | null } | null | undefined;

export interface KbOverview {
  onboarding?: 'none' | 'ready' | (string & {}) | null;
  /** The main web site; without an address when it was built from files. */
  binding?: { websiteUrl?: string | null; displayName?: string | null } | null;
  kb?: { title?: string | null } | null;
  latestTask?: KbTask | null;
  nav?: KbNavEntry[] | null;
  stats?: {
    pages?: KbStatistic;
    sources?: KbStatistic;
    chunks?: KbStatistic;
    sourceBreakdown?: { resources?: number; assets?: number; blocked?: number } | null;
    lastBuildAt?: string | null;
  } | null;
  /** The business documents; one with `exists` false has not been written yet. */
  deliverables?: { kind: string; updatedAt?: string | null; exists?: boolean | null }[] | null;
}

export interface KbSite {
  id: number | string;
  url: string;
  host?: string | null;
  status?: string | null;
  lastCrawledAt?: string | null;
  isPrimary?: boolean | null;
  /** "verified" or "user_confirmed". */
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

/** Where the facts of a page come from. */
export interface KbSourceRow {
  title?: string | null;
  /** An address only when it begins with "http://" or "https://". */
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
  /** Ready addresses of pictures, by their path with or without the first slash. */
  assetUrls?: Record<string, string> | null;
}

export interface KbSearchHit {
  path: string;
  title?: string | null;
  /** The words that were looked for stand between "**". */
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
  /** Only a "versioned_file" can be compared and restored by itself. */
  resourceType?: string | null;
  path: string;
  fileId?: string | null;
  displayName?: string | null;
  /** Where the client shows it. */
  href?: string | null;
  changeType?: 'create' | 'update' | 'delete' | 'rename' | 'restore' | null;
  versionNo?: number | null;
  beforeVersionNo?: number | null;
  afterFileVersionId?: string | null;
  isTombstone?: boolean | null;
}
/** Everything that changed at once. */
export interface KbRevision {
  id: string;
  seq?: number | null;
  kind?: string | null;
  summary?: string | null;
  createdAt?: string | null;
  changedFiles?: number | null;
  items?: KbRevisionItem[] | null;
  /** How many of its file versions have been cleaned away. */
  expiredFiles?: number | null;
  hasVersionedFiles?: boolean | null;
  restorable?: boolean | null;
}

/** Audiences that the knowledge base suggests. */
export interface KbAudienceProposals {
  status?: string | null;
  /** Their reader stands with the audiences. */
  presets?: unknown;
  kbTitle?: string | null;
  sourceUpdatedAt?: string | null;
}
