/** Converts a number or numeric text; NaN for anything else. */
export const toNumber = (value: unknown): number => {
  const number = typeof value === 'object' && value !== null ? Number.NaN : Number(value);
  return Number.isFinite(number) ? number : Number.NaN;
};
