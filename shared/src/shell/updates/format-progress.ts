const KB = 1024;
const MB = KB * KB;
const GB = KB * MB;

/** The size of a download. */
export function formatBytes(bytes?: number | null): string {
  if (!bytes || !(bytes > 0)) return '0 B';
  if (bytes < KB) return `${bytes} B`;
  if (bytes < MB) return `${(bytes / KB).toFixed(1)} KB`;
  return bytes < GB ? `${(bytes / MB).toFixed(2)} MB` : `${(bytes / GB).toFixed(2)} GB`;
}

/** Its speed, from bytes per second. */
export function formatSpeed(bytes?: number | null): string {
  if (!bytes || !(bytes > 0)) return '0 B/s';
  if (bytes < KB) return `${Math.round(bytes)} B/s`;
  return bytes < MB ? `${(bytes / KB).toFixed(1)} KB/s` : `${(bytes / MB).toFixed(2)} MB/s`;
}
