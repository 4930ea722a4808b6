import { HttpError, type World } from '../../core';
import { requirePoints } from '../../credit/ledger';
import { membershipOf } from '../../credit/membership';

/** Refuses a request when the membership has expired or the points do not suffice. */
export function checkCanPay(world: World, user_id: string, points = 1): void {
  if (membershipOf(world, user_id).member_expired)
    throw new HttpError(402, '会员已过期，请开通会员后继续使用', 40002);
  requirePoints(world, user_id, points);
}
