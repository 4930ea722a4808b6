import { ACCOUNTS } from '../account/seed';
import { defineData, HttpError, type World } from '../core';
import { bookPoints } from '../credit/ledger';

interface Gift {
  user_id: string;
  /** Null: the amount is not announced. */
  points: number | null;
  claimed: boolean;
  /** Offered, but refused when the user claims it. */
  isGone?: boolean;
}

/** `newcomer` has none, so that nothing covers the first-use tour. */
const gifts = defineData('member-gifts', (): Gift[] => [
  { user_id: ACCOUNTS.nopoints.user_id, points: 300, claimed: false },
  { user_id: ACCOUNTS.expired.user_id, points: null, claimed: false },
  { user_id: ACCOUNTS.quota.user_id, points: 100, claimed: false, isGone: true },
]);

const openGift = (world: World, user_id: string) =>
  world.ownedBy(gifts, user_id).find((gift) => !gift.claimed);

export const isClaimable = (world: World, user_id: string): boolean => Boolean(openGift(world, user_id));

/** Claims the gift once; its points are booked before the response is sent. */
export function claimGift(world: World, user_id: string): { points?: number } {
  const gift = openGift(world, user_id);
  if (!gift) throw new HttpError(409, '礼包已经领取过了');
  if (gift.isGone) throw new HttpError(410, '礼包已被领完');
  gift.claimed = true;
  if (gift.points === null) return {};
  bookPoints(world, { user_id, operation: '会员礼包', points: gift.points });
  return { points: gift.points };
}
