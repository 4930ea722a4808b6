import { useState } from 'react';
import type { FailedResult } from '@/core/http';
import { isResponseLost } from '@/core/http/lost-response';
import { readBefore } from '@/core/http/read-before';
import { showGlobalErrorNotice } from '@/design/theme';
import { emitCrossPlatformEvent } from '@/platform/events';
import {
  cancelBackgroundCheckTask,
  cancelBackgroundCheckTaskItem,
  getBackgroundCheckTask,
  retryBackgroundCheckTask,
} from '../api';
import type { BackgroundCheckRecord } from '../types';
import { companyRecordPrimaryAction, isRepeatable } from './actions';

/** Rows whose only deed is to end a task that is still read are busy together: it ends for all of them. */
const keyOf = (record: BackgroundCheckRecord): string =>
  companyRecordPrimaryAction(record) === 'cancel_task'
    ? `task:${record.task_id}`
    : `record:${record.record_id}`;

type Retry =
  | { way: 'as a whole' | 'not at all' }
  | { way: 'alone'; email?: string | null | undefined }
  | { way: 'unknown'; failure: FailedResult };

/**
 * A task is tried again as a whole, and paid for: that may be other companies than the one that was pressed, which is then
 * checked alone, by all that was told of it. Nothing is left to do where another window has tried it again.
 */
async function howToRetry(task: number, { seq, company_name: name }: BackgroundCheckRecord): Promise<Retry> {
  const answer = await readBefore(() => getBackgroundCheckTask(task));
  if (answer.error !== undefined)
    return answer.status === 404 ? { way: 'alone' } : { way: 'unknown', failure: answer };
  const { data } = answer;
  const mayBegin = ({ status }: (typeof data.items)[number]) => !status || isRepeatable(status);
  // Not every item tells its place, and nobody knows whether the first one is 0 or 1.
  const isIt = (item: (typeof data.items)[number]) =>
    typeof item.seq === 'number' ? item.seq === seq : item.company_name === name;
  const own = data.items.filter(isIt);
  // Two companies may share a name: only one of them has been pressed.
  const [first, ...namesakes] = own.filter(mayBegin);
  if (own.length && !first) return { way: 'not at all' };
  if (namesakes.length) return { way: 'alone' };
  const areOthersMeant = data.items.some((item) => item !== first && mayBegin(item));
  return areOthersMeant ? { way: 'alone', email: first?.email } : { way: 'as a whole' };
}

/** Cancelling and trying again, with what is on its way. `checkAlone` asks about the costs of one company. */
export function useTaskCalls(
  onChanged: () => unknown,
  checkAlone: (record: BackgroundCheckRecord, email?: string | null) => unknown,
) {
  const [busy, setBusy] = useState<ReadonlySet<string>>(new Set());

  const run = async (action: 'cancel' | 'cancel_task' | 'retry', record: BackgroundCheckRecord) => {
    const { task_id: task, seq } = record;
    const key = keyOf(record);
    if (typeof task !== 'number' || (action === 'cancel' && typeof seq !== 'number') || busy.has(key)) return;
    setBusy((keys) => new Set(keys).add(key));
    const free = () => setBusy((keys) => new Set([...keys].filter((other) => other !== key)));
    const onRetry = () => run(action, record);
    const retry: Retry = action === 'retry' ? await howToRetry(task, record) : { way: 'as a whole' };
    if (retry.way !== 'as a whole') {
      if (retry.way === 'not at all') await onChanged();
      free();
      if (retry.way === 'unknown') showGlobalErrorNotice(retry.failure, { onRetry });
      return retry.way === 'alone' ? checkAlone(record, retry.email) : undefined;
    }
    const answer = await (action === 'cancel'
      ? cancelBackgroundCheckTaskItem(task, Number(seq))
      : action === 'cancel_task'
        ? cancelBackgroundCheckTask(task)
        : retryBackgroundCheckTask(task));
    if (answer.error !== undefined)
      showGlobalErrorNotice(answer, {
        fallback: '操作失败',
        ...(action === 'cancel_task' && { onRetry }),
      });
    if (answer.error === undefined || isResponseLost(answer)) {
      emitCrossPlatformEvent('credit_done', {});
      // Until the list says how things stand, the row offers what was just done.
      await onChanged();
    }
    free();
  };
  return {
    run,
    isBusy: (record: BackgroundCheckRecord) => busy.has(keyOf(record)),
    isAnyBusy: busy.size > 0,
  };
}
