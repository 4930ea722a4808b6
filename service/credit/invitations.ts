import { ACCOUNTS, accounts } from '../account/seed';
import { defineData, HttpError, type World } from '../core';
import { pointsNotices } from '../shell/seed';
import { invitationCodeOf } from './invitation-code';
import { bookPoints } from './ledger';

const INVITATION_REWARD = 100;

/** Redeemed invitation codes. */
const redeemed = defineData('redeemed-invitations', (): { user_id: string; inviter: string }[] => [
  { user_id: ACCOUNTS.complete.user_id, inviter: ACCOUNTS.many.user_id },
]);

export const hasRedeemed = (world: World, user_id: string): boolean =>
  world.get(redeemed).some((one) => one.user_id === user_id);

export function redeem(world: World, user_id: string, code: string): { points: number } {
  const inviter = world.get(accounts).find((one) => invitationCodeOf(one.user_id) === code.toUpperCase());
  if (!inviter) throw new HttpError(400, '邀请码不存在');
  if (inviter.user_id === user_id) throw new HttpError(400, '不能使用自己的邀请码');
  if (hasRedeemed(world, user_id)) throw new HttpError(400, '您已使用过邀请码');
  world.get(redeemed).push({ user_id, inviter: inviter.user_id });
  for (const [receiver, type] of [
    [user_id, 'invitee'],
    [inviter.user_id, 'inviter'],
  ] as const) {
    bookPoints(world, { user_id: receiver, operation: '邀请奖励', points: INVITATION_REWARD });
    world
      .get(pointsNotices)
      .push({ id: world.nextId('points-notice'), user_id: receiver, type, created_at: world.time() });
  }
  return { points: INVITATION_REWARD };
}
