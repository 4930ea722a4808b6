import { readUtc } from '@/platform/time';

/** The day of a registration as people read it; what is no time stays as it is. */
export function formatCreatedAt(value?: string | null): string {
  if (!value) return '';
  return readUtc(value)?.toLocaleDateString('zh-CN') ?? value;
}
