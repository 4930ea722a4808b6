import { apiCall, jsonRequest, readBody, type ApiResult } from '@/core/http';
import { resolveOutcome } from '@/core/http/lost-response';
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

/** Redeems a friend's code. Both users get points. */
export const activateInvitationReward = async (code: string): Promise<ApiResult<object>> =>
  resolveOutcome<object, PersonalInvitationCode>(
    readBody(
      readEnvelope(
        await apiCall<Envelope<object>>('/invitation-code/activate-reward', jsonRequest('POST', { code })),
        '激活邀请码奖励失败',
      ),
      (reward) => reward,
      '邀请码兑换失败',
    ),
    getPersonalInvitationCode,
    ({ is_bound_invitation_code: isRedeemed }) => (isRedeemed ? {} : undefined),
  );
