import type { ApiResult } from '../http/api-result';
import { sendChange } from '../http/change';
import { readBody, wholeBody } from '../http/read-response';
import { postPublic, readSession } from './auth-request';
import type { LoginSession } from './login-session';
import { requestCode, type CodeResult } from './request-code';
import { rememberWebsiteSignupProof } from './site-journey';

/** An e-mail as typed, or a phone number with its country prefix. */
export type AccountAddress = { type: 'email' | 'phone'; email?: string; phone?: string };
type SignIn = Promise<ApiResult<LoginSession>>;

export async function sendOtp(body: AccountAddress): Promise<CodeResult> {
  const response = await requestCode('/auth/otp', body, { isPublic: true });
  // Error responses can contain the proof too.
  const { website_signup_proof: proof } = (response.data ?? {}) as { website_signup_proof?: unknown };
  rememberWebsiteSignupProof(proof);
  return response;
}

export const loginWithOtp = (body: AccountAddress & { token: string }): SignIn =>
  readSession(postPublic('/auth/login-otp', body), '登录失败');

export const signIn = (body: { email?: string; phone?: string; password: string }): SignIn =>
  readSession(postPublic('/auth/login', body), '登录失败');

/** Signs in with the phone's one-click verification. */
export const loginWithJVerification = (body: { token: string }): SignIn =>
  readSession(postPublic('/auth/login-token-verify', body), '一键登录失败');

export const loginWithWechatCode = (body: { code: string }): SignIn =>
  readSession(postPublic('/auth/login-wechat-code', body), '微信登录失败');
export const loginWithWechatWebCode = (body: { code: string }): SignIn =>
  readSession(postPublic('/auth/login-wechat-code-web', body), '微信登录失败');

export const sendCustomOtp = (body: AccountAddress): Promise<CodeResult> =>
  requestCode('/auth/otp-custom', body, { isPublic: true });

/** A wrong code is an error. The response also names the account that the address belongs to. */
export const verifyCustomOtp = async (
  body: AccountAddress & { otp: string },
): Promise<ApiResult<{ user_id?: string }>> =>
  readBody(
    await postPublic<{ user_id?: string }>('/auth/otp-custom/verify', body),
    wholeBody,
    '验证码校验失败',
  );

/** Authorised by the codes, not by the session. The caller reads afterwards whether the session has ended. */
export const deleteAccount = (body: {
  user_id: string;
  type: 'both' | 'email' | 'phone';
  email_otp?: string;
  phone_otp?: string;
}): Promise<ApiResult> => sendChange('DELETE', '/auth/account', body, 'followed', { isPublic: true });
