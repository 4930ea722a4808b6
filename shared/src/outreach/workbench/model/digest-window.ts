/** Days as "2025-03-07", both included. */
export interface MetricsRange {
  start: string;
  end: string;
}
const DAY = 86_400_000;

function parseIsoDate(value: string | null | undefined): Date | null {
  const text = /^\d{4}-\d{2}-\d{2}/.exec(value?.trim() ?? '')?.[0];
  const date = new Date(`${text}T00:00:00Z`);
  // `Date` turns the 30th of February into a day in March.
  return text && !Number.isNaN(date.getTime()) && isoDate(date) === text ? date : null;
}
const isoDate = (date: Date): string => date.toISOString().slice(0, 10);
const daysBefore = (date: Date, count: number): Date => new Date(date.getTime() - count * DAY);

/** "3-7"; empty for an invalid date. */
export function formatMonthDay(value: string | null | undefined): string {
  const date = parseIsoDate(value);
  return date ? `${date.getUTCMonth() + 1}-${date.getUTCDate()}` : '';
}

interface Digest {
  digestDate: string | null | undefined;
  workdays: readonly number[] | null | undefined;
  metricsDate: string | null | undefined;
}
/** The days that "yesterday" covers: the last workday and the days off since. */
export function resolveDailySummaryMetricsRange({
  digestDate,
  workdays,
  metricsDate,
}: Digest): MetricsRange | null {
  const digest = parseIsoDate(digestDate);
  const lastWorkday =
    digest &&
    [1, 2, 3, 4, 5, 6, 7]
      .map((count) => daysBefore(digest, count))
      .find((date) => workdays?.includes(date.getUTCDay()));
  if (lastWorkday) return { start: isoDate(lastWorkday), end: isoDate(daysBefore(digest, 1)) };
  const date = parseIsoDate(metricsDate) ?? (digest && daysBefore(digest, 1));
  return date && { start: isoDate(date), end: isoDate(date) };
}

/** The range that covers those of all given assistants. */
export function mergeDailySummaryMetricsRanges(digests: readonly Digest[]): MetricsRange | null {
  const ranges = digests.map(resolveDailySummaryMetricsRange).filter((range) => range !== null);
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
  const [first, last] = [formatMonthDay(range.start), formatMonthDay(range.end)];
  return first === last ? `昨日进展（${first}）` : `近几日进展\n（${first}～${last}）`;
}
