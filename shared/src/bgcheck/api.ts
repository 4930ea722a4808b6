import { apiCall, jsonRequest, readList, type ApiResult } from '@/core/http';
import { missingAsDeleted, resolveOutcome } from '@/core/http/lost-response';
import { readBefore } from '@/core/http/read-before';
import { FILE_LIMIT } from '@/core/time-limits';
import { readQueue, readRecords, readSheet, readTask, readUploads } from './read-records';
import type {
  BackgroundCheckCompanyInput,
  BackgroundCheckQueue,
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
const asJson = { 'Content-Type': 'application/json' };

/** What the service has to say first, then what went wrong on the way. */
function failureOf(answer: ApiResult<Envelope<unknown>>, otherwise: string): ApiResult<never> {
  const body = answer.data as Envelope<unknown> | null | undefined;
  const told = [body?.message, body?.error, answer.error].find((text) => typeof text === 'string' && text);
  return { ...answer, error: told ?? otherwise };
}

/** Takes the payload out of an answer. Work that was accepted counts as well, a mere "created" does not. */
function payloadOf<Data>(
  answer: ApiResult<Envelope<Data>>,
  otherwise: string,
  read: (data: Data) => Data | null = (data) => data,
): ApiResult<Data> {
  const sent = answer.error === undefined ? answer.data?.data : undefined;
  const data = sent && [200, 202].includes(answer.status) ? read(sent) : null;
  return data ? { data, status: answer.status } : failureOf(answer, otherwise);
}

const postTask = async (path: string, otherwise: string, body?: unknown) =>
  payloadOf(
    await apiCall<Envelope<BackgroundCheckTask>>(
      TASK_BASE + path,
      body === undefined ? { method: 'POST', headers: asJson } : jsonRequest('POST', body),
    ),
    otherwise,
    readTask,
  );

export const createBackgroundCheckTask = (task: NewBackgroundCheckTask) =>
  postTask('', '创建背调任务失败', task);

const UNCONFIRMED: readonly string[] = ['recognizing', 'awaiting_confirm'];

/** Begins with the companies that were read from cards. They may have begun although the answer was lost. */
export const confirmBackgroundCheckTask = async (id: number, companies: BackgroundCheckCompanyInput[]) =>
  resolveOutcome(
    await postTask(`/${id}/confirm`, '确认失败', { accepted: true, companies }),
    () => getBackgroundCheckTask(id),
    (now) => ([...UNCONFIRMED, 'canceled'].includes(now.task.status) ? undefined : now),
  );

/**
 * Gives up cards before their checks have begun. A phone may have confirmed them while that was still offered here: checks that
 * are paid for go on.
 */
export async function cancelBackgroundCheckTask(id: number): Promise<ApiResult<BackgroundCheckTask>> {
  const now = await readBefore(() => getBackgroundCheckTask(id));
  if (now.error !== undefined) return now;
  return !UNCONFIRMED.includes(now.data.task.status) ? now : postTask(`/${id}/cancel`, '中断任务失败');
}

export const cancelBackgroundCheckTaskItem = (id: number, seq: number) =>
  postTask(`/${id}/items/${seq}/cancel`, '取消失败');

export const retryBackgroundCheckTask = (id: number) => postTask(`/${id}/retry`, '重试失败');

export const getBackgroundCheckTask = async (id: number) =>
  payloadOf(await apiCall<Envelope<BackgroundCheckTask>>(`${TASK_BASE}/${id}`), '背调任务加载失败', readTask);

export const getBackgroundCheckQueue = async () =>
  payloadOf(
    await apiCall<Envelope<BackgroundCheckQueue>>('/background-check/queue'),
    '背调队列状态暂不可用',
    readQueue,
  );

export async function listBackgroundCheckCompanies(
  query: BackgroundCheckRecordQuery,
): Promise<ApiResult<{ items: BackgroundCheckRecord[]; total: number }>> {
  const answer = await apiCall<Envelope<{ items?: unknown; total?: number }>>(
    '/background-check/companies',
    {},
    { ...query },
  );
  const list = readList(answer, ({ data }) => ({ items: readRecords(data?.items), total: data?.total ?? 0 }));
  return list.error === undefined ? list : failureOf(answer, '背调记录加载失败');
}

/** Deletes a record and its report. */
export async function deleteBackgroundCheckCompany(record_id: string | number): Promise<ApiResult> {
  const answer = missingAsDeleted(
    await apiCall('/background-check/companies/delete', jsonRequest('POST', { record_id })),
  );
  return answer.error === undefined ? answer : failureOf(answer, '删除背调记录失败');
}

/** Has the service read a table. */
export async function uploadBackgroundCheckSheet(file: File) {
  const body = new FormData();
  body.append('file', file, file.name);
  return payloadOf(
    await apiCall<Envelope<BackgroundCheckSheetUpload>>(UPLOADS, {
      method: 'POST',
      body,
      timeLimit: FILE_LIMIT,
    }),
    '文件解析失败',
    readSheet,
  );
}

export const getBackgroundCheckUpload = async (id: string) =>
  payloadOf(
    await apiCall<Envelope<BackgroundCheckSheetUpload>>(`${UPLOADS}/${encodeURIComponent(id)}`),
    '上传记录加载失败',
    readSheet,
  );

export async function listBackgroundCheckUploads(): Promise<ApiResult<BackgroundCheckUploadSummary[]>> {
  const answer = await apiCall<Envelope<{ items?: unknown }>>(UPLOADS);
  const list = readList(answer, ({ data }) => ({ items: readUploads(data?.items) }));
  return list.error === undefined
    ? { data: list.data.items, status: list.status }
    : failureOf(answer, '上传记录加载失败');
}
