const UNITS = ['B', 'KB', 'MB', 'GB', 'TB'] as const;

/** A size in the largest unit that it fills; of KB, MB and GB those for which the digits behind the point are given. */
export function sizeInUnits(bytes: number, digits: readonly number[]): string {
  let [value, unit] = [bytes, 0];
  while (value >= 1024 && unit < digits.length) [value, unit] = [value / 1024, unit + 1];
  return `${unit ? value.toFixed(digits[unit - 1]) : value} ${UNITS[unit]}`;
}

/** A size as the library writes it; a dash for one that is not known. */
export function formatFileSize(size: unknown, largest: (typeof UNITS)[number] = 'TB'): string {
  if (typeof size !== 'number' || !Number.isFinite(size) || size < 0) return '—';
  let [value, unit] = [size, 0];
  while (value >= 1024 && UNITS[unit] !== largest) [value, unit] = [value / 1024, unit + 1];
  const rounded = unit === 0 || value >= 10 ? Math.round(value) : Math.round(value * 10) / 10;
  return `${rounded} ${UNITS[unit]}`;
}
