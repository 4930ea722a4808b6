/** The valid record counts of the search rounds. */
export const normalizeRecordSizeList = (value: unknown): number[] =>
  Array.isArray(value) ? value.map(Number).filter((size) => Number.isFinite(size) && size >= 0) : [];
