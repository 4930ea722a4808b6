import { apiCall, JSON_TYPE, readList, sendChange, type ApiResult } from '@/core/http';
import { missingAsDeleted } from '@/core/http/lost-response';
import { readBeforeAction } from '@/core/http/read-before-action';
import { randomBase36 } from '@/core/random-id';
import { uploadTimeout } from '@/core/timeouts';
import { readQueue, readRecords, readUpload, readTask, readUploadSummaries } from './read-records';
import { isBeforeQueue, isRepeatable } from './rules/active';
import type {
  BackgroundCheckCompanyInput,
  BackgroundCheckRecord,
  BackgroundCheckRecordQuery,
  BackgroundCheckSheetUpload,
  BackgroundCheckTask,
  BackgroundCheckUploadSummary,
  NewBackgroundCheckTask,
} from './types';

interface Envelope<Data> {
  data?: Data | null;
  message?: string;
  error?: string;
}
const TASK_BASE = '/background-check/tasks';
const UPLOADS = '/background-check/uploads';

/** Builds a failure with the service's message, else the request's error, else the fallback. */
function failureOf(response: ApiResult, fallback: string): ApiResult<never> {
  const body = response.data as Envelope<unknown> | null | undefined;
  const message = [body?.message, body?.error, response.error].find(
    (text) => typeof text === 'string' && text,
  );
  return { ...response, error: message ?? fallback };
}

/** Reads the payload of a response. The service reports success with 200 or 202. */
function payloadOf<Data>(
  response: ApiResult,
  fallback: string,
  read: (payload: Data) => Data | null,
): ApiResult<Data> {
  const isSuccess = [200, 202].includes(response.status);
  const payload = isSuccess ? (response.data as Envelope<Data> | null | undefined)?.data : null;
  const data = payload ? read(payload) : null;
  return data ? { data, status: response.status } : failureOf(response, fallback);
}

/** A token by which the service recognizes a repeated request for a new task. */
export const createCheckToken = (): string => `bg-${Date.now()}-${randomBase36(8)}`;
/** Sends a new task once. After a lost response, the callers send it again with the same token. */
export const createBackgroundCheckTask = (task: NewBackgroundCheckTask) =>
  sendChange('POST', TASK_BASE, task, 'followed', {
    parse: (response) => payloadOf(response, '创建背调任务失败', readTask),
  });

/** Changes a task. After a lost response it looks up whether the change was made. */
const changeTask = (
  id: number,
  change: string,
  fallback: string,
  isMade: (task: BackgroundCheckTask) => boolean,
  body: object | null = null,
) =>
  sendChange(
    'POST',
    `${TASK_BASE}/${id}${change}`,
    body,
    {
      isCostly: !change.endsWith('/cancel'),
      read: () => getBackgroundCheckTask(id),
      find: (current) => (isMade(current) ? current : undefined),
    },
    { headers: JSON_TYPE, parse: (response) => payloadOf(response, fallback, readTask) },
  );

const isUnconfirmed = ({ task }: BackgroundCheckTask) => isBeforeQueue({ task_status: task.status });
/** Whether the user has confirmed the companies read from cards, on any device. */
export const isConfirmed = (result: BackgroundCheckTask): boolean =>
  !isUnconfirmed(result) && result.task.status !== 'canceled';

/** Starts the checks of companies read from cards. After a lost response it looks up whether they have started. */
export const confirmBackgroundCheckTask = (id: number, companies: BackgroundCheckCompanyInput[]) =>
  changeTask(id, '/confirm', '确认失败', isConfirmed, { accepted: true, companies });

/**
 * Cancels cards that are not confirmed yet. If another device has confirmed them meanwhile, their checks are paid for and
 * continue.
 */
export async function cancelBackgroundCheckTask(id: number): Promise<ApiResult<BackgroundCheckTask>> {
  const current = await readBeforeAction(() => getBackgroundCheckTask(id));
  if (current.error !== undefined || !isUnconfirmed(current.data)) return current;
  return changeTask(id, '/cancel', '中断任务失败', ({ task }) => task.status === 'canceled');
}

export const cancelBackgroundCheckTaskItem = (id: number, seq: number) =>
  changeTask(id, `/items/${seq}/cancel`, '取消失败', ({ items }) =>
    items.some((item) => item.seq === seq && item.status === 'canceled'),
  );

export const retryBackgroundCheckTask = (id: number) =>
  changeTask(id, '/retry', '重试失败', ({ items }) => !items.some(({ status }) => isRepeatable(status)));

export const getBackgroundCheckTask = async (id: number) =>
  payloadOf(await apiCall(`${TASK_BASE}/${id}`), '背调任务加载失败', readTask);

export const getBackgroundCheckQueue = async () =>
  payloadOf(await apiCall('/background-check/queue'), '背调队列状态暂不可用', readQueue);

export async function listBackgroundCheckCompanies(
  query: BackgroundCheckRecordQuery,
): Promise<ApiResult<{ items: BackgroundCheckRecord[]; total: number }>> {
  const response = await apiCall<Envelope<{ items?: unknown; total?: number }>>(
    '/background-check/companies',
    {},
    { ...query },
  );
  const list = readList(response, ({ data }) => ({
    items: readRecords(data?.items),
    total: data?.total ?? 0,
  }));
  return list.error === undefined ? list : failureOf(response, '背调记录加载失败');
}

/** Deletes a record and its report. */
export async function deleteBackgroundCheckCompany(record_id: string | number): Promise<ApiResult> {
  const response = missingAsDeleted(
    await sendChange('POST', '/background-check/companies/delete', { record_id }, 'repeatable'),
  );
  return response.error === undefined ? response : failureOf(response, '删除背调记录失败');
}

/** Uploads a table, which the service parses. */
export async function uploadBackgroundCheckSheet(file: File): Promise<ApiResult<BackgroundCheckSheetUpload>> {
  const body = new FormData();
  body.append('file', file, file.name);
  const upload = await sendChange<
    BackgroundCheckSheetUpload | BackgroundCheckUploadSummary,
    BackgroundCheckUploadSummary[]
  >(
    'POST',
    UPLOADS,
    body,
    {
      isCostly: false,
      read: listBackgroundCheckUploads,
      idsOf: (uploads) => uploads.map(({ upload_id: id }) => id),
      find: (uploads, isNew) =>
        uploads.find(({ upload_id: id, file_name: name }) => name === file.name && isNew(id)),
    },
    {
      timeoutMs: uploadTimeout([file]),
      parse: (response) => payloadOf(response, '文件解析失败', readUpload),
    },
  );
  if (upload.error !== undefined) return upload;
  const { data } = upload;
  // After a lost response, the table was found in the list of uploads, which has no rows.
  return 'rows' in data ? { ...upload, data } : getBackgroundCheckUpload(data.upload_id);
}

export const getBackgroundCheckUpload = async (id: string) =>
  payloadOf(await apiCall(`${UPLOADS}/${encodeURIComponent(id)}`), '上传记录加载失败', readUpload);

export async function listBackgroundCheckUploads(): Promise<ApiResult<BackgroundCheckUploadSummary[]>> {
  const response = await apiCall<Envelope<{ items?: unknown }>>(UPLOADS);
  const list = readList(response, ({ data }) => ({ items: readUploadSummaries(data?.items) }));
  return list.error === undefined
    ? { data: list.data.items, status: list.status }
    : failureOf(response, '上传记录加载失败');
}
