/** The days that "yesterday" covers: the last workday and the days off since. Dates are "2025-03-07". */
export interface MetricsWindow {
  start: string | null;
  end: string | null;
}
const DAY = 86_400_000;

export function parseIsoDate(value: string | null | undefined): Date | null {
  const text = /^\d{4}-\d{2}-\d{2}/.exec(value?.trim() ?? '')?.[0];
  const date = new Date(`${text}T00:00:00Z`);
  // `Date` turns the 30th of February into a day in March.
  return text && !Number.isNaN(date.getTime()) && isoDate(date) === text ? date : null;
}
export const isoDate = (date: Date): string => date.toISOString().slice(0, 10);
const addUtcDays = (date: Date, days: number): Date => new Date(date.getTime() + days * DAY);

/** "3-7". */
function formatDigestMonthDay(value: string | null | undefined): string {
  const date = parseIsoDate(value);
  return date ? `${date.getUTCMonth() + 1}-${date.getUTCDate()}` : '';
}

/** Sunday and Saturday. */
const WEEKDAY_MIN = 0;
const WEEKDAY_MAX = 6;
const normalizeWorkdays = (days: readonly number[] | null | undefined): number[] => [
  ...new Set((days ?? []).filter((day) => Number.isInteger(day) && day >= WEEKDAY_MIN && day <= WEEKDAY_MAX)),
];
function previousWorkday(date: Date, workdays: readonly number[]): Date {
  const days = Array.from({ length: 7 }, (_, back) => addUtcDays(date, -1 - back));
  return days.find((day) => workdays.includes(day.getUTCDay())) ?? addUtcDays(date, -1);
}

interface MetricsWindowInput {
  digestDate: string | null | undefined;
  workdays: readonly number[] | null | undefined;
  metricsDate: string | null | undefined;
}
export function resolveDailySummaryMetricsWindow({
  digestDate,
  workdays,
  metricsDate,
}: MetricsWindowInput): MetricsWindow {
  const digest = parseIsoDate(digestDate);
  const metricsDay = parseIsoDate(metricsDate);
  const days = normalizeWorkdays(workdays);
  if (digest && days.length)
    return { start: isoDate(previousWorkday(digest, days)), end: isoDate(addUtcDays(digest, -1)) };
  const singleDay = metricsDay ?? (digest && addUtcDays(digest, -1));
  const day = singleDay && isoDate(singleDay);
  return { start: day, end: day };
}

export type MetricsRange = { start: string; end: string };
export const dailySummaryMetricsRange = (window: MetricsWindow | null | undefined): MetricsRange | null =>
  window?.start && window.end ? { start: window.start, end: window.end } : null;

/** The range that covers the windows of all given assistants. */
export function mergeDailySummaryMetricsWindows(inputs: readonly MetricsWindowInput[]): MetricsWindow | null {
  const ranges = inputs.flatMap((input) => {
    const range = dailySummaryMetricsRange(resolveDailySummaryMetricsWindow(input));
    return range ? [range] : [];
  });
  if (!ranges.length) return null;
  return {
    start: ranges.map(({ start }) => start).toSorted()[0] ?? null,
    end:
      ranges
        .map(({ end }) => end)
        .toSorted()
        .at(-1) ?? null,
  };
}

/** Has two lines when the window covers several days. */
export function formatDailySummaryMetricsTitle(window: MetricsWindow | null | undefined): string {
  const [start, end] = [formatDigestMonthDay(window?.start), formatDigestMonthDay(window?.end)];
  const [first, last] = [start || end, end || start];
  if (!first) return '昨日进展';
  return first === last ? `昨日进展（${first}）` : `近几日进展\n（${first}～${last}）`;
}
