import { useState } from 'react';
import { isAnswerLost } from '@/core/http/lost-answer';
import { showGlobalErrorNotice } from '@/design/theme';
import { emitCrossPlatformEvent } from '@/platform/events';
import { cancelBackgroundCheckTask, cancelBackgroundCheckTaskItem, retryBackgroundCheckTask } from '../api';
import type { BackgroundCheckRecord } from '../types';
import { companyRecordPrimaryAction } from './actions';

/** Rows whose only deed is to end a task that is still read are busy together: it ends for all of them. */
const keyOf = (record: BackgroundCheckRecord): string =>
  companyRecordPrimaryAction(record) === 'cancel_task'
    ? `task:${record.task_id}`
    : `record:${record.record_id}`;

/** Cancelling and trying again, with what is on its way. */
export function useTaskCalls(onChanged: () => unknown) {
  const [busy, setBusy] = useState<ReadonlySet<string>>(new Set());

  const run = async (action: 'cancel' | 'cancel_task' | 'retry', record: BackgroundCheckRecord) => {
    const { task_id: task, seq } = record;
    const key = keyOf(record);
    if (typeof task !== 'number' || (action === 'cancel' && typeof seq !== 'number') || busy.has(key)) return;
    setBusy((keys) => new Set(keys).add(key));
    const answer = await (action === 'cancel'
      ? cancelBackgroundCheckTaskItem(task, Number(seq))
      : action === 'cancel_task'
        ? cancelBackgroundCheckTask(task)
        : retryBackgroundCheckTask(task));
    if (answer.error !== undefined) showGlobalErrorNotice(answer, { fallback: '操作失败' });
    if (answer.error === undefined || isAnswerLost(answer)) {
      emitCrossPlatformEvent('credit_done', {});
      // Until the list says how things stand, the row offers what was just done.
      await onChanged();
    }
    setBusy((keys) => new Set([...keys].filter((other) => other !== key)));
  };
  return {
    run,
    isBusy: (record: BackgroundCheckRecord) => busy.has(keyOf(record)),
    isAnyBusy: busy.size > 0,
  };
}
