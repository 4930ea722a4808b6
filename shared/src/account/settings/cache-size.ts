import { sizeInUnits } from '@/design/values/file-size';

/** The room that something takes on the device, as the storage pages write it. */
export const formatCacheSize = (bytes: number | undefined): string =>
  bytes && bytes > 0 ? sizeInUnits(bytes, [1, 2, 2]) : '0 B';
