/** The service writes UTC, often without saying so and with microseconds; this makes it readable as such. */
export function normalizeUtcTimestamp(timestamp: string): string {
  const text = timestamp.replace(/(\.\d{3})\d+$/, '$1');
  return /(?:z|[+-]\d{2}:?\d{2})$/i.test(text) ? text : `${text}Z`;
}

/** Reads a time of the service; null when there is none or it cannot be read. */
export function readUtc(value: string | number | Date | null | undefined): Date | null {
  if (!value) return null;
  const moment = new Date(typeof value === 'string' ? normalizeUtcTimestamp(value.trim()) : value);
  return Number.isNaN(moment.getTime()) ? null : moment;
}

/** How far the clocks of this device and the service may lie apart. */
export const CLOCK_TOLERANCE_MS = 5 * 60_000;
