/*
 * Tests the phone-binding store against a simulated service, together with an auth store and the
 * draft storage. Each test builds its stores with start(), types through the store's actions, and
 * checks the form state, the session or the two callbacks. Faults added to the service delay, cut
 * or replace responses, so that late answers and user actions meet in a chosen order. Lookups wait
 * for the real debounce, so their results are awaited with vi.waitFor.
 */
import { beforeEach, expect, it, vi } from 'vitest';
import { SECOND } from '../../../../../service/core/clock';
import { testService } from '../../../../../service/testing';
import { createAuthStore } from '@/core/auth/auth-store';
import { getGlobalStorageManager } from '@/core/storage';
import { createPhoneBindStore } from './phone-bind-store';

const service = testService({ as: 'nophone' });
const onBound = vi.fn<() => void>();
const onSessionEnded = vi.fn<(phone: string) => void>();

const draftWithFile = (key: string) => ({ quotes: [], references: [], files: [{ key }] });

async function start() {
  const auth = createAuthStore();
  auth.start();
  // The auth store must have finished loading, or the binding store could find no session and its
  // lookups would return silently.
  await vi.waitFor(() => expect(auth.getState().loading).toBe(false));
  const store = createPhoneBindStore(auth, { onBound, onSessionEnded });
  store.getState().openStep('bindExisting');
  return { auth, store };
}
beforeEach(() => {
  onBound.mockClear();
  for (const level of ['error', 'info'] as const) vi.spyOn(console, level).mockReturnValue();
});

it('merges into the account of the typed number, not of a delayed response', async () => {
  const { auth, store } = await start();
  service.faults.add({ path: '/auth/wechat-bind-lookup', times: 1, slow: 400 });
  store.getState().setPhone('13800000001');
  const countRequests = () => service.sent('POST /auth/wechat-bind-lookup').length;
  await vi.waitFor(() => expect(countRequests()).toBe(1));
  // The first lookup is still unanswered here. Its account belongs to 13800000001, so the store
  // must drop it once the field holds 13800000002.
  store.getState().setPhone('13800000002');
  await vi.waitFor(() => expect(store.getState().lookupResult?.user_id).toBe('u-newcomer'));
  // Leaves time for the delayed response to arrive, since the checks that follow could otherwise
  // pass before it had a chance to overwrite the result.
  await new Promise((passed) => setTimeout(passed, 400));
  expect(countRequests()).toBe(2);
  expect(store.getState().lookupResult?.user_id).toBe('u-newcomer');
  store.getState().setOtpCode('123456');
  const drafts = { namespace: 'draft', type: 'local' } as const;
  const storage = getGlobalStorageManager();
  // Both accounts have drafts, so the transfer has to join them: the target's text and file come
  // first, those of the merged account after.
  await storage.set('u-nophone_new', '帮我找买家', drafts);
  await storage.set('u-newcomer_new', '写一封开发信', drafts);
  await storage.set('with_u-nophone_new', draftWithFile('a.pdf'), drafts);
  await storage.set('with_u-newcomer_new', draftWithFile('b.pdf'), drafts);
  await store.getState().submitExistingBind();
  expect(auth.getState().authData?.userId).toBe('u-newcomer');
  // The drafts of the merged account are transferred.
  await vi.waitFor(async () =>
    expect(await storage.get('u-newcomer_new', drafts)).toBe('写一封开发信\n帮我找买家'),
  );
  await vi.waitFor(async () =>
    expect(await storage.get('with_u-newcomer_new', drafts)).toMatchObject({
      files: [{ key: 'b.pdf' }, { key: 'a.pdf' }],
    }),
  );
  expect(onBound).toHaveBeenCalledOnce();
});

it('fails if the merge returns no valid session', async () => {
  const { auth, store } = await start();
  store.getState().setPhone('13800000002');
  await vi.waitFor(() => expect(store.getState().lookupResult).not.toBeNull());
  // The response succeeds but carries no session. The step checked below shows that the form was
  // not reset, and the old account stays signed in.
  service.faults.add({ path: '/auth/wechat-bind-account', status: 200 });
  store.getState().setOtpCode('123456');
  await store.getState().submitExistingBind();
  expect(store.getState()).toMatchObject({ errorMessage: '绑定失败', step: 'bindExisting' });
  expect(auth.getState().authData?.userId).toBe('u-nophone');
  expect(onBound).not.toHaveBeenCalled();
});

it("shows the service's message for an unknown or used number", async () => {
  const { store } = await start();
  store.getState().setPhone('13999999999');
  await vi.waitFor(() => expect(store.getState().errorMessage).toBe('未找到该手机号对应的账号'));
  store.getState().openStep('bindNew');
  store.getState().setPhone('13800000002');
  await store.getState().sendNewOtp();
  expect(store.getState()).toMatchObject({ errorMessage: '该手机号已被其他账号绑定', otpCountdown: 0 });
});

it('resets the countdown when the number changes, even for a pending request', async () => {
  const { store } = await start();
  store.getState().openStep('bindNew');
  service.faults.add({ path: '/auth/bind-account-otp', times: 1, slow: 200 });
  store.getState().setPhone('13600000001');
  // Not awaited: sendNewOtp reads the number before its first pause, so this request belongs to
  // 13600000001 although the field changes next.
  const pending = store.getState().sendNewOtp();
  store.getState().setPhone('13600000002');
  await store.getState().sendNewOtp();
  expect(store.getState().otpCountdown).toBe(60);
  store.getState().setPhone('13600000003');
  // The response for 13600000001 is settled with 13600000003 in the field; it must start no
  // countdown and leave the sending flag alone.
  await pending;
  expect(store.getState()).toMatchObject({ isSendingOtp: false, otpCountdown: 0 });
});

/** Browsers repeat some requests whose connection breaks, and the service refuses the used code. */
const REPEATED = { afterwards: true, status: 400, error: '验证码错误或已过期' };

it.each([
  ['a lost response', { cutAfter: 0 }],
  ['a repeated request', REPEATED],
])('binds a number despite %s', async (_, fault) => {
  const { store } = await start();
  store.getState().openStep('bindNew');
  store.getState().setPhone('13600000001');
  store.getState().setOtpCode('123456');
  service.faults.add({ path: '/auth/bind-account', times: 1, ...fault });
  // The form receives a failure although the number was bound. The store then reads the user's
  // profile, finds 13600000001 there and counts the binding as done.
  await store.getState().submitNewBind();
  expect(onBound).toHaveBeenCalledOnce();
});

it('stays signed out after signing out during a merge', async () => {
  const { auth, store } = await start();
  store.getState().setPhone('13800000002');
  await vi.waitFor(() => expect(store.getState().lookupResult).not.toBeNull());
  service.faults.add({ path: '/auth/wechat-bind-account', slow: 200 });
  store.getState().setOtpCode('123456');
  const pending = store.getState().submitExistingBind();
  // Signs out while the merge is unanswered. The session that comes back later must not be stored,
  // or the user would be signed in again.
  await auth.getState().clearAuthData();
  await pending;
  expect(auth.getState().isAuthenticated).toBe(false);
});

it.each([
  ['a lost response', { cutAfter: 0 }],
  ['a 504 that arrives before the merge', { afterwards: true, status: 504 }],
  ['a repeated request', REPEATED],
])('signs out after a merge with %s, and transfers drafts at the next sign-in', async (_, fault) => {
  const { auth, store } = await start();
  store.getState().setPhone('13800000002');
  await vi.waitFor(() => expect(store.getState().lookupResult).not.toBeNull());
  const drafts = { namespace: 'draft', type: 'local' } as const;
  const storage = getGlobalStorageManager();
  await storage.set('u-nophone_new', '帮我找买家', drafts);
  service.faults.add({ path: '/auth/wechat-bind-account', times: 1, ...fault });
  const notYetMerged = { user_id: 'u-nophone' };
  // Lets the first profile request still name the old account, as though the merge had not taken
  // effect yet.
  if ('status' in fault && fault.status === 504)
    service.faults.add({ path: '/user-info/:id', times: 1, body: notYetMerged });
  store.getState().setOtpCode('123456');
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  // Restoring the real timers marks the end of the merge. Until then the loop moves the fake clock
  // one second at a time and lets pending promises run, so timeouts inside the merge pass without
  // real waiting.
  const merging = store.getState().submitExistingBind().finally(vi.useRealTimers);
  while (vi.isFakeTimers()) await vi.advanceTimersByTimeAsync(SECOND);
  await merging;
  expect(auth.getState().authData).toBeNull();
  expect(onSessionEnded).toHaveBeenCalledWith('13800000002');
  expect(onBound).not.toHaveBeenCalled();
  // The drafts stay under the old account until the other one signs in; the store's subscription
  // then moves them.
  expect(await storage.get('u-nophone_new', drafts)).toBe('帮我找买家');

  service.signIn('newcomer');
  const accessToken = localStorage.getItem('sw.auth.access_token') ?? '';
  const session = {
    userId: 'u-newcomer',
    accessToken,
    refreshToken: '',
    expiresAt: new Date(Date.now() + 1e6),
  };
  await auth.getState().setAuthData(session);
  await vi.waitFor(async () => expect(await storage.get('u-newcomer_new', drafts)).toBe('帮我找买家'));
});
