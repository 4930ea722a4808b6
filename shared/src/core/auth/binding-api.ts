import type { ApiResult } from '../http/api-result';
import { readBody } from '../http/read-response';
import type { AuthData } from '../session/auth-data';
import { callWithSession, readSession } from './auth-request';
import type { LoginSession } from './login-session';
import { requestCodeWith } from './request-code';
import type { AccountAddress } from './sign-in-api';

/** The session to send the request with, if it is not the stored one. */
type Session = AuthData | null;

export const sendBindOtp = (body: AccountAddress, session?: Session) =>
  requestCodeWith('/auth/bind-account-otp', body, session);

/** Binds a phone number or an e-mail address to the signed-in account. */
export const bindAccount = (
  body: AccountAddress & { otp: string },
  session?: Session,
): Promise<ApiResult<LoginSession>> =>
  readSession(callWithSession('/auth/bind-account', body, session, 'PATCH'), '绑定失败');

/** Returns the message to show after success. */
async function withMessage(
  path: string,
  body: object,
  session: Session | undefined,
  successText: string,
): Promise<ApiResult<{ message: string }>> {
  const response = await callWithSession<{ message?: string }>(path, body, session);
  return readBody(response, ({ message }) => ({ message: message || successText }));
}

export const bindWechatWebByCode = (body: { code: string }, session?: Session) =>
  withMessage('/auth/bind-wechat-web', body, session, '绑定成功');
export const unbindWechat = (session?: Session) =>
  withMessage('/auth/unbind-wechat', {}, session, '解绑成功');

/** An account that already uses a phone number. A user who signed in with WeChat can merge the new account into it. */
export interface WechatBindAccount {
  user_id: string;
  avatar?: string;
  nickname?: string;
  masked_phone?: string;
  created_at?: string;
}

export const wechatBindLookup = async (
  body: { phone: string },
  session?: Session,
): Promise<ApiResult<WechatBindAccount>> =>
  readBody(
    await callWithSession<WechatBindAccount>('/auth/wechat-bind-lookup', body, session),
    (account) => (account.user_id ? account : undefined),
    '查询账号失败',
  );

export const wechatBindSendOtp = (body: { user_id: string }, session?: Session) =>
  requestCodeWith('/auth/wechat-bind-send-otp', body, session);

/** Merges the signed-in account into the found one. Returns a session of that account. */
export const wechatBindAccount = (
  body: { user_id: string; otp: string },
  session?: Session,
): Promise<ApiResult<LoginSession>> =>
  readSession(callWithSession('/auth/wechat-bind-account', body, session), '绑定失败');
