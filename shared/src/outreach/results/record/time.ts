import { formatUtcToLocal, readUtc } from '@/platform/time';

/** Parses a UTC time into milliseconds since 1970; null if missing or invalid. */
export const parseIsoTime = (text: string | null | undefined): number | null =>
  readUtc(text)?.getTime() ?? null;

const BEIJING_OFFSET_MS = 8 * 60 * 60 * 1000;

type Clock = 'local' | 'beijing';
/** Formats a time as "2025-03-04 09:30". */
const formatWithYear = (time: Date, clock: Clock): string =>
  clock === 'local'
    ? formatUtcToLocal(time)
    : new Date(time.getTime() + BEIJING_OFFSET_MS).toISOString().replace('T', ' ').slice(0, 16);

/** Formats a time as "03-04 09:30", with the year if it is not the current one. Invalid times are only shortened. */
export function formatEmailRecordTime(
  text: string | null | undefined,
  now = new Date(),
  clock: Clock = 'local',
): string {
  if (!text) return '';
  const time = readUtc(text);
  if (!time) return text.replace('T', ' ').slice(5, 16);
  const [withYear, currentTime] = [formatWithYear(time, clock), formatWithYear(now, clock)];
  return withYear.slice(0, 4) === currentTime.slice(0, 4) ? withYear.slice(5) : withYear;
}
/** The same in Beijing time, regardless of the device's time zone. */
export const formatBeijingTime = (text: string | null | undefined): string =>
  formatEmailRecordTime(text, new Date(), 'beijing');

/** The day in the device's time zone, as "2025-03-04". */
export const localDayKey = (date: Date): string => formatUtcToLocal(date, 'yyyy-mm-dd');

export function formatEmailRecordDayLabel(day: string, now = new Date()): string {
  if (!day) return '未知日期';
  if (day === localDayKey(now)) return '今天';
  if (day === localDayKey(new Date(now.getFullYear(), now.getMonth(), now.getDate() - 1))) return '昨天';
  const [year, month, date] = day.split('-').map(Number);
  if (!year || !month || !date) return day;
  return `${month}月${date}日 周${'日一二三四五六'[new Date(year, month - 1, date).getDay()]}`;
}
