import { formatUtcToLocal } from '@/platform/time';
import type { InboxMessage } from '../api';

const dayOf = (time: string | Date | null | undefined): string => formatUtcToLocal(time, 'yyyy-mm-dd');

/** Today's messages, yesterday's and the older ones, each in the order given; days without any are left out. */
export function groupByDay(
  messages: readonly InboxMessage[],
  now = new Date(),
): [label: string, messages: InboxMessage[]][] {
  const today = dayOf(now);
  const yesterday = dayOf(new Date(now.getFullYear(), now.getMonth(), now.getDate() - 1));
  const labelOf = (day: string) => {
    // Of tomorrow where this computer's clock is behind.
    if (day >= today) return '今天';
    return day === yesterday ? '昨天' : '更早';
  };
  const groups = new Map<string, InboxMessage[]>();
  for (const message of messages) {
    const label = labelOf(dayOf(message.created_at));
    groups.set(label, [...(groups.get(label) ?? []), message]);
  }
  return [...groups];
}
