import { twoDigits } from '@/platform/time/digits';

/**
 * Local calendar dates as strings: "2025-03-09" is a date, "2025-03" a month, "" no date. The fixed width makes string
 * order equal calendar order, so dates are compared as strings.
 */
export const ISO_DATE_RE = /^\d{4}-\d{2}-\d{2}$/;
export const MONTH_KEY_RE = /^\d{4}-\d{2}$/;
export const WEEKDAYS = ['日', '一', '二', '三', '四', '五', '六'] as const;
const GRID_DAYS = 42;

const monthKeyOf = (date: Date): string =>
  `${String(date.getFullYear()).padStart(4, '0')}-${twoDigits(date.getMonth() + 1)}`;

/** `new Date(99, …)` means 1999; `setFullYear` takes the year literally. */
function localDate(year: number, monthIndex: number, day: number): Date {
  const date = new Date(2000, 0, 1);
  date.setFullYear(year, monthIndex, day);
  return date;
}

const numbersOf = (text: string): number[] => text.split('-').map(Number);

export const formatIsoDate = (date: Date): string => `${monthKeyOf(date)}-${twoDigits(date.getDate())}`;

export const getToday = (): string => formatIsoDate(new Date());

/** Parses a date to local midnight; null for other formats and for days that do not exist. */
export function parseIsoDate(text: string): Date | null {
  if (!ISO_DATE_RE.test(text)) return null;
  const [year = 0, month = 0, day = 0] = numbersOf(text);
  const date = localDate(year, month - 1, day);
  return formatIsoDate(date) === text ? date : null;
}

export const getMonthKey = (text: string, reference: Date = new Date()): string =>
  monthKeyOf(parseIsoDate(text) ?? reference);

export function addMonths(monthKey: string, count: number): string {
  if (!MONTH_KEY_RE.test(monthKey)) return monthKey;
  const [year = 0, month = 0] = numbersOf(monthKey);
  return monthKeyOf(localDate(year, month - 1 + count, 1));
}

export function formatMonthLabel(monthKey: string): string {
  if (!MONTH_KEY_RE.test(monthKey)) return monthKey;
  const [year, month] = numbersOf(monthKey);
  return `${year}年${month}月`;
}

/** The 42 days of the calendar page: six weeks from the Sunday on or before the first of the month. */
export function buildCalendarDays(monthKey: string): string[] {
  const [year = 0, month = 0] = numbersOf(MONTH_KEY_RE.test(monthKey) ? monthKey : monthKeyOf(new Date()));
  const weekday = localDate(year, month - 1, 1).getDay();
  return Array.from({ length: GRID_DAYS }, (_, index) =>
    formatIsoDate(localDate(year, month - 1, 1 - weekday + index)),
  );
}

export function addDays(isoDate: string, count: number): string {
  const date = parseIsoDate(isoDate);
  return date
    ? formatIsoDate(localDate(date.getFullYear(), date.getMonth(), date.getDate() + count))
    : isoDate;
}
