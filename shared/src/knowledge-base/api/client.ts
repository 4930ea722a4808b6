import { apiCall, jsonRequest } from '@/core/http';
import { wholeBody } from '@/core/http/read-response';
import { resolveOutcome } from '@/core/http/lost-response';
import { isStateUnknown, readBefore, STATE_UNKNOWN } from '@/core/http/read-before';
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
import { notSent, toKbResult, recordOrUndefined, type KbApiResult } from './result';

/** Every call to `/kb/` except uploads (`uploads.ts`). None of them throws. */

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

const request = (method: string, path: string, body?: Fields) =>
  apiCall(path, body ? jsonRequest(method, body) : { method }, withKnowledgeBaseOwner());
/** Sends a change whose response carries data. */
const send = async <Data extends object>(path: string, body: Fields, accepted = ACCEPTED) =>
  toKbResult(
    await request('POST', path, body),
    accepted,
    (data) => wholeBody(recordOrUndefined(data) ?? {}) as Data | undefined,
  );
/** Sends a change of which only success or failure matters. */
const change = async (method: string, path: string, body?: Fields): Promise<KbApiResult<true>> =>
  toKbResult(await request(method, path, body), OK, () => true);

export const getKnowledgeBaseOverview = () =>
  get('/kb/overview', {}, (overview): KbOverview => ({
    ...overview,
    binding: readBinding(overview['binding']),
    kb: readName(overview['kb']),
    latestTask: readTask(overview['latestTask']),
    nav: readPages(overview['nav']) ?? [],
    deliverables: readDeliverables(overview['deliverables']) ?? [],
  }));
export const renameKnowledgeBase = (displayName: string) => change('PATCH', '/kb/name', { displayName });
/** Whether the storage for knowledge bases is used up. */
export const getKnowledgeBaseQuota = () => get<{ exhausted?: boolean | null }>('/kb/quota');
export const getKbAudiencePresets = () => get<KbAudienceProposals>('/kb/audience-presets');

// Building.

/**
 * Starts a task that takes minutes. After a lost response, a task that did not exist before the request counts as
 * started, so that the user does not start it twice. Without knowing the task before, nothing is sent.
 * @param toData converts that task to the data of the lost response
 */
export async function startTask<Data extends object>(
  submit: () => Promise<KbApiResult<Data>>,
  toData: (task: KbTask) => Data,
): Promise<KbApiResult<Data>> {
  const before = await readBefore<KbTask>(getKnowledgeBaseStatus);
  if (isStateUnknown(before)) return notSent(STATE_UNKNOWN);
  const response = await submit();
  if (response.success || (before.error !== undefined && before.status !== 404)) return response;
  const { data, error } = await resolveOutcome<Data, KbTask>(response, getKnowledgeBaseStatus, (task) =>
    before.error === undefined && before.data.taskId === task.taskId ? undefined : toData(task),
  );
  return error === undefined ? { success: true, status: 202, data } : response;
}
const identity = (task: KbTask) => task;

/** Builds from one address, or from every address of a list. */
export function buildKnowledgeBase(url: string, maxPages?: number, urls: readonly string[] = []) {
  const list = urls.map((address) => address.trim()).filter(Boolean);
  const body = { ...(list.length ? { urls: list } : { url }), ...(maxPages ? { maxPages } : {}) };
  return startTask(() => send<KbTask>('/kb/build', body), identity);
}

export interface KbRebuildResponse {
  /** Missing where the service sends only `taskId`. */
  task?: KbTask | null;
  taskId?: string | null;
  quota?: KbRebuildQuota | null;
}
export const rebuildKnowledgeBase = (websiteUrl: string) =>
  startTask(
    () => send<KbRebuildResponse>('/kb/rebuild', { websiteUrl }),
    (task) => ({ task }),
  );
export const getKbRebuildQuota = () => get<KbRebuildQuota>('/kb/rebuild/quota');

/** Adds uploaded files to the knowledge base. Without a task in the response, the service does it later. */
export async function enrichKnowledgeBase(
  uploadId: string,
  targetFolder?: string,
): Promise<KbApiResult<Partial<KbTask>>> {
  const response = await startTask(
    () => send<Partial<KbTask>>('/kb/enrich', { uploadId, ...(targetFolder ? { targetFolder } : {}) }),
    identity,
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

/** Used where the service sends no limit. */
export const KB_MAX_SITES = 5;
export const getKnowledgeBaseSites = () =>
  get('/kb/sites', {}, ({ sites, maxSites }): KbSites => ({
    sites: readSites(sites) ?? [],
    maxSites: typeof maxSites === 'number' ? maxSites : KB_MAX_SITES,
  }));
export const addKnowledgeBaseSite = async (url: string, confirmToken?: string) =>
  toKbResult(
    await request('POST', '/kb/sites', { url, ...(confirmToken ? { confirmToken } : {}) }),
    [200, 201, 202],
    (data): { site?: KbSite | undefined } => ({ site: readSites([recordOrUndefined(data)?.['site']])?.[0] }),
  );

// Pages and their versions.

export const searchKnowledgeBase = ({ scope, mode, ...query }: KbSearchQuery) =>
  get('/kb/search', { ...query, scope: scope || null, mode: mode || null }, ({ items }) => ({
    items: readHits(items) ?? [],
  }));
/** A response without text counts as a failure, so that it never replaces a visible page. */
export const getKnowledgeBasePage = (path: string) =>
  get('/kb/read', { path }, (page): KbPage | undefined =>
    page['content'] === undefined && page['markdown'] === undefined
      ? undefined
      : (readPage(page) ?? undefined),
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
export const restoreKnowledgeBaseFileVersion = (path: string, versionId: string) =>
  change('POST', '/kb/file-versions/restore', { path, versionId });

/** Revisions of the whole knowledge base, newest first. */
export const getKnowledgeBaseVersions = (limit = 20, offset = 0) =>
  get('/kb/versions', { limit, offset }, ({ items, total }) => ({
    items: readRevisions(items) ?? [],
    total: typeof total === 'number' ? total : 0,
  }));
export const restoreKnowledgeBaseVersion = (id: string) =>
  change('POST', `/kb/versions/${encodeURIComponent(id)}/restore`);
/** A revision's changed files with their diffs, read by `editing/rows/changes.ts`. */
export const getKnowledgeBaseVersionDiff = (id: string) => get(`/kb/versions/${encodeURIComponent(id)}/diff`);
