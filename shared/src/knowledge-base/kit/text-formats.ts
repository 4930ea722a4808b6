import { sizeInUnits } from '@/design/values/file-size';
import { getFirstCharacter } from '@/design/values/first-character';
import { grouped } from '@/platform/grouped';
import { readUtc } from '@/platform/time';
import { clockTime } from '@/platform/time/digits';
import type { KbStatistic } from '../api/records';

/** How the pages of a knowledge base write numbers, times and names. What is not known is a dash or nothing. */

export function fmtCount(value: number | string | null | undefined): string {
  const count = Number(value ?? 0);
  return Number.isFinite(count) ? grouped(count) : '0';
}

/** A figure of the overview. */
export function numOf(value: KbStatistic): number {
  if (typeof value === 'number') return value;
  return value?.total ?? value?.visible ?? 0;
}

function written(value: string | number | null | undefined, write: (date: Date) => string): string {
  if (!value) return '—';
  const date = readUtc(value);
  return date ? write(date) : String(value);
}
const monthDay = (date: Date): string => `${date.getMonth() + 1} 月 ${date.getDate()} 日`;
export const fmtMonthDay = (value: string | number | null | undefined): string => written(value, monthDay);
export const fmtMonthDayTime = (value: string | number | null | undefined): string =>
  written(value, (date) => `${monthDay(date)} ${clockTime(date)}`);

/** The sign that stands for a company. */
export const monogram = (name: string | null | undefined): string => getFirstCharacter(name) || '澜';

export function hostOf(address: string | null | undefined): string | null {
  if (!address) return null;
  if (/^https?:\/\//i.test(address) && URL.canParse(address)) return new URL(address).host;
  return address.replace(/^https?:\/\//i, '').replace(/\/$/, '');
}

/** The size of something to be uploaded. The library's files are written by `formatFileSize`. */
export const formatBytes = (size: number | null | undefined): string =>
  size && size > 0 ? sizeInUnits(size, [1, 1]) : '—';

/** For work whose failure its own state tells. */
export const fireAndForget = (work: Promise<unknown>): void => void work.catch(() => undefined);
