import type { BackgroundCheckRecord } from '../types';

/** Whether a company waits or is being checked. */
export const isActiveRecord = ({ status }: Pick<BackgroundCheckRecord, 'status'>): boolean =>
  status === 'pending' || status === 'running';

/** Whether its cards are still being read, or wait for the user's word. */
export const isBeforeQueue = ({ task_status }: Pick<BackgroundCheckRecord, 'task_status'>): boolean =>
  task_status === 'recognizing' || task_status === 'awaiting_confirm';

/** Whether it goes on by itself: companies that were read from cards wait for the user's word instead. */
export const goesOn = (record: Pick<BackgroundCheckRecord, 'status' | 'task_status'>): boolean =>
  isActiveRecord(record) && record.task_status !== 'awaiting_confirm';
