import { formatUtcToLocal } from '@/platform/time';
import type { OutreachEmailRecord } from '../../model/email-record';
import { resolveEmailRecordLatestAction } from './latest-action';

export interface EmailRecordDayGroup {
  /** Empty for mails without a date. */
  date: string;
  items: OutreachEmailRecord[];
}

/** The service may list the same `record_id` with several steps; each gets its own row. */
export const emailRecordRowKey = ({ record_id, step_id = 0 }: OutreachEmailRecord): string =>
  `mail-${record_id}-${step_id}`;

/** Drops repeated rows, whose React keys would be equal. */
export const dedupeEmailRecords = (records: readonly OutreachEmailRecord[]): OutreachEmailRecord[] => {
  const seen = new Map<string, OutreachEmailRecord>();
  for (const record of records) {
    const key = emailRecordRowKey(record);
    if (!seen.has(key)) seen.set(key, record);
  }
  return [...seen.values()];
};

/**
 * The day of the row's displayed time, in the device's time zone. The service's dates use China's time zone and are
 * only a fallback.
 */
const resolveEmailRecordGroupDate = (record: OutreachEmailRecord): string =>
  formatUtcToLocal(resolveEmailRecordLatestAction(record).at, 'yyyy-mm-dd') ||
  record.latest_action_local_date ||
  record.sent_local_date ||
  '';

/** Groups mails by day, in the order of their first mail. */
export function groupEmailRecords(records: readonly OutreachEmailRecord[]): EmailRecordDayGroup[] {
  const groups = new Map<string, EmailRecordDayGroup>();
  for (const record of records) {
    const date = resolveEmailRecordGroupDate(record);
    const group = groups.get(date) ?? { date, items: [] };
    group.items.push(record);
    groups.set(date, group);
  }
  return [...groups.values()];
}
