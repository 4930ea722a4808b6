/*
 * Turns the service's loosely typed JSON into the records that the client returns. The readers are
 * composed from small ones when the module loads, so a reader must be declared before the one that
 * uses it: `revision` serves both the list of revisions and the tasks. The client applies them to
 * parts of a response and puts its own fallback, such as an empty list, where a reader finds
 * nothing.
 */
import {
  anyRecord,
  enumText,
  flag,
  idOrText,
  listOf,
  number,
  type Reader,
  record,
  text,
} from '@/core/http/read-record';
import type {
  KbFileVersion,
  KbNavEntry,
  KbOverview,
  KbPage,
  KbRevision,
  KbRevisionItem,
  KbSearchHit,
  KbSite,
  KbSiteProgress,
  KbSourceRow,
  KbStatistic,
  KbTask,
} from './records';

/**
 * Readers for the service's records. An entry without its required fields is dropped from its list, and the rest of the
 * list is used.
 */

const statistic: Reader<NonNullable<KbStatistic>> = (value) =>
  number(value) ??
  record<Exclude<KbStatistic, number | null | undefined>>({ total: number, visible: number })(value);

/**
 * Adding a site reads its response through this list too: an entry without id or url is dropped,
 * and the client then returns `site: undefined`.
 */
export const readSites = listOf(
  record<KbSite>(
    {
      id: idOrText,
      url: text,
      host: text,
      status: text,
      lastCrawledAt: text,
      isPrimary: flag,
      identityVerdict: text,
    },
    { required: ['id', 'url'] },
  ),
);

/**
 * The id is required because restoring a revision and reading its diff both address it by id. An
 * item without a path is dropped, but its revision stays.
 */
const revision = record<KbRevision>(
  {
    id: text,
    seq: number,
    kind: text,
    summary: text,
    createdAt: text,
    changedFiles: number,
    items: listOf(
      record<KbRevisionItem>(
        {
          resourceType: text,
          path: text,
          fileId: text,
          displayName: text,
          href: text,
          changeType: enumText,
          versionNo: number,
          beforeVersionNo: number,
          afterFileVersionId: text,
          isTombstone: flag,
        },
        { required: ['path'] },
      ),
    ),
    expiredFiles: number,
    hasVersionedFiles: flag,
    restorable: flag,
  },
  { required: ['id'] },
);
export const readRevisions = listOf(revision);

/**
 * No field is required, so a task without `taskId` is kept; `newTask` in the client then uses an
 * empty string as its id.
 */
export const readTask = record<KbTask>({
  taskId: text,
  status: enumText,
  stage: enumText,
  mode: enumText,
  message: text,
  startedAt: text,
  updatedAt: text,
  finishedAt: text,
  collected: number,
  noop: flag,
  sites: listOf(
    record<KbSiteProgress>(
      { url: text, status: text, used: number, allocated: number, reason: text, message: text },
      { required: ['url'] },
    ),
  ),
  rebuild: record<NonNullable<KbTask['rebuild']>>({ mode: text, targetHost: text, targetUrl: text }),
  source: text,
  revisionOnly: flag,
  revision,
});
export const readTasks = listOf(readTask);

// `text` also accepts numbers: a company's name can be one.
export const readBinding = record<NonNullable<KbOverview['binding']>>({
  websiteUrl: text,
  displayName: text,
});
export const readName = record<NonNullable<KbOverview['kb']>>({ title: text });

/**
 * `sourceCount` may be a plain number such as 3 or a record such as { total: 3, visible: 2 }; code
 * that shows it must handle both.
 */
export const readPages = listOf(
  record<KbNavEntry>(
    {
      path: text,
      parentPath: text,
      kind: enumText,
      title: text,
      displayName: text,
      sourceCount: statistic,
      updatedAt: text,
    },
    { required: ['path'] },
  ),
);
export const readDeliverables = listOf(
  record<NonNullable<KbOverview['deliverables']>[number]>(
    { kind: text, updatedAt: text, exists: flag },
    { required: ['kind'] },
  ),
);
/**
 * Neither text field is required here. The client checks before this reader that `content` or
 * `markdown` is present. The cast on `assetUrls` checks nothing at run time, so its values are not
 * proven to be strings.
 */
export const readPage = record<KbPage>({
  title: text,
  content: text,
  markdown: text,
  sourceRows: listOf(record<KbSourceRow>({ title: text, origin: text, domain: text })),
  metadata: record<NonNullable<KbPage['metadata']>>({ updatedAt: text }),
  assetUrls: anyRecord as Reader<Record<string, string>>,
});
export const readHits = listOf(
  record<KbSearchHit>({ path: text, title: text, snippet: text, kind: text }, { required: ['path'] }),
);
/**
 * The id is needed to read or restore a version.
 */
export const readFileVersions = listOf(
  record<KbFileVersion>(
    { id: text, versionNo: number, current: flag, isTombstone: flag, createdAt: text, size: number },
    { required: ['id', 'versionNo'] },
  ),
);
