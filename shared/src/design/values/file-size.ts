const UNITS = ['B', 'KB', 'MB', 'GB', 'TB'] as const;

/** A size as the library writes it; a dash for one that is not known. */
export function formatFileSize(size: unknown, largest: (typeof UNITS)[number] = 'TB'): string {
  if (typeof size !== 'number' || !Number.isFinite(size) || size < 0) return '—';
  let [value, unit] = [size, 0];
  while (value >= 1024 && UNITS[unit] !== largest) [value, unit] = [value / 1024, unit + 1];
  const rounded = unit === 0 || value >= 10 ? Math.round(value) : Math.round(value * 10) / 10;
  return `${rounded} ${UNITS[unit]}`;
}
