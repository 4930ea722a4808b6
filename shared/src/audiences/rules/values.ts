import { readUtc } from '@/platform/time';

/** A figure of the service; 0 when it is none. */
export const toCount = (value: unknown): number =>
  typeof value === 'number' && Number.isFinite(value) ? value : 0;
/** Milliseconds; 0 when there is no date, or none that can be read. */
export const toTimestamp = (time: string | null | undefined): number => readUtc(time)?.getTime() ?? 0;
