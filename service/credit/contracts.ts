import { ACCOUNTS, type AccountName } from '../account/seed';
import { DAY } from '../core/clock';
import { beforeEachRequest } from '../core/jobs';
import { defineData, type World } from '../core/world';
import { entitlementsOf } from './membership';
import { MEMBER_PACKAGES } from './packages';
import { grantMembership } from './purchase';

/** A membership that is renewed monthly through WeChat. */
interface Contract {
  id: number;
  user_id: string;
  contract_code: string;
  status: 'SIGNED' | 'TERMINATED';
  member_package_id: number;
  signed_at: string;
  next_deduct_at: string | null;
  created_at: string;
}

export const contractCode = (id: number): string => `WX${String(id).padStart(10, '0')}`;

export const contracts = defineData('wechat-contracts', ({ ago }): Contract[] => {
  const contract = (
    id: number,
    name: AccountName,
    member_package_id: number,
    next: string | null,
  ): Contract => ({
    id,
    user_id: ACCOUNTS[name].user_id,
    contract_code: contractCode(id),
    status: next ? 'SIGNED' : 'TERMINATED',
    member_package_id,
    signed_at: ago(10 * DAY),
    next_deduct_at: next,
    created_at: ago(10 * DAY),
  });
  return [contract(1, 'complete', 31, ago(-210 * DAY)), contract(2, 'nopoints', 11, null)];
});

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
