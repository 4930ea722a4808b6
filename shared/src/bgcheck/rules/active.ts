import type { BackgroundCheckRecord } from '../types';

/** Whether a company is queued or being checked. */
export const isActiveRecord = ({ status }: Pick<BackgroundCheckRecord, 'status'>): boolean =>
  status === 'pending' || status === 'running';

/** Whether its card is still being read or waits for the user's confirmation. */
export const isBeforeQueue = ({ task_status }: Pick<BackgroundCheckRecord, 'task_status'>): boolean =>
  task_status === 'recognizing' || task_status === 'awaiting_confirm';

/** Whether it progresses without the user. Companies read from cards wait for a confirmation first. */
export const isInProgress = (record: Pick<BackgroundCheckRecord, 'status' | 'task_status'>): boolean =>
  isActiveRecord(record) && record.task_status !== 'awaiting_confirm';

/** Whether a check with this status has ended without a report and can be repeated. Companies of a task may have no status. */
export const isRepeatable = (status: string | undefined): boolean =>
  [undefined, 'failed', 'canceled', 'skipped'].includes(status);
