import { readUtc } from '@/platform/time';
import { clockTime } from '@/platform/time/digits';

/** "09:05"; nothing for what is no time. */
export function formatEditMessageTime(value: string | number | null | undefined): string {
  const date = readUtc(value);
  return date ? clockTime(date) : '';
}
