/** The service writes UTC, often without saying so and with microseconds; this makes it readable as such. */
export function normalizeUtcTimestamp(timestamp: string): string {
  const text = timestamp.replace(/(\.\d{3})\d+$/, '$1');
  return /(?:z|[+-]\d{2}:?\d{2})$/i.test(text) ? text : `${text}Z`;
}
