import { apiCall, sendChange, type ApiResult } from '@/core/http';
import type { Finding } from '@/core/http/once';
import { wholeBody } from '@/core/http/read-response';
import { sameSiteLoose } from './host-key';
import { withKnowledgeBaseOwner, type KbQuery } from './owner-scope';
import type {
  KbAudienceProposals,
  KbFileVersionContent,
  KbOverview,
  KbPage,
  KbRebuildQuota,
  KbSearchQuery,
  KbSite,
  KbSites,
  KbTask,
} from './records';
import {
  readBinding,
  readDeliverables,
  readFileVersions,
  readHits,
  readName,
  readPage,
  readPages,
  readRevisions,
  readSites,
  readTask,
  readTasks,
} from './read-records';
import { asKbResult, changed, recordOrUndefined, toKbResult, type KbApiResult } from './result';

/** The calls to `/kb/`; uploads, files and the editing assistant have their own modules. None of them throws. */

type Fields = Record<string, unknown>;

const OK = [200];
const ACCEPTED = [200, 202];

/** @param read converts the received record, in which any field may be missing */
const get = async <Data extends object>(
  path: string,
  query?: KbQuery,
  read = (record: Fields): Data | undefined => record as Data,
): Promise<KbApiResult<Data>> =>
  toKbResult(await apiCall(path, {}, withKnowledgeBaseOwner(query)), OK, (data) => {
    // An empty answer must not look like an empty list or a company without a knowledge base.
    const record = wholeBody(recordOrUndefined(data) ?? {});
    return record && read(record);
  });

/** For changes of which only success or failure matters. */
const succeeds = () => asKbResult(OK, () => true as const);

export const getKnowledgeBaseOverview = () =>
  get('/kb/overview', {}, (overview): KbOverview => ({
    ...overview,
    binding: readBinding(overview['binding']),
    kb: readName(overview['kb']),
    latestTask: readTask(overview['latestTask']),
    nav: readPages(overview['nav']) ?? [],
    deliverables: readDeliverables(overview['deliverables']) ?? [],
  }));
export const renameKnowledgeBase = async (displayName: string) =>
  changed(await sendChange('PATCH', '/kb/name', { displayName }, 'repeatable', succeeds()));
/** Whether the storage for knowledge bases is used up. */
export const getKnowledgeBaseQuota = () => get<{ exhausted?: boolean | null }>('/kb/quota');
export const getKbAudiencePresets = () => get<KbAudienceProposals>('/kb/audience-presets');

// Building.

/**
 * The result of starting a task that takes minutes: one that did not exist before.
 * @param toData converts that task to the data of the response
 */
export const newTask = <Data>(toData: (task: KbTask) => Data): Finding<Data, KbTask | null> => ({
  isCostly: false,
  async read(): Promise<ApiResult<KbTask | null>> {
    const latest = await getKnowledgeBaseStatus();
    return latest.status === 404 ? { data: null, status: 200 } : latest;
  },
  idsOf: (task) => [task?.taskId ?? ''],
  find: (task, isNew) => (task && isNew(task.taskId ?? '') ? toData(task) : undefined),
});
const taskIn = <Data extends object>() =>
  asKbResult(ACCEPTED, (data) => wholeBody(recordOrUndefined(data) ?? {}) as Data | undefined);
const identity = (task: KbTask) => task;

/** Builds from one address, or from every address of a list. */
export async function buildKnowledgeBase(url: string, maxPages?: number, urls: readonly string[] = []) {
  const list = urls.map((address) => address.trim()).filter(Boolean);
  const body = { ...(list.length ? { urls: list } : { url }), ...(maxPages ? { maxPages } : {}) };
  return changed(await sendChange('POST', '/kb/build', body, newTask(identity), taskIn<KbTask>()));
}

export interface KbRebuildResponse {
  /** Missing where the service sends only `taskId`. */
  task?: KbTask | null;
  taskId?: string | null;
  quota?: KbRebuildQuota | null;
}
export const rebuildKnowledgeBase = async (websiteUrl: string) =>
  changed(
    await sendChange(
      'POST',
      '/kb/rebuild',
      { websiteUrl },
      newTask((task): KbRebuildResponse => ({ task })),
      taskIn<KbRebuildResponse>(),
    ),
  );
export const getKbRebuildQuota = () => get<KbRebuildQuota>('/kb/rebuild/quota');

/** Adds uploaded files to the knowledge base. Without a task in the response, the service does it later. */
export async function enrichKnowledgeBase(
  uploadId: string,
  targetFolder?: string,
): Promise<KbApiResult<Partial<KbTask>>> {
  const body = { uploadId, ...(targetFolder ? { targetFolder } : {}) };
  const response = changed<Partial<KbTask>>(
    await sendChange('POST', '/kb/enrich', body, newTask<Partial<KbTask>>(identity), taskIn()),
  );
  const { success, status } = response;
  return success || !ACCEPTED.includes(status) ? response : { success: true, status, data: {} };
}

/** Without an id: the latest task. */
export const getKnowledgeBaseStatus = (taskId?: string) =>
  get('/kb/status', { taskId }, (task) => readTask(task) ?? undefined);
/** Newest first. */
export const getKnowledgeBaseTasks = (limit = 20, offset = 0) =>
  get('/kb/tasks', { limit, offset }, ({ items }) => ({ items: readTasks(items) ?? [] }));

// Web sites.

/** The usual limit; the service can send another one. */
export const KB_MAX_SITES = 5;
export const getKnowledgeBaseSites = () =>
  get('/kb/sites', {}, ({ sites, maxSites }): KbSites => ({
    sites: readSites(sites) ?? [],
    maxSites: typeof maxSites === 'number' ? maxSites : KB_MAX_SITES,
  }));
export const addKnowledgeBaseSite = async (url: string, confirmToken?: string) =>
  changed<{ site?: KbSite | undefined }>(
    await sendChange<{ site?: KbSite | undefined }, KbSites>(
      'POST',
      '/kb/sites',
      { url, ...(confirmToken ? { confirmToken } : {}) },
      {
        isCostly: false,
        // The dialog has made sure that it was not listed before.
        isRepetitionRefused: true,
        read: getKnowledgeBaseSites,
        find({ sites }) {
          const site = sites.find((entry) => sameSiteLoose(entry.host || entry.url, url));
          return site && { site };
        },
      },
      asKbResult([200, 201, 202], (data) => ({
        site: readSites([recordOrUndefined(data)?.['site']])?.[0],
      })),
    ),
  );

// Pages and their versions.

export const searchKnowledgeBase = ({ scope, mode, ...query }: KbSearchQuery) =>
  get('/kb/search', { ...query, scope: scope || null, mode: mode || null }, ({ items }) => ({
    items: readHits(items) ?? [],
  }));
/** A response without text counts as a failure, so that it never replaces a visible page. */
export const getKnowledgeBasePage = (path: string) =>
  get('/kb/read', { path }, (page): KbPage | undefined =>
    (page['content'] ?? page['markdown']) == null ? undefined : (readPage(page) ?? undefined),
  );
export const getKnowledgeBaseFileVersions = (path: string) =>
  get('/kb/file-versions', { path }, ({ versions }) => ({ versions: readFileVersions(versions) ?? [] }));
export const getKnowledgeBaseFileVersionContent = ({
  fileId,
  path,
  versionId,
}: {
  fileId?: string | null;
  path?: string | null;
  versionId: string;
}) =>
  get(
    '/kb/file-versions/content',
    fileId ? { fileId, versionId } : { path, versionId },
    ({ markdown, ...facts }): KbFileVersionContent | undefined =>
      typeof markdown === 'string' ? { ...facts, markdown } : undefined,
  );
/** The screen finds out by the versions whether it was restored, as for revisions. */
export const restoreKnowledgeBaseFileVersion = async (path: string, versionId: string) =>
  changed(await sendChange('POST', '/kb/file-versions/restore', { path, versionId }, 'followed', succeeds()));

/** Revisions of the whole knowledge base, newest first. */
export const getKnowledgeBaseVersions = (limit = 20, offset = 0) =>
  get('/kb/versions', { limit, offset }, ({ items, total }) => ({
    items: readRevisions(items) ?? [],
    total: typeof total === 'number' ? total : 0,
  }));
export const restoreKnowledgeBaseVersion = async (id: string) =>
  changed(
    await sendChange('POST', `/kb/versions/${encodeURIComponent(id)}/restore`, null, 'followed', succeeds()),
  );
/** A revision's changed files with their diffs, read by `editing/rows/changes.ts`. */
export const getKnowledgeBaseVersionDiff = (id: string) => get(`/kb/versions/${encodeURIComponent(id)}/diff`);
