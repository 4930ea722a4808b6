/** Normalizes timestamps of the service, which are UTC but often lack the "Z" and contain microseconds. */
export function normalizeUtcTimestamp(timestamp: string): string {
  const text = timestamp.replace(/(\.\d{3})\d+$/, '$1');
  return /(?:z|[+-]\d{2}:?\d{2})$/i.test(text) ? text : `${text}Z`;
}

/** Parses a timestamp of the service; null if it is missing or invalid. */
export function readUtc(value: string | number | Date | null | undefined): Date | null {
  if (!value) return null;
  const moment = new Date(typeof value === 'string' ? normalizeUtcTimestamp(value.trim()) : value);
  return Number.isNaN(moment.getTime()) ? null : moment;
}

/** Maximum expected difference between the clocks of this device and the service. */
export const CLOCK_TOLERANCE_MS = 5 * 60_000;
