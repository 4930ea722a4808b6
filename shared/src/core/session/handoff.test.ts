import { beforeEach, expect, it, vi } from 'vitest';
import { Toast } from '@/platform/toast';
import { testService } from '../../../../service/testing';
import { updateUserInfo } from '../http/user-info';
import { apiCall } from '../http/api-call';

const service = testService({ as: 'admin' });

/** Simulates a page load, since the exchange happens once in each. */
async function open(address: string) {
  window.history.replaceState({ kept: true }, '', address);
  vi.resetModules();
  return (await import('./global-token-store')).getGlobalAuthTokenStorage();
}
beforeEach(() => document.body.replaceChildren());

it("shows another account read-only and keeps the user's own session", async () => {
  const tokens = await open('/?a=1&handoff=view-complete#/chat?b=2');
  expect(await tokens.getUserId()).toBe('u-complete');
  expect(window.location.href).toMatch(/\/\?a=1#\/chat\?b=2$/);
  expect(window.history.state).toEqual({ kept: true });
  expect(await apiCall('/user-info/u-complete')).toMatchObject({ status: 200 });
  await (await import('../tracking/event-tracking')).postEventTracking('looked');
  expect(Toast.getState().message).toBeNull();
  expect(await updateUserInfo({ user_id: 'u-complete', nickname: 'x' })).toMatchObject({ status: 403 });
  expect(Toast.getState().message?.text1).toBe('会话只读，无法完成该操作');
  await tokens.clearAuthData();
  expect(await tokens.getUserId()).toBe('u-admin');
});

it.each([
  ['unknown', {}],
  ['view-complete', { offline: true }],
])("reports a failed exchange of %s with %j and keeps the user's own session", async (code, fault) => {
  if ('offline' in fault) service.faults.add({ path: '/session/handoff/exchange', ...fault });
  const tokens = await open(`/?handoff=${code}`);
  expect(await tokens.getUserId()).toBe('u-admin');
  expect(document.querySelector('[role="alert"]')?.textContent).toContain('查看会话已过期');
  expect(window.location.search).toBe('');
});
