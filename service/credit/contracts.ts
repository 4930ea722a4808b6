import type { WechatSubscription } from '@/credit/types';
import { ACCOUNTS } from '../account/seed';
import { beforeEachRequest, DAY, defineData, type World } from '../core';
import { entitlementsOf } from './membership';
import { MEMBER_PACKAGES } from './packages';
import { grantMembership } from './purchase';

/** A membership that is renewed monthly through WeChat. */
type Contract = WechatSubscription & { user_id: string };

export const newContract = (
  id: number,
  user_id: string,
  member_package_id: number,
  created_at: string,
  next_deduct_at: string | null,
): Contract => ({
  id,
  user_id,
  contract_code: `WX${String(id).padStart(10, '0')}`,
  status: next_deduct_at ? 'SIGNED' : 'TERMINATED',
  member_package_id,
  signed_at: created_at,
  next_deduct_at,
  created_at,
});

export const contracts = defineData('wechat-contracts', ({ ago }): Contract[] => [
  newContract(1, ACCOUNTS.complete.user_id, 31, ago(10 * DAY), ago(-210 * DAY)),
  newContract(2, ACCOUNTS.nopoints.user_id, 11, ago(10 * DAY), null),
]);

/** The user's latest contract, which may have been terminated. */
export const contractOf = (world: World, user_id: string): Contract | null =>
  world.get(contracts).findLast((contract) => contract.user_id === user_id) ?? null;

beforeEachRequest((world) => {
  for (const contract of world.get(contracts)) {
    const { user_id, next_deduct_at } = contract;
    const memberPackage = MEMBER_PACKAGES.find(({ id }) => id === contract.member_package_id);
    if (!memberPackage || !next_deduct_at || Date.parse(next_deduct_at) > world.clock.now()) continue;
    grantMembership(world, user_id, memberPackage);
    contract.next_deduct_at = entitlementsOf(world, user_id).current?.end_at ?? null;
  }
});
