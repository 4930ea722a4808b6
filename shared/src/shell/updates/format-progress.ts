import { sizeInUnits } from '@/design/values/file-size';

/** The size of a download. */
export const formatBytes = (bytes?: number | null): string =>
  bytes && bytes > 0 ? sizeInUnits(bytes, [1, 2, 2]) : '0 B';

/** Its speed, from bytes per second. */
export function formatSpeed(bytes?: number | null): string {
  if (!bytes || !(bytes > 0)) return '0 B/s';
  return `${bytes < 1024 ? `${Math.round(bytes)} B` : sizeInUnits(bytes, [1, 2])}/s`;
}
