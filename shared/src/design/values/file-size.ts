const UNITS = ['B', 'KB', 'MB', 'GB', 'TB'] as const;

/** Formats a size in the largest fitting unit; `digits` are the decimal places for KB, MB and so on. */
export function sizeInUnits(bytes: number, digits: readonly number[]): string {
  let [value, unit] = [bytes, 0];
  while (value >= 1024 && unit < digits.length) [value, unit] = [value / 1024, unit + 1];
  return `${unit ? value.toFixed(digits[unit - 1]) : value} ${UNITS[unit]}`;
}

/** Formats a size for the file library, in units up to `largest`; "—" if it is unknown. */
export function formatFileSize(size: unknown, largest: (typeof UNITS)[number] = 'TB'): string {
  if (typeof size !== 'number' || !Number.isFinite(size) || size < 0) return '—';
  let [value, unit] = [size, 0];
  while (value >= 1024 && UNITS[unit] !== largest) [value, unit] = [value / 1024, unit + 1];
  const rounded = unit === 0 || value >= 10 ? Math.round(value) : Math.round(value * 10) / 10;
  return `${rounded} ${UNITS[unit]}`;
}
