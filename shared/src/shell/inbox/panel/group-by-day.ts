import { formatUtcToLocal } from '@/platform/time';
import type { InboxMessage } from '../api';

const dayOf = (time: string | Date | null | undefined): string => formatUtcToLocal(time, 'yyyy-mm-dd');

/** Today's messages, yesterday's and the older ones, each in the order given; days without any are left out. */
export function groupByDay(
  messages: readonly InboxMessage[],
  now = new Date(),
): [label: string, messages: InboxMessage[]][] {
  const labels = new Map([
    [dayOf(now), '今天'],
    [dayOf(new Date(now.getFullYear(), now.getMonth(), now.getDate() - 1)), '昨天'],
  ]);
  const groups = new Map<string, InboxMessage[]>();
  for (const message of messages) {
    const label = labels.get(dayOf(message.created_at)) ?? '更早';
    groups.set(label, [...(groups.get(label) ?? []), message]);
  }
  return [...groups];
}
