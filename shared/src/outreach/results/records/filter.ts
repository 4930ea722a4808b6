import type { RecordsEntry } from '../../workbench-url';
import { EMAIL_RECORD_PERIOD_OPTIONS } from '../../parts/period';
import { EMAIL_RECORD_STATUS_OPTIONS } from '../record/status';

/** What narrows the list, besides the assistants: those are the workbench's. */
export interface EmailRecordsFilterState {
  emailAccountId: number | null;
  companyBasicId: number | null;
  status: string;
  period: string;
  start: string;
  end: string;
  q: string;
  sequenceNo: number | null;
}
export const NO_FILTER: EmailRecordsFilterState = {
  emailAccountId: null,
  companyBasicId: null,
  status: 'all',
  period: 'all',
  start: '',
  end: '',
  q: '',
  sequenceNo: null,
};

const known = (options: readonly { value: string }[], asked: string): string => {
  const value = asked.toLowerCase();
  return options.some((option) => option.value === value) ? value : 'all';
};

/** Exactly the mails that are asked for; a single one is looked for among all mails to its company. */
export function filterOfEntry(entry: RecordsEntry): EmailRecordsFilterState {
  const { companyId: companyBasicId, recordId, start, end, q, sequenceNo } = entry;
  if (recordId) return { ...NO_FILTER, companyBasicId };
  const status = known(EMAIL_RECORD_STATUS_OPTIONS, entry.status);
  const period = known(EMAIL_RECORD_PERIOD_OPTIONS, entry.period);
  return { ...NO_FILTER, companyBasicId, status, period, start, end, q, sequenceNo };
}

/** Whoever only changes the assistant asks for nothing else. */
export const asksForNothing = (entry: RecordsEntry): boolean => Object.values(entry).every((value) => !value);

export const isNarrowed = (filter: EmailRecordsFilterState): boolean =>
  (Object.keys(NO_FILTER) as (keyof EmailRecordsFilterState)[]).some(
    (name) => filter[name] !== NO_FILTER[name],
  );
