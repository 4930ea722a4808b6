/** Whether a field has no value. False and 0 are values. */
export const isBlank = (value: unknown): boolean =>
  value === undefined || value === null || (typeof value === 'string' && !value.trim());
export const isFilledList = (value: unknown): value is unknown[] => Array.isArray(value) && value.length > 0;
