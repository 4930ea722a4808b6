/*
 * Formats times and sizes of file versions for display.
 */
import { sizeInUnits } from '@/design/values/file-size';
import { formatUtcToLocal } from '@/platform/time';

/** "05/12 14:30"; an invalid time is returned unchanged. */
export const formatVersionTime = (time: string | null | undefined): string =>
  formatUtcToLocal(time, 'mm/dd hh:MM') || time || '';

/**
 * Null, zero, NaN, infinite and negative sizes all give "0 B"; 1536 gives "2 KB", 1,572,864 gives
 * "1.5 MB".
 */
export const formatSize = (size: number | null | undefined): string =>
  size && Number.isFinite(size) && size > 0 ? sizeInUnits(size, [0, 1]) : '0 B';
