import type { Call } from '../core';
import { membershipOf, RANKS } from '../credit/membership';

/** The number of customers that an assistant may follow at the same time, depending on the caller's membership. */
export function poolTierOf({ world, me }: Call) {
  const { member_type, member_expired } = membershipOf(world, me);
  if (member_expired) return { limit: 0, label: '无权益' };
  const rank = RANKS[member_type] ?? 0;
  if (rank < 2) return { limit: 20, label: '基础版' };
  return { limit: 50, label: rank === 2 ? '标准版' : '高级版' };
}
