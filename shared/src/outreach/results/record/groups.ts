import { formatUtcToLocal } from '@/platform/time';
import type { OutreachEmailRecord } from '../../model/email-record';
import { resolveEmailRecordLatestAction } from './latest-action';

export interface EmailRecordDayGroup {
  /** Empty for mails without any date. */
  date: string;
  items: OutreachEmailRecord[];
}

/** The same mail can have been sent by another step: that is another row. */
export const emailRecordRowKey = ({ record_id, step_id = 0 }: OutreachEmailRecord): string =>
  `mail-${record_id}-${step_id}`;

export const dedupeEmailRecords = (records: readonly OutreachEmailRecord[]): OutreachEmailRecord[] => {
  const seen = new Map<string, OutreachEmailRecord>();
  for (const record of records) {
    const key = emailRecordRowKey(record);
    if (!seen.has(key)) seen.set(key, record);
  }
  return [...seen.values()];
};

/** The day of the time that the row tells. The service's own days are those of China: abroad, today would be tomorrow. */
export const resolveEmailRecordGroupDate = (record: OutreachEmailRecord): string =>
  formatUtcToLocal(resolveEmailRecordLatestAction(record).at, 'yyyy-mm-dd') ||
  record.latest_action_local_date ||
  record.sent_local_date ||
  '';

/** By day, in the order in which each first occurs. */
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
