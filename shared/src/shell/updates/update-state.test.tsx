import { act, renderHook, screen, waitFor } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { beforeEach, expect, it, vi } from 'vitest';
import { preventPageClose } from '@/platform/prevent-page-close';
import type { HostReply } from '@/platform/host-contract';
import { idleDesktopUpdate } from './update-state';
import { DesktopUpdateProvider, useDesktopUpdate } from './update-store';

type Listener = (event: unknown, payload: unknown) => void;
const listeners = new Map<string, Listener[]>();
const invoke = vi.fn<(channel: string) => Promise<HostReply>>();
const push = (channel: string, payload: unknown = {}) =>
  act(() => listeners.get(`app-update-${channel}`)?.forEach((listener) => listener({}, payload)));

beforeEach(() => {
  invoke.mockReset().mockResolvedValue({ ok: true });
  vi.stubGlobal('hostBridge', {
    invoke,
    on: (channel: string, listener: Listener) =>
      listeners.set(channel, [...(listeners.get(channel) ?? []), listener]),
    removeAllListeners: (channel: string) => listeners.delete(channel),
  });
});

const follow = async () => {
  const { result, unmount } = renderHook(() => useDesktopUpdate(), { wrapper: DesktopUpdateProvider });
  await waitFor(() => expect(result.current.installUpdate).not.toBe(idleDesktopUpdate.installUpdate));
  return { now: () => result.current, unmount };
};

it('follows the host from check to download to ready', async () => {
  const { now, unmount } = await follow();
  push('status', { type: 'checking' });
  expect(now().state).toBe('checking');
  push('status', { type: 'available' });
  push('progress', { percent: 40, total: 100 });
  expect(now()).toMatchObject({
    state: 'downloading',
    progress: { percent: 40, total: 100, transferred: 0 },
  });
  for (const nonsense of [null, [], 'x', { type: 'new' }, {}]) push('status', nonsense);
  push('progress', null);
  expect(now().state).toBe('downloading');
  push('status', { type: 'downloaded', version: '1.6.0' });
  expect(now()).toMatchObject({ shouldShowReadyDialog: true, readyVersion: '1.6.0', progress: null });
  push('status', { type: 'none' });
  expect(now()).toMatchObject({ state: 'idle', readyVersion: null });
  unmount();
  expect(listeners.size).toBe(0);
});

it.each<[string, () => Promise<HostReply>, string]>([
  [
    'rejects',
    async () => ({ ok: false, error: 'Error: net::ERR_NETWORK_CHANGED' }),
    '网络发生变化，自动更新被中断。请检查网络后再次点击“重试下载”，或前往官网下载安装包。',
  ],
  ['rejects without a reason', async () => ({ ok: false }), '更新失败'],
  [
    'rejects with the HTML page of a proxy',
    async () => ({ ok: false, error: 'Cannot parse update info, rawData: <html>\n<h1>Wi-Fi</h1>' }),
    '更新失败',
  ],
  ['does not answer', () => Promise.reject(new Error('read-only volume')), 'read-only volume'],
])('shows an error with a retry after an install that the host %s', async (_, reply, text) => {
  const { now } = await follow();
  document.body.append(document.createElement('webview'));
  push('status', { type: 'downloaded' });
  invoke.mockImplementationOnce(reply);
  const installing = now().installUpdate();
  expect(document.querySelector('webview')).toBeNull();
  await act(() => installing);
  expect(now()).toMatchObject({
    shouldShowErrorToast: true,
    shouldShowInstallingToast: false,
    error: text,
  });
  await act(() => now().retryUpdate());
  expect(now()).toMatchObject({ state: 'checking', error: null });
  expect(invoke).toHaveBeenLastCalledWith('app-update-check');
  push('status', { type: 'error' });
  act(() => now().dismissError());
  expect(now().shouldShowErrorToast).toBe(false);
});

it('shows a download that finished while the page was loading', async () => {
  const early: Record<string, unknown> = {
    'app-update-status': { type: 'downloaded', version: '1.6.0' },
    'app-update-progress': { percent: 100 },
  };
  Object.assign(window.hostBridge!, {
    on: (channel: string, listener: Listener) => channel in early && listener({}, early[channel]),
  });
  const { now } = await follow();
  expect(now()).toMatchObject({ state: 'ready', readyVersion: '1.6.0' });
});

it('shows the deferred install button until the install starts, even if the host starts it', async () => {
  const { now } = await follow();
  push('status', { type: 'downloaded' });
  await act(() => now().dismissReady());
  expect(now()).toMatchObject({ shouldShowReadyDialog: false, shouldShowDeferredInstallButton: true });
  expect(invoke).toHaveBeenLastCalledWith('app-update-defer-install');
  // After a reload, the host repeats the status.
  push('status', { type: 'downloaded', deferred: true });
  expect(now()).toMatchObject({ shouldShowReadyDialog: false, shouldShowDeferredInstallButton: true });
  push('preparing-install');
  expect(now()).toMatchObject({ shouldShowInstallingToast: true, shouldShowDeferredInstallButton: false });
  expect(invoke).toHaveBeenLastCalledWith('app-update-preparing-install-ack');
});

it('asks before an install interrupts unfinished work', async () => {
  const { now } = await follow();
  push('status', { type: 'downloaded' });
  const allowClose = preventPageClose();
  await act(() => now().installUpdate());
  await userEvent.click(screen.getByRole('button', { name: '留下' }));
  expect(now().shouldShowReadyDialog).toBe(true);
  expect(invoke).not.toHaveBeenCalled();
  await act(() => now().installUpdate());
  await userEvent.click(screen.getByRole('button', { name: '离开' }));
  expect(invoke).toHaveBeenCalledExactlyOnceWith('app-update-install');
  allowClose();
});

it('stays idle without a provider or a host', async () => {
  const { result } = renderHook(() => useDesktopUpdate());
  await result.current.installUpdate();
  expect(result.current.state).toBe('idle');
  vi.stubGlobal('hostBridge', undefined);
  const open = vi.spyOn(window, 'open').mockReturnValue(null);
  const { now } = await follow();
  await act(() => now().installUpdate());
  await act(() => now().retryUpdate());
  expect(now().state).toBe('idle');
  expect(open).toHaveBeenCalledOnce();
});
