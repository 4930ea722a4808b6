import { accountOf, memberExpired } from '../account/seed';
import type { Call } from '../core/call';

/** How many customers an assistant may follow at the same time, by the caller's membership. */
export function poolTierOf({ world, me }: Call) {
  const account = accountOf(world, me);
  if (!account.member_type || memberExpired(world, account)) return { limit: 0, label: '无权益' };
  if (account.member_type < 5) return { limit: 20, label: '基础版' };
  return { limit: 50, label: '标准版' };
}
