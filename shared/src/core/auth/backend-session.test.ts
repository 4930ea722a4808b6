import { beforeEach, expect, it } from 'vitest';
import { testService } from '../../../../service/testing';
import { apiCall } from '../http/api-call';
import type { AuthData } from '../session/auth-data';
import { getGlobalAuthTokenStorage } from '../session/global-token-store';
import { refreshAuthDataIfExpiring } from './backend-session';

const service = testService({ as: 'complete' });
let data: AuthData;
beforeEach(async () => {
  data = (await getGlobalAuthTokenStorage().getAllAuthData())!;
});
const in_ = (seconds: number): AuthData => ({ ...data, expiresAt: new Date(Date.now() + seconds * 1000) });

it('renews a session only shortly before its expiry', async () => {
  const lasting = in_(120);
  expect(await refreshAuthDataIfExpiring(lasting)).toBe(lasting);
  expect(service.requests).toHaveLength(0);
  const renewed = await refreshAuthDataIfExpiring(in_(30));
  expect(renewed).toMatchObject({ userId: 'u-complete' });
  expect(renewed?.accessToken).not.toBe(data.accessToken);
  // Requests sent while the new session is being stored still use the old token.
  expect(await apiCall('/user-info/u-complete')).toMatchObject({ status: 200 });
});

it('keeps an expired session while the service is unreachable', async () => {
  service.faults.add({ path: '/*', offline: true });
  const over = in_(-1);
  expect(await refreshAuthDataIfExpiring(over)).toBe(over);
});
