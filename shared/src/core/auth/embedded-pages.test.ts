import { beforeEach, expect, it, vi } from 'vitest';
import { createAuthStore } from './auth-store';
import { assignPagesToUser } from './embedded-pages';

const session = (userId: string) => ({
  accessToken: `token-of-${userId}`,
  refreshToken: 'r',
  userId,
  expiresAt: new Date(Date.now() + 3_600_000),
});
const invoke = vi.fn<(...call: unknown[]) => Promise<{ success: boolean }>>();
const CLEARING = ['clear-webview-storage', 'persist:url-preview'];

async function startClient() {
  const auth = createAuthStore();
  await auth.read();
  return { ...auth.getState(), close: auth.start() };
}

beforeEach(() => {
  invoke.mockReset().mockResolvedValue({ success: true });
  vi.stubGlobal('hostBridge', { invoke, on() {}, removeAllListeners() {} });
  for (const level of ['error', 'info'] as const) vi.spyOn(console, level).mockReturnValue();
});

it('keeps the data of embedded pages after a restart, until the user signs out', async () => {
  const first = await startClient();
  await first.setAuthData(session('ann'));
  first.close();
  const second = await startClient();
  expect(await assignPagesToUser('ann')).toBe(true);
  expect(invoke).not.toHaveBeenCalled();
  await second.clearAuthData();
  await vi.waitFor(() => expect(invoke.mock.calls).toEqual([CLEARING]));
  second.close();
});

it('opens no page for the next user before the previous user’s data is cleared', async () => {
  await assignPagesToUser('ann');
  const client = await startClient();
  invoke.mockResolvedValue({ success: false });
  await client.setAuthData(session('bob'));
  await vi.waitFor(() => expect(invoke.mock.calls).toEqual([CLEARING]));
  expect(await assignPagesToUser('bob')).toBe(false);
  invoke.mockResolvedValue({ success: true });
  expect(await assignPagesToUser('bob')).toBe(true);
  expect(await assignPagesToUser('bob')).toBe(true);
  expect(invoke).toHaveBeenCalledTimes(3);
  client.close();
});
