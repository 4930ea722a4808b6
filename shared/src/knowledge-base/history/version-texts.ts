import { formatUtcToLocal } from '@/platform/time';

/** "05/12 14:30"; what is no time stays as it was written. */
export const formatVersionTime = (time: string | null | undefined): string =>
  formatUtcToLocal(time, 'mm/dd hh:MM') || time || '';

const KB = 1024;
/** How much a version holds. */
export function formatSize(size: number | null | undefined): string {
  if (!size || !Number.isFinite(size) || size < 0) return '0 B';
  if (size < KB) return `${size} B`;
  return size < KB * KB ? `${Math.round(size / KB)} KB` : `${(size / KB / KB).toFixed(1)} MB`;
}
