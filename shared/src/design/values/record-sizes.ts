/** How many records each search round brought, as far as the service says it. */
export const normalizeRecordSizeList = (value: unknown): number[] =>
  Array.isArray(value) ? value.map(Number).filter((size) => Number.isFinite(size) && size >= 0) : [];
