import { apiCall, readBody, sendChange, type ApiResult } from '@/core/http';
import { readEnvelope, type Envelope } from '../envelope';

export interface PersonalInvitationCode {
  code: string;
  /** Whether the user has redeemed a friend's code, which is possible once. */
  is_bound_invitation_code?: boolean | null;
}

export const getPersonalInvitationCode = async (): Promise<ApiResult<PersonalInvitationCode>> =>
  readBody(
    readEnvelope(
      await apiCall<Envelope<PersonalInvitationCode>>('/invitation-code/personal'),
      '获取个人邀请码失败',
    ),
    (invitation) => (invitation?.code ? invitation : undefined),
  );

/** Stands for the user's only possible reward, as `sendChange` compares ids. */
const REWARD = 'reward';
/** Redeems a friend's code. Both users get points. */
export const activateInvitationReward = (code: string): Promise<ApiResult<object>> =>
  sendChange<object, PersonalInvitationCode>(
    'POST',
    '/invitation-code/activate-reward',
    { code },
    {
      isCostly: false,
      read: getPersonalInvitationCode,
      idsOf: ({ is_bound_invitation_code: isRedeemed }) => (isRedeemed ? [REWARD] : []),
      find: ({ is_bound_invitation_code: isRedeemed }, isNew) =>
        isRedeemed && isNew(REWARD) ? {} : undefined,
    },
    {
      parse: (response: ApiResult<Envelope<object>>) =>
        readBody(readEnvelope(response, '激活邀请码奖励失败'), (reward) => reward, '邀请码兑换失败'),
    },
  );
