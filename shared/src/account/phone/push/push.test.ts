import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { setNativeServices } from '@/platform/native-services';
import type { NativePushSdk } from '@/platform/phone-services';
import { Platform } from '@/platform/platform';
import { extractDeepLinkFromExtras } from './deep-link';
import { JPushService } from './jpush-service';

vi.hoisted(() => {
  document.head.innerHTML =
    '<script type="application/json" id="deployment">{"JPUSH_APP_KEY":"key"}</script>';
});

beforeEach(() => vi.useFakeTimers());
afterEach(() => {
  setNativeServices({});
  Platform.OS = 'web';
});

type Listener = (event: Record<string, unknown>) => void;
function phone({ id = '' } = {}) {
  const listeners: Listener[] = [];
  const known = { id };
  const sdk = {
    start: vi.fn(),
    getRegistrationID: () => Promise.resolve(known.id),
    onConnection() {},
    onNotification: (listener: Listener) => listeners.push(listener),
    onLocalNotification: (listener: Listener) => listeners.push(listener),
    onTagAliasResult() {},
    addLocalNotification: vi.fn(),
    setTags: vi.fn(),
  } as unknown as NativePushSdk;
  setNativeServices({ pushSdk: sdk });
  const report = (event: object) =>
    listeners.forEach((listener) => listener({ type: 'notificationOpened', ...event }));
  return { sdk, known, report };
}

const nested = (depth: number): object => (depth ? { extras: nested(depth - 1) } : { deepLink: 'x' });
it.each([
  [{ deep_link: ' chat/12 ' }, '/chat/12'],
  [{ deep_link: '/inbox' }, '/inbox'],
  [{ deepLink: 'https://a.cn/b' }, 'https://a.cn/b'],
  [{ extras: '{"deepLink":"chat/3"}' }, '/chat/3'],
  [{ deep_link: ' ', deepLink: '/no', n_extras: { deep_link: '/yes' } }, '/yes'],
  [{ extras: '{"deepLink"' }, null],
  ['["/chat"]', null],
  [nested(4), '/x'],
  [nested(5), null],
])('reads from %j the link %j', (extras, link) => expect(extractDeepLinkFromExtras(extras)).toBe(link));

it('opens the link of a notification once, even if it was opened before there was a handler', () => {
  Platform.OS = 'android';
  const { report } = phone();
  const push = new JPushService();
  push.init();
  report({ messageID: 1, deep_link: 'chat/1' });
  report({ messageID: 2, deep_link: 'chat/2' });
  const go = vi.fn<(link: string) => void>();
  push.setNotificationOpenHandler(go);
  report({ messageID: 3, deep_link: 'chat/3' });
  expect(go.mock.calls).toEqual([['/chat/2'], ['/chat/3']]);
});

it('waits for the registration id until the timeout', async () => {
  Platform.OS = 'android';
  const { known } = phone();
  const push = new JPushService();
  push.init();
  const late = push.waitForRegistrationID();
  const reported = push.waitForRegistrationID();
  push.notifyRegistrationId(' reported ');
  expect(await reported).toBe('reported');
  expect(await late).toBe('reported');

  const never = push.waitForRegistrationID();
  await vi.advanceTimersByTimeAsync(10_000);
  expect(await never).toBe('');
  const asked = push.waitForRegistrationID();
  known.id = 'asked';
  await vi.advanceTimersByTimeAsync(500);
  expect(await asked).toBe('asked');
});

it('does nothing on the desktop', async () => {
  const { sdk } = phone({ id: 'id' });
  const push = new JPushService();
  push.init();
  push.addLocalNotificationSimple('标题', '内容');
  push.setTags(['a']);
  expect([await push.getRegistrationID(), await push.waitForRegistrationID()]).toEqual(['', '']);
  expect(
    [sdk.start, sdk.addLocalNotification, sdk.setTags].some((call) => vi.mocked(call).mock.calls.length),
  ).toBe(false);
});
