import type { AuthData } from '../session/auth-data';
import {
  boundCall,
  failure,
  loginResult,
  plainOutcome,
  type AuthLoginResult,
  type AuthOutcome,
} from './auth-request';
import type { LoginSession } from './login-session';
import type { AccountAddress } from './sign-in-api';

/** Binding a second address or WeChat to the account; each call may carry the caller's own session. */
type Session = AuthData | null;

export async function sendBindOtp(body: AccountAddress, session?: Session): Promise<AuthOutcome> {
  const result = await boundCall('/auth/bind-account-otp', body, session);
  return result.error ? failure(result, '发送绑定验证码失败', result.error) : { success: true };
}

export async function bindAccount(
  body: AccountAddress & { otp: string },
  session?: Session,
): Promise<AuthLoginResult> {
  const result = await boundCall<LoginSession>('/auth/bind-account', body, session, 'PATCH');
  return loginResult(result, '绑定失败', () => ({ email: body.email ?? '' }));
}

async function withMessage(
  path: string,
  body: object,
  session: Session | undefined,
  done: string,
  failed: string,
): Promise<AuthOutcome<{ message: string }>> {
  const result = await boundCall<{ message?: string }>(path, body, session);
  return result.error ? failure(result, failed) : { success: true, message: result.data?.message || done };
}

export const bindWechatWebByCode = (body: { code: string }, session?: Session) =>
  withMessage('/auth/bind-wechat-web', body, session, '绑定成功', '绑定微信失败');
export const unbindWechat = (session?: Session) =>
  withMessage('/auth/unbind-wechat', {}, session, '解绑成功', '解绑微信失败');

/** The account that already holds a phone number. */
export interface WechatBindAccount {
  user_id: string;
  avatar?: string;
  nickname?: string;
  masked_phone?: string;
  created_at?: string;
}

export async function wechatBindLookup(
  body: { phone: string },
  session?: Session,
): Promise<AuthOutcome<{ data: WechatBindAccount }>> {
  const result = await boundCall<WechatBindAccount>('/auth/wechat-bind-lookup', body, session);
  return result.error || !result.data
    ? failure(result, '查询账号失败')
    : { success: true, data: result.data };
}

export const wechatBindSendOtp = async (body: { user_id: string }, session?: Session): Promise<AuthOutcome> =>
  plainOutcome(await boundCall('/auth/wechat-bind-send-otp', body, session), '发送验证码失败');

export async function wechatBindAccount(
  body: { user_id: string; otp: string },
  session?: Session,
): Promise<AuthLoginResult> {
  const result = await boundCall<LoginSession>('/auth/wechat-bind-account', body, session);
  return loginResult(result, '绑定失败', ({ phone }) => ({ email: '', phone: phone ?? '' }));
}
