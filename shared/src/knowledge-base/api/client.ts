import { apiCall, jsonRequest } from '@/core/http';
import { wholeBody } from '@/core/http/read-response';
import { isResponseLost, readWithRetries } from '@/core/http/lost-response';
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
import { kbResult, recordOf, type KbApiResult } from './result';

/** Every call about a knowledge base; none of them throws. Files go out through `uploads.ts`. */

type Fields = Record<string, unknown>;

const OK = [200];
const ACCEPTED = [200, 202];

/** @param read brings the record that came into shape; anything in it may be missing */
const get = async <Data extends object>(
  path: string,
  query?: KbQuery,
  read = (record: Fields): Data | undefined => record as Data,
): Promise<KbApiResult<Data>> =>
  kbResult(await apiCall(path, {}, withKnowledgeBaseOwner(query)), OK, (data) => {
    const record = recordOf(data);
    return record && read(record);
  });

const request = (method: string, path: string, body?: Fields) =>
  apiCall(path, body ? jsonRequest(method, body) : { method }, withKnowledgeBaseOwner());
/** For a change whose answer says something. */
const send = async <Data extends object>(path: string, body: Fields, accepted = ACCEPTED) =>
  kbResult(
    await request('POST', path, body),
    accepted,
    (data) => wholeBody(recordOf(data) ?? {}) as Data | undefined,
  );
/** For a change that is either made or not. */
const change = async (method: string, path: string, body?: Fields): Promise<KbApiResult<true>> =>
  kbResult(await request(method, path, body), OK, () => true);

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
/** Whether the space for knowledge bases is used up. */
export const getKnowledgeBaseQuota = () => get<{ exhausted?: boolean | null }>('/kb/quota');
export const getKbAudiencePresets = () => get<KbAudienceProposals>('/kb/audience-presets');

// Building.

/**
 * Asks for work that takes minutes. It may have begun although the answer was lost: then there is a task that was not there
 * before, and nobody has to ask for the same once more.
 */
export async function begun<Data extends object>(
  ask: () => Promise<KbApiResult<Data>>,
  read: (task: KbTask) => Data,
): Promise<KbApiResult<Data>> {
  const before = await getKnowledgeBaseStatus();
  const answer = await ask();
  if (!isResponseLost(answer) || !(before.success || before.status === 404)) return answer;
  const now = await readWithRetries(getKnowledgeBaseStatus);
  const isNew = now.error === undefined && !(before.success && before.data.taskId === now.data.taskId);
  return isNew ? { success: true, status: 202, data: read(now.data) } : answer;
}
const asItIs = (task: KbTask) => task;

/** One address, or a list of which each counts. */
export function buildKnowledgeBase(url: string, maxPages?: number, urls: readonly string[] = []) {
  const list = urls.map((one) => one.trim()).filter(Boolean);
  const body = { ...(list.length ? { urls: list } : { url }), ...(maxPages ? { maxPages } : {}) };
  return begun(() => send<KbTask>('/kb/build', body), asItIs);
}

export interface KbRebuildAnswer {
  /** Else `taskId` alone. */
  task?: KbTask | null;
  taskId?: string | null;
  quota?: KbRebuildQuota | null;
}
export const rebuildKnowledgeBase = (websiteUrl: string) =>
  begun(
    () => send<KbRebuildAnswer>('/kb/rebuild', { websiteUrl }),
    (task) => ({ task }),
  );
export const getKbRebuildQuota = () => get<KbRebuildQuota>('/kb/rebuild/quota');

/** Has uploaded files read into the knowledge base: at once, or without a task as soon as the service can. */
export async function enrichKnowledgeBase(
  uploadId: string,
  targetFolder?: string,
): Promise<KbApiResult<Partial<KbTask>>> {
  const answer = await begun(
    () => send<Partial<KbTask>>('/kb/enrich', { uploadId, ...(targetFolder ? { targetFolder } : {}) }),
    asItIs,
  );
  const { success, status } = answer;
  return success || !ACCEPTED.includes(status) ? answer : { success: true, status, data: {} };
}

/** Without an id: the latest task. */
export const getKnowledgeBaseStatus = (taskId?: string) =>
  get('/kb/status', { taskId }, (task) => readTask(task) ?? undefined);
/** Newest first. */
export const getKnowledgeBaseTasks = (limit = 20, offset = 0) =>
  get('/kb/tasks', { limit, offset }, ({ items }) => ({ items: readTasks(items) ?? [] }));

// The web sites that it is made from.

/** Unless the service names another limit. */
export const KB_MAX_SITES = 5;
export const getKnowledgeBaseSites = () =>
  get('/kb/sites', {}, ({ sites, maxSites }): KbSites => ({
    sites: readSites(sites) ?? [],
    maxSites: typeof maxSites === 'number' ? maxSites : KB_MAX_SITES,
  }));
export const addKnowledgeBaseSite = async (url: string, confirmToken?: string) =>
  kbResult(
    await request('POST', '/kb/sites', { url, ...(confirmToken ? { confirmToken } : {}) }),
    [200, 201, 202],
    (data): { site?: KbSite | undefined } => ({ site: readSites([recordOf(data)?.['site']])?.[0] }),
  );

// Pages and their versions.

export const searchKnowledgeBase = ({ scope, mode, ...query }: KbSearchQuery) =>
  get('/kb/search', { ...query, scope: scope || null, mode: mode || null }, ({ items }) => ({
    items: readHits(items) ?? [],
  }));
/** An answer without a text is none: a page that is shown must not give way to it. */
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

/** What has changed at once, newest first. */
export const getKnowledgeBaseVersions = (limit = 20, offset = 0) =>
  get('/kb/versions', { limit, offset }, ({ items, total }) => ({
    items: readRevisions(items) ?? [],
    total: typeof total === 'number' ? total : 0,
  }));
export const restoreKnowledgeBaseVersion = (id: string) =>
  change('POST', `/kb/versions/${encodeURIComponent(id)}/restore`);
/** The files that it changed, with their differences: for `editing/rows/changes.ts`. */
export const getKnowledgeBaseVersionDiff = (id: string) => get(`/kb/versions/${encodeURIComponent(id)}/diff`);
