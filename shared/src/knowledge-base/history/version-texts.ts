import { sizeInUnits } from '@/design/values/file-size';
import { formatUtcToLocal } from '@/platform/time';

/** "05/12 14:30"; what is no time stays as it was written. */
export const formatVersionTime = (time: string | null | undefined): string =>
  formatUtcToLocal(time, 'mm/dd hh:MM') || time || '';

/** How much a version holds. */
export const formatSize = (size: number | null | undefined): string =>
  size && Number.isFinite(size) && size > 0 ? sizeInUnits(size, [0, 1]) : '0 B';
