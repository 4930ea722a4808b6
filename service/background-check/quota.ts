import { ACCOUNTS } from '../account/seed';
import { defineData, type World } from '../core';
import { MEMBER_TYPES, membershipOf } from '../credit/membership';

export const CHECK_PRICE = 10;

/** Free checks that each user has used this month. */
export const freeChecksUsed = defineData('free-checks-used', (): Record<string, number> => ({
  [ACCOUNTS.complete.user_id]: 3,
  [ACCOUNTS.quota.user_id]: 1,
}));

export function freeChecks(world: World, user_id: string): { total: number; remaining: number } {
  const { member_type, member_expired } = membershipOf(world, user_id);
  // Free checks end with the membership; without a membership no check is accepted at all (`checkCanPay`).
  const total = member_expired ? 0 : member_type === MEMBER_TYPES.none ? 1 : 5;
  return { total, remaining: Math.max(0, total - (world.get(freeChecksUsed)[user_id] ?? 0)) };
}
