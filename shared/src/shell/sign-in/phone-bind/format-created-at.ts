/** The day of a registration as people read it; what is no time stays as it is. */
export function formatCreatedAt(value?: string | null): string {
  if (!value) return '';
  const time = new Date(value);
  return Number.isNaN(time.getTime()) ? value : time.toLocaleDateString('zh-CN');
}
