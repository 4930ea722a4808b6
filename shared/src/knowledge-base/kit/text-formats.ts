import { sizeInUnits } from '@/design/values/file-size';
import { getFirstCharacter } from '@/design/values/first-character';
import { formatCount } from '@/platform/format-count';
import { readUtc } from '@/platform/time';
import { clockTime } from '@/platform/time/digits';
import type { KbStatistic } from '../api/records';

/** Formats numbers, times and names for the knowledge base's pages. */

export function fmtCount(value: number | string | null | undefined): string {
  const count = Number(value ?? 0);
  return Number.isFinite(count) ? formatCount(count) : '0';
}

/** Converts a statistic of the overview to a number. */
export function numOf(value: KbStatistic): number {
  if (typeof value === 'number') return value;
  return value?.total ?? value?.visible ?? 0;
}

function formatDate(value: string | number | null | undefined, format: (date: Date) => string): string {
  if (!value) return '—';
  const date = readUtc(value);
  return date ? format(date) : String(value);
}
const monthDay = (date: Date): string => `${date.getMonth() + 1} 月 ${date.getDate()} 日`;
export const fmtMonthDay = (value: string | number | null | undefined): string => formatDate(value, monthDay);
export const fmtMonthDayTime = (value: string | number | null | undefined): string =>
  formatDate(value, (date) => `${monthDay(date)} ${clockTime(date)}`);

/** The letter shown as a company's logo. */
export const monogram = (name: string | null | undefined): string => getFirstCharacter(name) || '澜';

export function hostOf(address: string | null | undefined): string | null {
  if (!address) return null;
  if (/^https?:\/\//i.test(address) && URL.canParse(address)) return new URL(address).host;
  return address.replace(/^https?:\/\//i, '').replace(/\/$/, '');
}

/** Formats the size of an upload in B, KB or MB with one decimal. The library's files use `formatFileSize`. */
export const formatBytes = (size: number | null | undefined): string =>
  size && size > 0 ? sizeInUnits(size, [1, 1]) : '—';

/** Ignores a rejection that the caller's own state already reports. */
export const fireAndForget = (work: Promise<unknown>): void => void work.catch(() => undefined);
