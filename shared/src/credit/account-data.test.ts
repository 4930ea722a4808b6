import { expect, it } from 'vitest';
import { invitationCodeOf } from '../../../service/credit/invitation-code';
import { ACCOUNTS } from '../../../service/account/seed';
import { testService } from '../../../service/testing';
import { activateInvitationReward, getPersonalInvitationCode } from './invitation/api';
import { cancelWechatSubscription } from './wechat-subscription';

const service = testService({ as: 'complete' });

it('cancelling a missing or ended subscription succeeds', async () => {
  expect(await cancelWechatSubscription()).toMatchObject({ data: { status: 'TERMINATED' } });
  expect(await cancelWechatSubscription()).toEqual({ data: null, status: 200 });
  service.signIn('newcomer');
  expect(await cancelWechatSubscription()).toEqual({ data: null, status: 200 });
  service.faults.add({ path: '/recharge/*', body: { code: 500, message: '微信暂时不可用' } });
  expect(await cancelWechatSubscription()).toMatchObject({ error: '微信暂时不可用' });
});

it('redeems one code of another user, and never the user’s own', async () => {
  service.signIn('newcomer');
  const own = await getPersonalInvitationCode();
  expect(own).toMatchObject({ data: { is_bound_invitation_code: false } });
  expect(await activateInvitationReward(own.error === undefined ? own.data.code : '')).toMatchObject({
    error: '不能使用自己的邀请码',
  });
  const code = invitationCodeOf(ACCOUNTS.many.user_id);
  expect(await activateInvitationReward(code)).toMatchObject({ data: { points: 100 } });
  expect(await activateInvitationReward(code)).toMatchObject({ error: '您已使用过邀请码' });
  expect(await getPersonalInvitationCode()).toMatchObject({ data: { is_bound_invitation_code: true } });
});

it('counts a code as redeemed after a lost response', async () => {
  service.signIn('newcomer');
  const [path, code] = ['/invitation-code/activate-reward', invitationCodeOf(ACCOUNTS.many.user_id)];
  service.faults.add({ path, offline: true, times: 1 });
  expect((await activateInvitationReward(code)).error).toBeTruthy();
  service.faults.add({ path, cutAfter: 0, times: 1 });
  expect((await activateInvitationReward(code)).error).toBeUndefined();
});
