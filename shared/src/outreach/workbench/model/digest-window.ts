/** Days as "2025-03-07", both included. */
export interface MetricsRange {
  start: string;
  end: string;
}
const DAY = 86_400_000;

function parseIsoDate(value: string | null | undefined): Date | null {
  const text = /^\d{4}-\d{2}-\d{2}/.exec(value?.trim() ?? '')?.[0];
  if (!text) return null;
  const date = new Date(`${text}T00:00:00Z`);
  // `Date` turns the 30th of February into a day in March.
  return !Number.isNaN(date.getTime()) && isoDate(date) === text ? date : null;
}
const isoDate = (date: Date): string => date.toISOString().slice(0, 10);
const addUtcDays = (date: Date, days: number): Date => new Date(date.getTime() + days * DAY);

/** "3-7"; empty for an invalid date. */
export function formatDigestMonthDay(value: string | null | undefined): string {
  const date = parseIsoDate(value);
  return date ? `${date.getUTCMonth() + 1}-${date.getUTCDate()}` : '';
}

const previousWorkday = (date: Date, workdays: readonly number[]): Date | undefined =>
  [-1, -2, -3, -4, -5, -6, -7]
    .map((days) => addUtcDays(date, days))
    .find((day) => workdays.includes(day.getUTCDay()));

interface Digest {
  /** The day of the digest; its figures cover the days before. */
  digestDate: string | null | undefined;
  /** 0 is Sunday. */
  workdays: readonly number[] | null | undefined;
  /** The day to which the service assigns the figures; used if the last workday is unknown. */
  metricsDate: string | null | undefined;
}
/** The days that "yesterday" covers: the last workday and the days off since. */
export function resolveDailySummaryMetricsWindow({
  digestDate,
  workdays,
  metricsDate,
}: Digest): MetricsRange | null {
  const digest = parseIsoDate(digestDate);
  const lastWorkday = digest && previousWorkday(digest, workdays ?? []);
  if (lastWorkday) return { start: isoDate(lastWorkday), end: isoDate(addUtcDays(digest, -1)) };
  const date = parseIsoDate(metricsDate) ?? (digest && addUtcDays(digest, -1));
  return date && { start: isoDate(date), end: isoDate(date) };
}

/** The range that covers those of all given assistants. */
export function mergeDailySummaryMetricsWindows(digests: readonly Digest[]): MetricsRange | null {
  const ranges = digests.map(resolveDailySummaryMetricsWindow).filter((range) => range !== null);
  const [start] = ranges.map((range) => range.start).toSorted();
  const end = ranges
    .map((range) => range.end)
    .toSorted()
    .at(-1);
  return start && end ? { start, end } : null;
}

/** Has two lines when the range covers several days. */
export function formatDailySummaryMetricsTitle(range: MetricsRange | null): string {
  if (!range) return '昨日进展';
  const [first, last] = [formatDigestMonthDay(range.start), formatDigestMonthDay(range.end)];
  return first === last ? `昨日进展（${first}）` : `近几日进展\n（${first}～${last}）`;
}
