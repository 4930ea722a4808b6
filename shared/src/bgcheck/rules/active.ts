import type { BackgroundCheckRecord } from '../types';

/** Whether a company waits or is being checked. */
export const isActiveRecord = ({ status }: Pick<BackgroundCheckRecord, 'status'>): boolean =>
  status === 'pending' || status === 'running';
