import { ACCOUNTS, accounts } from '../account/seed';
import { Refusal } from '../core/answers';
import { DAY } from '../core/clock';
import { part, type World } from '../core/world';
import type { PointsNotice } from '../shell/records';
import { pointsNotices } from '../shell/seed';
import { bookPoints } from './ledger';

const INVITATION_REWARD = 100;
const MEMBERSHIP_REWARD = 400;

interface Redeemed {
  user_id: string;
  inviter: string;
  /** Until then a membership of theirs is worth something to the inviter; once. */
  counts_until: string | null;
}
const redeemed = part('redeemed-invitations', (): Redeemed[] => [
  { user_id: ACCOUNTS.complete.user_id, inviter: ACCOUNTS.many.user_id, counts_until: null },
]);

/** Six letters and digits that stay the same for a user. */
export function invitationCodeOf(user_id: string): string {
  let mixed = 7;
  for (const sign of user_id) mixed = (mixed * 31 + sign.charCodeAt(0)) % 36 ** 6;
  return mixed.toString(36).toUpperCase().padStart(6, 'L');
}

export const hasRedeemed = (world: World, user_id: string): boolean =>
  world.get(redeemed).some((one) => one.user_id === user_id);

function give(world: World, user_id: string, points: number, type: PointsNotice['type']): void {
  bookPoints(world, { user_id, operation: '邀请奖励', points });
  world
    .get(pointsNotices)
    .push({ id: world.nextId('points-notice'), user_id, type, created_at: world.time() });
}

export function redeem(world: World, user_id: string, code: string): { points: number } {
  const inviter = world.get(accounts).find((one) => invitationCodeOf(one.user_id) === code.toUpperCase());
  if (!inviter) throw new Refusal(400, '邀请码不存在');
  if (inviter.user_id === user_id) throw new Refusal(400, '不能使用自己的邀请码');
  if (hasRedeemed(world, user_id)) throw new Refusal(400, '您已使用过邀请码');
  world.get(redeemed).push({ user_id, inviter: inviter.user_id, counts_until: world.time(30 * DAY) });
  give(world, user_id, INVITATION_REWARD, 'invitee');
  give(world, inviter.user_id, INVITATION_REWARD, 'inviter');
  return { points: INVITATION_REWARD };
}

/** Whoever invited a new member soon before has a share in it. */
export function rewardInviter(world: World, user_id: string): void {
  const invitation = world.get(redeemed).find((one) => one.user_id === user_id);
  if (!invitation?.counts_until || Date.parse(invitation.counts_until) < world.clock.now()) return;
  invitation.counts_until = null;
  give(world, invitation.inviter, MEMBERSHIP_REWARD, 'subscription');
}
