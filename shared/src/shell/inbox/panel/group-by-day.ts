import { formatUtcToLocal } from '@/platform/time';
import type { InboxMessage } from '../api';

const dayOf = (time: string | Date | null | undefined): string => formatUtcToLocal(time, 'yyyy-mm-dd');

/** Groups messages into today, yesterday and older, in the given order and without empty groups. */
export function groupByDay(
  messages: readonly InboxMessage[],
  now = new Date(),
): [label: string, messages: InboxMessage[]][] {
  const today = dayOf(now);
  const yesterday = dayOf(new Date(now.getFullYear(), now.getMonth(), now.getDate() - 1));
  const labelOf = (day: string) => {
    // Later than today if the device's clock is behind.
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
