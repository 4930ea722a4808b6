import { readUtc } from '@/platform/time';

const TIME = new Intl.DateTimeFormat('zh-CN', { hour: '2-digit', minute: '2-digit', hourCycle: 'h23' });

/** "09:05"; nothing for what is no time. */
export function formatEditMessageTime(value: string | number | null | undefined): string {
  const date = readUtc(value);
  return date ? TIME.format(date) : '';
}
