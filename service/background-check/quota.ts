import { ACCOUNTS, accountOf, memberExpired } from '../account/seed';
import { part, type World } from '../core/world';

export const CHECK_PRICE = 10;

/** Free checks that each user has made this month. */
export const freeChecksUsed = part('free-checks-used', (): Record<string, number> => ({
  [ACCOUNTS.complete.user_id]: 3,
  [ACCOUNTS.quota.user_id]: 1,
}));

export function freeChecks(world: World, user_id: string): { total: number; remaining: number } {
  const account = accountOf(world, user_id);
  const total = account.member_type > 1 && !memberExpired(world, account) ? 5 : 1;
  return { total, remaining: Math.max(0, total - (world.get(freeChecksUsed)[user_id] ?? 0)) };
}
