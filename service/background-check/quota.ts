import { accountOf, ACCOUNTS } from '../account/seed';
import { defineData, type World } from '../core';
import { MEMBER_TYPES, membershipOf, RANKS } from '../credit/membership';

export const CHECK_PRICE = 10;

/** Free checks that each user has used this month. */
export const freeChecksUsed = defineData('free-checks-used', (): Record<string, number> => ({
  [ACCOUNTS.complete.user_id]: 3,
  [ACCOUNTS.quota.user_id]: 1,
}));

export function freeChecks(world: World, user_id: string): { total: number; remaining: number } {
  const { member_type, member_expired } = membershipOf(world, user_id);
  // Free checks end with the membership; without a membership no check is accepted at all (`checkCanPay`).
  const total = member_expired ? 0 : (RANKS[member_type] ?? 0) < RANKS[MEMBER_TYPES.standard]! ? 1 : 5;
  // Members of an organisation pay nothing, so they never use any up.
  const isMember = accountOf(world, user_id).org_status === 'active';
  const used = isMember ? 0 : (world.get(freeChecksUsed)[user_id] ?? 0);
  return { total, remaining: Math.max(0, total - used) };
}

export function addFreeChecksUsed(world: World, user_id: string, count: number): void {
  const used = world.get(freeChecksUsed);
  used[user_id] = Math.max(0, (used[user_id] ?? 0) + count);
}
