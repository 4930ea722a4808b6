import { firstOr404, HttpError, type Call, type World } from '../core';
import type { Account } from '../account/records';
import { accountOf, accounts } from '../account/seed';

/** The caller's organisation; a 404 unless the path names it. */
export function organizationOf(call: Call): number {
  const { org_id, org_status } = accountOf(call.world, call.me);
  const isIn = org_status === 'active' || org_status === 'pending';
  if (!org_id || String(org_id) !== call.params['org'] || !isIn) throw new HttpError(404, '企业不存在');
  return org_id;
}

/** The same, but only for its administrators. */
export function managedOrganization(call: Call): number {
  const id = organizationOf(call);
  const { org_role, org_status } = accountOf(call.world, call.me);
  if (org_status !== 'active' || !org_role?.includes('admin')) throw new HttpError(403, '只有管理员可以操作');
  return id;
}

export const membersOf = (world: World, org_id: number): Account[] =>
  world.get(accounts).filter((account) => account.org_id === org_id);

/** Finds a member by user id, or throws a 404. */
export const memberOr404 = ({ world }: Call, org_id: number, user_id: string | undefined): Account =>
  firstOr404(membersOf(world, org_id), (account) => account.user_id === user_id, '成员不存在');

export const SEAT_LIMIT = 30;
/** An open invitation takes up a seat. */
export const seatsUsed = (world: World, org_id: number): number =>
  membersOf(world, org_id).filter(({ org_status }) => org_status === 'active' || org_status === 'pending')
    .length;
export function checkSeats({ world }: Call, org_id: number): void {
  if (seatsUsed(world, org_id) >= SEAT_LIMIT) throw new HttpError(400, '账号名额已满');
}
