import { renderHook } from '@testing-library/react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { testService } from '../../../../../service/testing';
import { createAuthStore } from '@/core/auth/auth-store';
import { LoginGateProvider, openLoginGate } from '@/routing/login-gate';
import { navigation } from '@/routing/navigation';
import { startRouter } from '@/testing/start-router';
import { cleanAccountText } from './account-address';
import { createLoginStore } from './create-login-store';
import type { LoginForm, LoginMethod } from './login-state';

const service = testService();
const PASSWORD = 'password@lance.example';
let stop = () => {};

function start(loginMethod: LoginMethod, loginForm: Partial<LoginForm>) {
  const auth = createAuthStore();
  const login = createLoginStore(auth);
  stop = login.start();
  login.getState().setLoginMethod(loginMethod);
  login.getState().setLoginForm(loginForm);
  login.getState().setAgreedToTerms(true);
  return { auth, login };
}
beforeEach(() => {
  vi.useFakeTimers({ shouldAdvanceTime: true, advanceTimeDelta: 50 });
  for (const level of ['error', 'info'] as const) vi.spyOn(console, level).mockReturnValue();
});
afterEach(() => {
  stop();
});

it.each<[string, LoginMethod, string, object, string]>([
  [
    'phone',
    'phone',
    '/auth/login-otp',
    { type: 'phone', phone: '+8613800000001', token: '123456' },
    'u-complete',
  ],
  ['password', 'email', '/auth/login', { email: PASSWORD, password: '123456' }, 'u-password'],
])('signs in by %s, depending only on the selected method', async (_way, method, path, body, user) => {
  const { auth, login } = start(method, { phone: '13800000001', email: PASSWORD });
  expect(await login.getState().handleMobileNextStep(undefined, { skipNavigation: true })).toBeUndefined();
  expect(service.sent('POST /auth/otp')).toHaveLength(method === 'phone' ? 1 : 0);
  await login.getState().handleLogin('123456');
  expect(service.sent(`POST ${path}`)).toEqual([body]);
  expect(auth.getState().authData?.userId).toBe(user);
  expect(login.getState()).toMatchObject({ isLoggingIn: false, loginForm: { phone: '', email: '' } });
});

it.each([
  ['names no user', { status: 200 }, '登录时发生错误，请稍后重试'],
  ['never arrives', { offline: true }, '网络异常，请稍后重试'],
  ['rejects the code', { status: 400, error: '验证码错误或已过期' }, '验证码错误或已过期'],
])('shows an error after a response that %s', async (_what, fault, text) => {
  service.faults.add({ path: '/auth/login-otp', ...fault });
  const { auth, login } = start('phone', { phone: '13800000001' });
  await login.getState().handleLogin('123456');
  expect(login.getState()).toMatchObject({ errorMessage: text, isLoggingIn: false });
  expect(login.getState().loginForm.phone).toBe('13800000001');
  expect(auth.getState().isAuthenticated).toBe(false);
});

it('a page that replaces its address once there is a session stays open after signing in', async () => {
  startRouter('/outreach/detail?agentId=21');
  renderHook(() => null, { wrapper: LoginGateProvider });
  openLoginGate({ redirectTo: '/outreach/detail' });
  const { auth, login } = start('phone', { phone: '13800000001' });
  auth.subscribe(() => navigation.navigate('/outreach?agentId=21', { replace: true }));
  await login.getState().handleLogin('123456');
  expect(window.location.hash).toBe('#/outreach?agentId=21');
});

it.each(['+86 138-0000-0001', '１３８０００００００１', '0086(138)00000001', '8613800000001'])(
  'accepts the number %s',
  (text) => expect(cleanAccountText('phone', text)).toBe('13800000001'),
);

it('counts down by the clock, even after standby or when the clock was set back', async () => {
  const { login } = start('phone', { phone: '13800000001' });
  await login.getState().handleSendOtp();
  expect(login.getState().otpCountdown).toBe(60);
  vi.setSystemTime(Date.now() - 3_600_000);
  await vi.advanceTimersByTimeAsync(1000);
  expect(login.getState().otpCountdown).toBeLessThanOrEqual(60);
  vi.setSystemTime(Date.now() + 45_000);
  await vi.advanceTimersByTimeAsync(1000);
  expect(login.getState().otpCountdown).toBeLessThanOrEqual(15);
  await vi.advanceTimersByTimeAsync(15_000);
  expect(login.getState().otpCountdown).toBe(0);
});

it('reuses a code that was just sent, but sends one to another number', async () => {
  const { login } = start('phone', { phone: '13800000001' });
  const next = () => login.getState().handleMobileNextStep(undefined, { skipNavigation: true });
  await next();
  service.faults.add({ path: '/auth/otp', status: 429 });
  login.getState().setDesktopLoginStep('emailPhone');
  login.getState().setLoginForm({ phone: '13800000001' });
  expect(await next()).toBeUndefined();
  login.getState().setLoginForm({ phone: '13800000002' });
  expect(await next()).toBeTruthy();
});

it('sends another code after a sign-in, which uses up the last one', async () => {
  const { login } = start('phone', {});
  for (const _attempt of [1, 2]) {
    login.getState().setLoginForm({ phone: '13800000001' });
    await login.getState().handleMobileNextStep(undefined, { skipNavigation: true });
    await login.getState().handleLogin('123456');
  }
  expect(service.sent('POST /auth/otp')).toHaveLength(2);
});

it('reuses the code of the first number after sending one to a second', async () => {
  const { login } = start('phone', {});
  for (const phone of ['13800000001', '13800000002', '13800000001']) {
    if (service.sent('POST /auth/otp').length === 2) service.faults.add({ path: '/auth/otp', status: 429 });
    login.getState().setLoginForm({ phone });
    expect(await login.getState().handleMobileNextStep(undefined, { skipNavigation: true })).toBeUndefined();
  }
});

it('accepts another number immediately while a code request is pending', async () => {
  const { login } = start('phone', { phone: '13800000001' });
  service.faults.add({ path: '/auth/otp', times: 1, slow: 3000, status: 500 });
  const pending = login.getState().handleSendOtp();
  await vi.waitFor(() => expect(login.getState().isSendingOtp).toBe(true));
  login.getState().setDesktopLoginStep('emailPhone');
  login.getState().setLoginForm({ phone: '13800000002' });
  expect(await login.getState().handleMobileNextStep(undefined, { skipNavigation: true })).toBeUndefined();
  await pending;
  expect(login.getState()).toMatchObject({ showError: false, isSendingOtp: false });
  expect(login.getState().otpCountdown).toBeGreaterThan(50);
});

it('asks for the code although the response to its request was lost', async () => {
  const { login } = start('phone', { phone: '13800000001' });
  service.faults.add({ path: '/auth/otp', times: 1, cutAfter: 0 });
  expect(await login.getState().handleMobileNextStep(undefined, { skipNavigation: true })).toBeUndefined();
  expect(login.getState()).toMatchObject({ showError: false, otpCountdown: 60 });
});

it('signs in with the tokens of another provider, for an hour if no expiry is given', async () => {
  service.signIn('admin');
  const token = localStorage.getItem('sw.auth.access_token') ?? '';
  localStorage.clear();
  const { auth, login } = start('phone', {});
  await login.getState().handleOAuthResult(token, 'refresh');
  expect(service.sent('POST /auth/login-oauth')).toMatchObject([{ user_id: 'u-admin', nickname: '陆景明' }]);
  expect(auth.getState().authData).toMatchObject({ userId: 'u-admin', refreshToken: 'refresh' });
  const left = Number(auth.getState().authData?.expiresAt) - Date.now();
  expect(left).toBeGreaterThan(3_500_000);
  await login.getState().handleOAuthResult('made up', '');
  expect(login.getState()).toMatchObject({ errorMessage: '登录失败，请稍后重试', isLoggingIn: false });
});

it('remembers after a reload where it has sent a code, as the service rejects another so soon', async () => {
  const codes: number[] = [];
  for (const phone of ['13800000001', '13800000001', '13800000002']) {
    const { login } = start('phone', { phone });
    expect(await login.getState().handleMobileNextStep(undefined, { skipNavigation: true })).toBeUndefined();
    stop();
    codes.push(service.sent('POST /auth/otp').length);
  }
  expect(codes).toEqual([1, 1, 2]);
});

it('forgets the typed number when a user signs out who has signed in in another window', async () => {
  const { auth, login } = start('phone', { phone: '13800000001' });
  login.getState().setDesktopLoginStep('otp');
  service.signIn('complete');
  await auth.read();
  await auth.getState().clearAuthData();
  expect(login.getState()).toMatchObject({ desktopLoginStep: 'emailPhone', loginForm: { phone: '' } });
});
