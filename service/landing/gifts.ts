import { ACCOUNTS, type AccountName } from '../account/seed';
import { Refusal } from '../core/answers';
import { part, type World } from '../core/world';
import { bookPoints } from '../credit/ledger';

interface Gift {
  user_id: string;
  /** Null: nobody says how many. */
  points: number | null;
  claimed: boolean;
  /** Offered, but refused when somebody takes it. */
  isGone?: boolean;
}
const giftOf = (name: AccountName, points: number | null, more: Partial<Gift> = {}): Gift => ({
  user_id: ACCOUNTS[name].user_id,
  points,
  claimed: false,
  ...more,
});

/** Not for `newcomer`: its first minute belongs to the tour. */
const gifts = part('member-gifts', (): Gift[] => [
  giftOf('nopoints', 300),
  giftOf('expired', null),
  giftOf('quota', 100, { isGone: true }),
]);

const openGift = (world: World, user_id: string) =>
  world.get(gifts).find((gift) => gift.user_id === user_id && !gift.claimed);

export const isClaimable = (world: World, user_id: string): boolean => Boolean(openGift(world, user_id));

/** Hands the gift over, once: its points are in the ledger when the answer arrives. */
export function claimGift(world: World, user_id: string): { points?: number } {
  const gift = openGift(world, user_id);
  if (!gift) throw new Refusal(409, '礼包已经领取过了');
  if (gift.isGone) throw new Refusal(410, '礼包已被领完');
  gift.claimed = true;
  if (gift.points === null) return {};
  bookPoints(world, { user_id, operation: '会员礼包', points: gift.points });
  return { points: gift.points };
}
