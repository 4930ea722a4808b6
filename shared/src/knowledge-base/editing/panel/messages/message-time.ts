import { readUtc } from '@/platform/time';
import { clockTime } from '@/platform/time/digits';

/** "09:05"; '' for an invalid time. */
export function formatEditMessageTime(value: string | number | null | undefined): string {
  const date = readUtc(value);
  return date ? clockTime(date) : '';
}
