/*
 * Runs the inbox with its real providers against a test service and a stubbed host bridge, and
 * checks notifications, polling and the message centre. The setup before each test clears the
 * shared mocks, installs the bridge and starts the router; a test then prepares the service's
 * messages or faults and calls `open`. What follows is read from the screen, from the mocks, from
 * the recorded requests and from the service's own messages.
 */
import { act, fireEvent, render, screen, waitFor, within } from '@testing-library/react';
import { beforeEach, describe, expect, test, vi } from 'vitest';
import { inbox } from '../../../../service/shell/seed';
import { testService } from '../../../../service/testing';
import { AuthProvider, useAuthStore } from '@/core/auth';
import { getGlobalStorageManager } from '@/core/storage';
import { OutreachProvider } from '@/outreach/store';
import { subscribeCrossPlatformEvent } from '@/platform/events';
import { STORAGE_KEYS } from '@/platform/storage-keys';
import { Toast } from '@/platform/toast';
import { NAVIGATION_ROUTES as ROUTES } from '@/routing/paths';
import { navigation } from '@/routing/navigation';
import { ProfileModalProvider } from '@/navigation/profile-modal';
import { startRouter } from '@/testing/start-router';
import { InboxProvider } from './store';
import { InboxWatch } from './InboxWatch';
import MessageCenterPage from './MessageCenterPage';

const service = testService({ as: 'complete' });
const notify = vi.fn(async (_request: { id: string; title: string; body?: string }) => ({ ok: true }));
/**
 * Set once the rendered code subscribes to the bridge, so a test can call it only after that.
 */
let click: (id: string) => void;
const unread = vi.fn();

beforeEach(() => {
  for (const level of ['error', 'info', 'log'] as const) vi.spyOn(console, level).mockReturnValue();
  notify.mockClear();
  unread.mockClear();
  vi.spyOn(navigator, 'userAgent', 'get').mockReturnValue('Electron/45.0');
  vi.stubGlobal('hostBridge', {
    // Only the notification channel reaches `notify`, whose answer a test can replace; other
    // channels resolve to undefined.
    invoke: async (channel: string, request: never) =>
      channel === 'app-show-notification' ? notify(request) : undefined,
    on: (_channel: string, listener: (event: unknown, payload: { id: string }) => void) => {
      // Keeps the latest listener, whatever its channel, and calls it with the payload as second
      // argument, after the event.
      click = (id) => listener(null, { id });
    },
    removeAllListeners: () => {},
  });
  startRouter(ROUTES.CHAT);
});

/**
 * Flips the flag in the auth store directly, so that a test can sign out in the middle of polling
 * without any request.
 */
const SignOut = () => {
  const auth = useAuthStore();
  return (
    <button type="button" onClick={() => auth.setState({ isAuthenticated: false })}>
      退出
    </button>
  );
};
/**
 * `replaceState` fires no hashchange event, so the address has to stand before the render. The
 * inbox provider sits inside the auth provider because it builds its store from the auth store.
 */
function open(address: string, screens = <InboxWatch onUnreadCountChange={unread} />) {
  window.history.replaceState(null, '', `#${address}`);
  return render(
    <AuthProvider>
      <SignOut />
      <OutreachProvider>
        <InboxProvider>
          <ProfileModalProvider>{screens}</ProfileModalProvider>
        </InboxProvider>
      </OutreachProvider>
    </AuthProvider>,
  );
}
/**
 * A refresh requests the unread and the read list, so two requests make one poll: four requests
 * count as 2.
 */
const pollCount = () => service.requests.filter(({ path }) => path === '/inbox/messages').length / 2;
/**
 * The service's own rows, not a copy: tests change them in place to prepare a case and read them
 * again to see what the app has marked.
 */
const messages = () => service.world.get(inbox);

describe('system notifications', () => {
  test('raises one notification per message, even if the service lists it again, and opens it on a click', async () => {
    // The first attempt to mark the message as notified fails, so the service lists it as
    // unnotified again with the next answer.
    service.faults.add({ path: '/inbox/messages/mark-notified', times: 1 });
    open('/chat');
    await waitFor(() => expect(notify).toHaveBeenCalledTimes(1));
    expect(notify.mock.calls[0]?.[0]).toMatchObject({ id: 'inbox-901', title: '客户回复了你的邮件' });
    // A change to the inbox route refreshes at once, which brings the second answer without a wait
    // of 15 seconds.
    act(() => navigation.navigate(ROUTES.INBOX));
    await waitFor(() => expect(messages()[0]?.notified).toBe(true));
    // The second answer led to a successful mark but to no second notification.
    expect(notify).toHaveBeenCalledTimes(1);

    act(() => click('inbox-901'));
    expect(window.location.hash).toContain('company_name=Casa%20Brillante%20S.L.');
    await waitFor(() => expect(messages()[0]?.is_read).toBe(true));
  });

  test('raises a notification again if the system has rejected it', async () => {
    for (const message of messages().slice(0, 3)) message.notified = false;
    // Answers go by order of call: the first message is accepted, the second refused, and the
    // third gets the mock's default, which accepts. Hence true, false, true below.
    notify.mockResolvedValueOnce({ ok: true }).mockResolvedValueOnce({ ok: false });
    open('/chat');
    await waitFor(() =>
      expect(
        messages()
          .map(({ notified }) => notified)
          .slice(0, 3),
      ).toEqual([true, false, true]),
    );
    act(() => navigation.navigate(ROUTES.INBOX));
    await waitFor(() => expect(messages()[1]?.notified).toBe(true));
    // The first round raises all three in order; the second raises only 902, the one that was
    // refused.
    expect(notify.mock.calls.map(([{ id }]) => id)).toEqual([
      'inbox-901',
      'inbox-902',
      'inbox-903',
      'inbox-902',
    ]);
  });

  test('raises notifications despite malformed messages', async () => {
    // The null entry is skipped, the number 2026 becomes a text title, and an object as event key
    // does no harm, so two notifications remain of three entries.
    const unnotified_items = [null, { id: 5, title: 2026, event_key: {} }, { id: 6, title: '客户回复了' }];
    service.faults.add({ path: '/inbox/messages', body: { data: { items: [null], unnotified_items } } });
    open('/chat');
    await waitFor(() =>
      expect(notify.mock.calls.map(([{ title }]) => title)).toEqual(['2026', '客户回复了']),
    );
  });

  test('raises no notifications while they are off, and marks the messages as notified', async () => {
    await getGlobalStorageManager().set(STORAGE_KEYS.APP.MESSAGE_NOTIFICATION_ENABLED, false);
    open('/chat');
    // The mark shows that the message has been dealt with; only after it does the absence of a
    // notification mean anything.
    await waitFor(() => expect(messages()[0]?.notified).toBe(true));
    expect(notify).not.toHaveBeenCalled();
  });

  test('raises and marks nothing while another account is viewed, but says so', async () => {
    const toast = vi.spyOn(Toast, 'show');
    const expiresAt = new Date(Date.now() + 60_000).toISOString();
    // The session is for another user and stays valid for a minute, longer than the test needs. It
    // has to be stored before the providers mount.
    const session = { token: localStorage.getItem('sw.auth.access_token'), userId: 'viewed', expiresAt };
    sessionStorage.setItem('vostrel.view_session', JSON.stringify(session));
    open(
      '/inbox',
      <>
        <InboxWatch onUnreadCountChange={unread} />
        <MessageCenterPage />
      </>,
    );
    fireEvent.click(await screen.findByText('全部标记为已读'));
    await waitFor(() => expect(toast.mock.calls[0]?.[0].text1).toBe('会话只读，无法完成该操作'));
    expect(notify).not.toHaveBeenCalled();
    // No POST at all: neither the press on the button nor the handling of unnotified messages has
    // reached the service.
    expect(service.requests.filter(({ method }) => method === 'POST')).toEqual([]);
  });
});

/**
 * Moves the replaced interval timers, then waits 50 real milliseconds so that the answers to the
 * polls can arrive and render.
 */
const advanceBy = async (ms: number) => {
  await act(() => vi.advanceTimersByTimeAsync(ms));
  await act(() => new Promise((resolve) => setTimeout(resolve, 50)));
};
/** `waitFor` needs the replaced timers, and `vi.waitFor` would advance them. */
async function eventually(check: () => void): Promise<void> {
  try {
    check();
  } catch {
    // Tries again every 10 real milliseconds without a limit of its own; a check that never holds
    // ends with the time limit of the test.
    await act(() => new Promise((resolve) => setTimeout(resolve, 10)));
    await eventually(check);
  }
}
test('polls every 15 seconds, every 5 in the message centre, never while signed out', async () => {
  // Only the interval functions are replaced. `setTimeout` stays real, and both helpers above
  // depend on that.
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] });
  const poolChanged = vi.fn();
  const subscription = subscribeCrossPlatformEvent('outreach:refreshPool', poolChanged);
  const customersChanged = vi.fn();
  const customers = subscribeCrossPlatformEvent('customer:refreshCompanies', customersChanged);
  open('/chat');
  await eventually(() => expect(unread).toHaveBeenLastCalledWith(7));
  expect(pollCount()).toBe(1);
  await advanceBy(14_000);
  expect(pollCount()).toBe(1);
  // The first answer has nothing to be compared with, so its seven messages are not news.
  expect(poolChanged).not.toHaveBeenCalled();
  const [first] = messages();
  // Two new ids make 9 unread of 7. The second has the event key that makes customers reload; the
  // copy keeps the key of the first message.
  if (first) messages().push({ ...first, id: 990 }, { ...first, id: 991, event_key: 'background_check' });
  // Completes the 15 seconds: 14,000 + 1,000.
  await advanceBy(1000);
  await eventually(() => expect(unread).toHaveBeenLastCalledWith(9));
  expect(pollCount()).toBe(2);
  await eventually(() => expect(customersChanged).toHaveBeenCalledTimes(1));
  // One event per answer, however many of its messages are new.
  expect(poolChanged).toHaveBeenCalledTimes(1);
  customers.remove();

  // Entering the inbox polls at once, which is the third poll, and starts the interval of 5
  // seconds, which brings the fourth.
  await act(async () => navigation.navigate(ROUTES.INBOX));
  await eventually(() => expect(pollCount()).toBe(3));
  await advanceBy(5000);
  await eventually(() => expect(pollCount()).toBe(4));
  fireEvent.click(screen.getByText('退出'));
  // Long enough for twelve polls at the short interval, so an unchanged count shows that the timer
  // is gone.
  await advanceBy(60_000);
  expect(pollCount()).toBe(4);
  expect(unread).toHaveBeenLastCalledWith(0);
  expect(poolChanged).toHaveBeenCalledTimes(1);
  subscription.remove();
});

/**
 * Finds a message by its title and limits further queries to its list item, since the button texts
 * recur on other cards. The title must be unique on the screen.
 */
const card = async (title: string) => within((await screen.findByText(title)).closest('li') as HTMLElement);

describe('the message centre', () => {
  test('says that there are more messages than it lists', async () => {
    const [first] = messages();
    // The ids must differ because cards are keyed by them. With 60 more unread messages the total
    // exceeds the 50 that one request lists, and that difference brings up the notice.
    for (let n = 0; n < 60; n += 1) messages().push({ ...first!, id: 5000 + n, notified: true });
    open(ROUTES.INBOX, <MessageCenterPage />);
    await screen.findByText('这里只列出最近 50 条，标为已读后会列出更早的');
  });

  test('shows the content of each message, and moves read messages to their tab', async () => {
    open('/inbox', <MessageCenterPage />);
    const reply = await card('客户回复了你的邮件');
    // The company is above the text, so the text does not repeat it.
    expect(reply.getByText('Casa Brillante S.L.')).toBeTruthy();
    expect(reply.getByText(/^Marisol Vega 想了解/)).toBeTruthy();
    expect(await reply.findByText('Luna')).toBeTruthy();
    const filled = await card('跟进池新增 3 家客户');
    expect(filled.getByText('有联系人').nextSibling?.textContent).toBe('3家');
    expect(filled.queryByText(/目标画像/)).toBeNull();
    expect((await card('有客户需要你亲自跟进')).getByText('去审批')).toBeTruthy();

    fireEvent.click(reply.getByText('标记为已读'));
    // One of seven has been marked, so the tab counts 6.
    await screen.findByRole('tab', { name: '未读通知6' });
    expect(screen.queryByText('客户回复了你的邮件')).toBeNull();
    fireEvent.click(screen.getByText('全部标记为已读'));
    await screen.findByText('暂无未读通知');
    expect(screen.queryByText('全部标记为已读')).toBeNull();
    // The seven messages marked here join the four that were read before, which makes 11.
    fireEvent.click(screen.getByRole('tab', { name: '已读通知11' }));
    expect((await card('开发信已发送')).queryByText('查看详情')).toBeNull();
    // It is read, so it has no button to mark it, and it leads to no page, so it has none to open
    // it either.
    expect((await card('服务升级完成')).queryByRole('button')).toBeNull();
  });

  test('keeps the messages after a failed load and shows the error', async () => {
    open('/inbox', <MessageCenterPage />);
    await card('客户回复了你的邮件');
    // The pattern covers marking as well as listing, and the fault stays until it is removed. So
    // the press below fails, and so does the refresh that follows it.
    const removeFault = service.faults.add({ path: '/inbox/*' });
    fireEvent.click(screen.getByText('全部标记为已读'));
    const failure = await screen.findByRole('alert');
    expect(failure.textContent).toContain('加载消息失败');
    await card('客户回复了你的邮件');
    removeFault();
    fireEvent.click(within(failure).getByText('重试'));
    // Checked without waiting: the button has to be busy directly after the press.
    expect(within(failure).getByText('重试').getAttribute('aria-busy')).toBe('true');
    await waitFor(() => expect(screen.queryByRole('alert')).toBeNull());
  });
});
