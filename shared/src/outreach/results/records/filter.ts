import type { RecordsEntry } from '../../workbench-url';
import { EMAIL_RECORD_PERIOD_OPTIONS } from '../../parts/period';
import { EMAIL_RECORD_STATUS_OPTIONS } from '../record/status';

/** The list's filters, except the assistants, which the workbench holds. */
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

const normalizeOption = (options: readonly { value: string }[], requested: string): string => {
  const value = requested.toLowerCase();
  return options.some((option) => option.value === value) ? value : 'all';
};

/** The filter of a link to the list. A link to a single mail shows all mails to its company. */
export function toFilter(entry: RecordsEntry): EmailRecordsFilterState {
  const { companyId: companyBasicId, recordId, start, end, q, sequenceNo } = entry;
  if (recordId) return { ...NO_FILTER, companyBasicId };
  const status = normalizeOption(EMAIL_RECORD_STATUS_OPTIONS, entry.status);
  const period = normalizeOption(EMAIL_RECORD_PERIOD_OPTIONS, entry.period);
  return { ...NO_FILTER, companyBasicId, status, period, start, end, q, sequenceNo };
}

/** Whether the address has no filter; the list then keeps its own. */
export const isEmptyEntry = (entry: RecordsEntry): boolean => Object.values(entry).every((value) => !value);

export const hasActiveFilter = (filter: EmailRecordsFilterState): boolean =>
  (Object.keys(NO_FILTER) as (keyof EmailRecordsFilterState)[]).some(
    (name) => filter[name] !== NO_FILTER[name],
  );
