import { getMonthKey, MONTH_KEY_RE } from './calendar-date';

/** Both ends are ISO dates, or empty when not chosen. */
export interface DateRange {
  start: string;
  end: string;
}

export const isValidDateRange = ({ start, end }: DateRange): boolean =>
  start !== '' && end !== '' && start <= end;

export const isDateInRange = (date: string, range: DateRange): boolean =>
  isValidDateRange(range) && range.start <= date && date <= range.end;

/** A range is picked with two presses in any order; a third press starts a new range. */
export function resolveDateSelection({ start, end }: DateRange, picked: string): DateRange {
  if (!start || end) return { start: picked, end: '' };
  return picked < start ? { start: picked, end: start } : { start, end: picked };
}

/** The month that a calendar opens on. The first non-empty value is used, even if it is not a valid date. */
export function getInitialMonth(initialMonth: string | undefined, { start, end }: DateRange): string {
  const text = initialMonth || end || start;
  return MONTH_KEY_RE.test(text) ? text : getMonthKey(text);
}

export function formatRangeSummary({ start, end }: DateRange): string {
  if (!start) return '请选择开始日期';
  return `${start} → ${end || '选择结束日期'}`;
}
