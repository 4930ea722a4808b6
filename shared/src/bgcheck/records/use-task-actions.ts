import { useState } from 'react';
import type { ApiResult, FailedResult } from '@/core/http';
import { isResponseLost } from '@/core/http/lost-response';
import { isSafeToRetry, readBeforeAction } from '@/core/http/read-before-action';
import { showGlobalErrorNotice, showGlobalToast } from '@/design/theme';
import { emitCrossPlatformEvent } from '@/platform/events';
import {
  cancelBackgroundCheckTask,
  cancelBackgroundCheckTaskItem,
  getBackgroundCheckTask,
  retryBackgroundCheckTask,
} from '../api';
import { isBeforeQueue, isRepeatable } from '../rules/active';
import type { BackgroundCheckRecord } from '../types';
import { CHECKED_SINCE, isCheckedSince } from './checked-since';

/** The key of a busy row. Unconfirmed cards are confirmed or cancelled together, so the rows of their task share a key. */
const keyOf = (record: BackgroundCheckRecord): string =>
  isBeforeQueue(record) ? `task:${record.task_id}` : `record:${record.record_id}`;

type Retry =
  | { scope: 'task' }
  /** Checks only the company, in a new task. */
  | { scope: 'company'; email?: string | null | undefined }
  /** The company is checked again already, by another window or in another task. */
  | { scope: 'none' }
  /** The task could not be read. */
  | { scope: 'unknown'; failure: FailedResult };

/**
 * Decides how to retry a company. The service can only retry and charge a whole task, so if that would include other
 * companies, this one is checked in a new task.
 */
async function resolveRetry(task: number, record: BackgroundCheckRecord): Promise<Retry> {
  const { seq, company_name: name } = record;
  const checked = await isCheckedSince(record);
  if (checked.error !== undefined) return { scope: 'unknown', failure: checked };
  if (checked.data) return { scope: 'none' };
  const response = await readBeforeAction(() => getBackgroundCheckTask(task));
  if (response.error !== undefined)
    return response.status === 404 ? { scope: 'company' } : { scope: 'unknown', failure: response };
  const { items } = response.data;
  // Items may have no position; then they are found by name, which several may have.
  const isOfRecord = (item: (typeof items)[number]) =>
    typeof item.seq === 'number' ? item.seq === seq : item.company_name === name;
  const retryable = items.filter(({ status }) => isRepeatable(status));
  const matches = retryable.filter(isOfRecord);
  if (!matches.length && items.some(isOfRecord)) return { scope: 'none' };
  if (matches.length !== 1) return { scope: 'company' };
  return retryable.length === 1 ? { scope: 'task' } : { scope: 'company', email: matches[0]?.email };
}

/** Cancels and retries checks. `checkAgain` opens the confirmation for checking a single company. */
export function useTaskActions(
  onChanged: () => unknown,
  checkAgain: (record: BackgroundCheckRecord, email?: string | null) => unknown,
) {
  const [busy, setBusy] = useState<ReadonlySet<string>>(new Set());
  const isBusy = (record: BackgroundCheckRecord) => busy.has(keyOf(record));
  /** Shows a record as busy until the returned function is called. */
  const hold = (record: BackgroundCheckRecord) => {
    const key = keyOf(record);
    setBusy((keys) => new Set(keys).add(key));
    return () => setBusy((keys) => new Set([...keys].filter((other) => other !== key)));
  };

  /** Sends a request and waits until the list shows its result. */
  const send = async (request: () => Promise<ApiResult>, onRetry: () => unknown) => {
    const response = await request();
    if (response.error !== undefined)
      showGlobalErrorNotice(response, {
        fallback: '操作失败',
        ...(isSafeToRetry(response) && { onRetry }),
      });
    if (response.error === undefined || isResponseLost(response)) {
      emitCrossPlatformEvent('credit_done', {});
      await onChanged();
    }
  };

  const run = async (action: 'cancel' | 'cancel_task' | 'retry', record: BackgroundCheckRecord) => {
    const { task_id: task, seq } = record;
    if (typeof task !== 'number') return;
    const release = hold(record);
    const onRetry = () => run(action, record);
    if (action === 'cancel_task') await send(() => cancelBackgroundCheckTask(task), onRetry);
    // Only offered for records with a position.
    if (action === 'cancel') await send(() => cancelBackgroundCheckTaskItem(task, seq!), onRetry);
    const retry = action === 'retry' ? await resolveRetry(task, record) : null;
    if (retry?.scope === 'task') await send(() => retryBackgroundCheckTask(task), onRetry);
    if (retry?.scope === 'none') {
      await onChanged();
      showGlobalToast(CHECKED_SINCE, 'info');
    }
    if (retry?.scope === 'unknown') showGlobalErrorNotice(retry.failure, { onRetry });
    if (retry?.scope === 'company') await checkAgain(record, retry.email);
    release();
  };
  return {
    run,
    hold,
    isBusy,
    isAnyBusy: busy.size > 0,
  };
}
