import {
  loginResult,
  plainOutcome,
  failure,
  publicCall,
  type AuthLoginResult,
  type AuthOutcome,
} from './auth-request';
import type { LoginSession } from './login-session';
import { rememberWebsiteSignupProof } from './site-journey';

/** An e-mail as typed, or a phone number with its country prefix. */
export type AccountAddress = { type: 'email' | 'phone'; email?: string; phone?: string };

export async function sendOtp(body: AccountAddress): Promise<AuthOutcome> {
  const result = await publicCall<{ website_signup_proof?: unknown; error_code?: string }>('/auth/otp', body);
  rememberWebsiteSignupProof(result.data?.website_signup_proof);
  return result.error ? failure(result, '发送验证码失败', result.data?.error_code) : { success: true };
}

export async function loginWithOtp(body: AccountAddress & { token: string }): Promise<AuthLoginResult> {
  const result = await publicCall<LoginSession>('/auth/login-otp', body);
  return loginResult(result, '登录失败', () => ({ email: body.email || body.phone || '' }));
}

export async function signIn(body: {
  email?: string;
  phone?: string;
  password: string;
}): Promise<AuthLoginResult> {
  const result = await publicCall<LoginSession>('/auth/login', body);
  return loginResult(result, '登录失败', () => ({ email: body.email || body.phone || '' }));
}

/** A phone's one-click verification. */
export async function loginWithJVerification(body: { token: string }): Promise<AuthLoginResult> {
  const result = await publicCall<LoginSession>('/auth/login-token-verify', body);
  return loginResult(result, '一键登录失败', ({ phone }) => ({ email: '', phone }));
}

const wechatLogin = async (path: string, body: { code: string }): Promise<AuthLoginResult> =>
  loginResult(await publicCall<LoginSession>(path, body), '微信登录失败', ({ phone }) => ({
    email: '',
    phone: phone ?? '',
  }));
export const loginWithWechatCode = (body: { code: string }) => wechatLogin('/auth/login-wechat-code', body);
export const loginWithWechatWebCode = (body: { code: string }) =>
  wechatLogin('/auth/login-wechat-code-web', body);

export const sendCustomOtp = async (body: AccountAddress): Promise<AuthOutcome> =>
  plainOutcome(await publicCall('/auth/otp-custom', body), '发送验证码失败');

export async function verifyCustomOtp(
  body: AccountAddress & { otp: string },
): Promise<AuthOutcome<{ userId: string }>> {
  const result = await publicCall<{ user_id: string }>('/auth/otp-custom/verify', body);
  return result.error || !result.data
    ? failure(result, '验证码校验失败')
    : { success: true, userId: result.data.user_id };
}

/** The codes authorise it, not the session. */
export const deleteAccount = async (body: {
  user_id: string;
  type: 'both' | 'email' | 'phone';
  email_otp?: string;
  phone_otp?: string;
}): Promise<AuthOutcome> => plainOutcome(await publicCall('/auth/account', body, 'DELETE'), '删除账号失败');
