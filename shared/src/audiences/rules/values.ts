import { readUtc } from '@/platform/time';

/** A number sent by the service; 0 if invalid. */
export const toCount = (value: unknown): number =>
  typeof value === 'number' && Number.isFinite(value) ? value : 0;
/** A date in milliseconds; 0 if missing or invalid. */
export const toTimestamp = (time: string | null | undefined): number => readUtc(time)?.getTime() ?? 0;
