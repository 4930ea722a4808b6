import { beforeEach, describe, expect, it, vi } from 'vitest';
import { setAuthSessionHydrating } from '@/core/session';
import { testService } from '../../../../service/testing';
import { toUserMessage } from '../errors';
import { getGlobalAuthTokenStorage } from '../session/global-token-store';
import { apiCall } from './api-call';
import { sendChange } from './change';
import { clearDeviceInfoCache } from './device/device-headers';
import { withQuery } from './query';
import { setUnauthorizedHandler } from './unauthorized';

const service = testService({ as: 'complete' });
const me = '/user-info/u-complete';
const onSessionLost = vi.fn<() => Promise<void>>();
const token = () => getGlobalAuthTokenStorage().getAccessToken();
let log: string;

beforeEach(() => {
  onSessionLost.mockReset();
  setUnauthorizedHandler(onSessionLost);
  setAuthSessionHydrating(false);
  clearDeviceInfoCache();
  log = '';
  for (const level of ['error', 'warn'] as const) {
    vi.spyOn(console, level).mockImplementation((...parts) => void (log += parts.join(' ')));
  }
});

it.each([
  ['/x?y=1', { ids: ['a', 'b'], page: 2 }, '/x?y=1&ids=a%2Cb&page=2'],
  ['/x', { q: '深圳 *', on: false, none: undefined }, '/x?q=%E6%B7%B1%E5%9C%B3+*&on=false'],
  ['/x', {}, '/x'],
])('%s with %j', (path, query, expected) => expect(withQuery(path, query)).toBe(expected));

it('sends session and device, which replace headers of the same name', async () => {
  const fetching = vi.spyOn(globalThis, 'fetch');
  expect(await apiCall(me, { headers: { 'X-Device-Id': 'mine' } })).toMatchObject({
    status: 200,
    data: { user_id: 'u-complete' },
  });
  const headers = new Headers(fetching.mock.lastCall?.[1]?.headers);
  expect(headers.get('authorization')).toBe(`Bearer ${await token()}`);
  const storedId = localStorage.getItem('@sable-wren/device-id');
  expect(storedId).toBeTruthy();
  expect(headers.get('x-device-id')).toBe(storedId);
  expect(JSON.parse(decodeURIComponent(headers.get('x-device-info') ?? ''))).toMatchObject({
    brand: 'Browser',
  });
});

it('requests public texts without a token', async () => {
  const fetching = vi.spyOn(globalThis, 'fetch');
  expect(await apiCall('/documentation', { isAnonymous: true }, { key: 'PRIVACY' })).toMatchObject({
    status: 200,
  });
  expect(new Headers(fetching.mock.lastCall?.[1]?.headers).has('authorization')).toBe(false);
});

describe('returns every failure as a value', () => {
  it.each([
    [
      { status: 400, error: '小鱼干不足' },
      { status: 400, error: '小鱼干不足' },
    ],
    [{ notJson: true, status: 502 }, { status: 500 }],
    [{ offline: true }, { status: 500, error: 'Failed to fetch' }],
  ])('%j', async (fault, expected) => {
    service.faults.add({ path: '/user-info/:id', ...fault });
    expect(await apiCall(`${me}?code=secret`)).toMatchObject(expected);
    expect(await token()).toBeTruthy();
    expect(onSessionLost).not.toHaveBeenCalled();
    expect(log).not.toMatch(/secret|Bad Gateway/);
  });

  it('reads the text of an error that is a record', async () => {
    const answers = vi.spyOn(globalThis, 'fetch');
    const answer = (error: unknown) =>
      answers.mockResolvedValueOnce(Response.json({ error }, { status: 400 }));
    for (const name of ['message', 'description']) {
      answer({ [name]: '名称太长', code: 7 });
      expect(await apiCall(me)).toMatchObject({ error: '名称太长', errorCode: 7 });
    }
    answer({ code: 7 });
    expect(await apiCall(me)).toMatchObject({ error: '请求失败' });
  });

  it.each(['code', 'error_code'])('reads the error code from `%s`', async (name) => {
    service.faults.add({ path: '/user-info/:id', status: 403, body: { error: 'read-only', [name]: 20003 } });
    const response = await apiCall(me);
    expect(response).toMatchObject({ errorCode: 20003 });
    expect(toUserMessage(response).message).toBe('会话只读，无法完成该操作');
  });

  it('keeps the status of a gateway that has given up, which responds with a page', async () => {
    service.faults.add({ path: '/*', status: 504, notJson: true });
    expect(await apiCall(me)).toMatchObject({ error: '请求失败', status: 504 });
  });

  it('distinguishes cancelled requests from timeouts', async () => {
    service.faults.add({ path: '/user-info/:id', slow: 50 });
    const giveUp = new AbortController();
    const cancelled = apiCall(me, { signal: giveUp.signal });
    giveUp.abort();
    expect(await cancelled).toEqual({ error: '已取消', status: 499 });
    expect(await apiCall(me, { signal: AbortSignal.timeout(5) })).toMatchObject({ status: 500 });
  });
});

const ONE = { isCostly: false, read: async () => ({ data: null, status: 200 }), find: () => undefined };
describe('ends a request without a response', () => {
  beforeEach(() => {
    vi.useFakeTimers();
  });
  it.each([
    ['a read', 30, () => apiCall('/chats')],
    ['a new chat', 30, () => sendChange('POST', '/chats', {}, 'bestEffort')],
    // Sooner, the next press could create a second one.
    ['a new chat of which there must be one', 120, () => sendChange('POST', '/chats', {}, ONE)],
    [
      'a change that is sent once more after 120 s,',
      150,
      () => sendChange('PATCH', '/chats/101', {}, 'repeatable'),
    ],
    ['one whose caller names its time', 300, () => apiCall('/chats/101', { timeoutMs: 300_000 })],
  ])('%s after %i seconds', async (_, seconds, send) => {
    service.faults.add({ path: '/*', slow: 3_600_000 });
    const settled = vi.fn<(result: unknown) => void>();
    void send().then(settled);
    await vi.advanceTimersByTimeAsync(seconds * 1000 - 1);
    expect(settled).not.toHaveBeenCalled();
    await vi.advanceTimersByTimeAsync(1);
    expect(settled).toHaveBeenCalledWith({ error: 'The request timed out', status: 500 });
  });

  it('after a login page, while it is checked whether that comes from a proxy', async () => {
    service.faults.add({ path: '/chats', status: 401, notJson: true });
    service.faults.add({ path: '/app-version', slow: 3_600_000 });
    const settled = vi.fn<(result: unknown) => void>();
    void apiCall('/chats').then(settled);
    await vi.advanceTimersByTimeAsync(30_000);
    expect(settled).toHaveBeenCalledWith({ error: 'The request timed out', status: 500 });
  });
});

const refuse = (more = {}) => service.faults.add({ path: '/user-info/:id', status: 401, ...more });
describe('a refused session', () => {
  it('is removed, and the handler runs once for all of its requests', async () => {
    refuse();
    const results = await Promise.all([apiCall(me), apiCall(me)]);
    expect(results.map(({ error }) => error)).toEqual(['认证失败', '认证失败']);
    expect(await token()).toBeUndefined();
    expect(onSessionLost).toHaveBeenCalledOnce();
  });

  it('does not end one that was stored meanwhile', async () => {
    refuse({ slow: 500 });
    const late = apiCall(me);
    await vi.waitFor(() => expect(service.requests).toHaveLength(1));
    service.signIn('admin');
    expect(await late).toMatchObject({ status: 401 });
    expect(await getGlobalAuthTokenStorage().getUserId()).toBe('u-admin');
    expect(onSessionLost).not.toHaveBeenCalled();
  });

  it('is not assumed when a proxy responds with its own login page', async () => {
    const removeProxy = service.faults.add({ path: '/*', status: 401, notJson: true });
    expect(await apiCall(me)).toMatchObject({ status: 500 });
    expect(await token()).toBeTruthy();
    expect(onSessionLost).not.toHaveBeenCalled();
    removeProxy();
    // Only signed-in requests get this page, so it does come from the service.
    refuse({ notJson: true });
    expect(await apiCall(me)).toMatchObject({ status: 401 });
    expect(onSessionLost).toHaveBeenCalledOnce();
  });

  it.each([
    ['a sign-in is being stored', () => setAuthSessionHydrating(true), {}],
    ['the caller brought its own token', () => {}, { token: 'mine' }],
    ['the endpoint is public', () => {}, { isPublic: true }],
  ])('is kept while %s', async (_, prepare, request) => {
    refuse();
    prepare();
    const result = await apiCall(me, request);
    expect(result).toEqual({ error: '认证失败', status: 401 });
    expect(await token()).toBeTruthy();
    expect(onSessionLost).not.toHaveBeenCalled();
  });

  it('is detected before sending when the token is damaged, and the token is never logged', async () => {
    localStorage.setItem('sw.auth.access_token', 'half a 令牌');
    expect(await apiCall(me)).toEqual({ error: 'Authentication required', status: 401 });
    expect(onSessionLost).toHaveBeenCalledOnce();
    expect(service.requests).toHaveLength(0);
    expect(log).not.toContain('half a');
  });
});

it('sends public calls without a session', async () => {
  localStorage.clear();
  const response = await sendChange('POST', '/event-tracking', { key: 'k' }, 'bestEffort', {
    isPublic: true,
  });
  expect(response).toMatchObject({ status: 200 });
});
