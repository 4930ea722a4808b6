import { beforeEach, expect, it, vi } from 'vitest';
import type { HostBridge, HostReply } from '../host-contract';
import {
  onEarlierNotificationClick,
  notificationClickHandlers,
  showBrowserNotification,
} from './show-notification';

const invoke = vi.fn<(...call: unknown[]) => Promise<HostReply>>();
const listeners: ((event: unknown, payload: unknown) => void)[] = [];
const click = (payload: unknown) => listeners.forEach((listener) => listener({}, payload));
const bridge = {
  invoke,
  on: (_channel: string, listener: (event: unknown, payload: unknown) => void) => listeners.push(listener),
  removeAllListeners() {},
} as unknown as HostBridge;
const seen = vi.spyOn(document, 'visibilityState', 'get');

beforeEach(() => {
  seen.mockReturnValue('hidden');
  invoke.mockReset().mockResolvedValue({ ok: true });
  vi.spyOn(window, 'focus').mockReturnValue();
});

const inHost = () => {
  vi.stubGlobal('hostBridge', bridge);
  vi.spyOn(navigator, 'userAgent', 'get').mockReturnValue('Chrome/150 Electron/45.0');
};

it('uses the host, runs only the latest click handler of a tag, and reports clicks from earlier pages by id', async () => {
  inHost();
  const [first, second] = [vi.fn<() => void>(), vi.fn<() => void>()];
  await showBrowserNotification({ title: 'Acme', body: '您好', tag: 'chat-1', onClick: first });
  expect(await showBrowserNotification({ title: 'Acme', tag: 'chat-1', onClick: second })).toBe(true);
  expect(invoke).toHaveBeenCalledWith('app-show-notification', { id: 'chat-1', title: 'Acme', body: '您好' });
  for (const payload of [{ id: 'chat-1' }, { id: 'chat-1' }, { id: 'other' }, undefined]) click(payload);
  expect([first.mock.calls.length, second.mock.calls.length]).toEqual([0, 1]);
  expect(listeners).toHaveLength(1);

  const earlier = vi.fn<(id: string) => void>();
  onEarlierNotificationClick(earlier);
  for (const payload of [{ id: 'chat-7' }, undefined]) click(payload);
  expect(earlier.mock.calls).toEqual([['chat-7']]);
});

it('shows nothing while the page is visible by default, and removes click handlers after a failure', async () => {
  inHost();
  seen.mockReturnValue('visible');
  expect(await showBrowserNotification({ title: 'a' })).toBe(false);
  expect(invoke).not.toHaveBeenCalled();
  const loud = { title: 'a', onlyWhenHidden: false, onClick: () => {} };
  expect(await showBrowserNotification(loud)).toBe(true);
  notificationClickHandlers.clear();
  invoke.mockResolvedValueOnce({ ok: false, error: 'unsupported' });
  expect(await showBrowserNotification(loud)).toBe(false);
  vi.spyOn(console, 'warn').mockReturnValue();
  invoke.mockRejectedValueOnce(new Error('gone'));
  expect(await showBrowserNotification(loud)).toBe(false);
  expect(notificationClickHandlers.size).toBe(0);
});

it('requests permission in a browser, and shows title and text as two lines', async () => {
  vi.spyOn(navigator, 'userAgent', 'get').mockReturnValue('Chrome/150');
  const shown = vi.fn<(title: string, options: NotificationOptions) => void>();
  class FakeNotification extends EventTarget {
    static permission = 'default';
    static requestPermission = vi
      .fn<() => Promise<string>>()
      .mockResolvedValueOnce('denied')
      .mockResolvedValue('granted');
    constructor(title: string, options: NotificationOptions) {
      super();
      shown(title, options);
    }
  }
  vi.stubGlobal('Notification', FakeNotification);
  expect(await showBrowserNotification({ title: 'Acme', body: '您好' })).toBe(false);
  expect(await showBrowserNotification({ title: 'Acme', body: '您好' })).toBe(true);
  expect(shown.mock.calls).toEqual([['澜策', { body: 'Acme\n您好' }]]);
});
