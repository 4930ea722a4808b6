import { act, render, screen, waitFor } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { beforeEach, expect, it, vi } from 'vitest';
import { useCreditContext } from '@/credit/store';
import { registerOverlay } from '@/design/overlay/overlay-stack';
import { suspendAutoOpen } from '@/platform/auto-open';
import { Toast, ToastComponent } from '@/platform/toast';
import { useNavigationUIContext } from '@/routing/navigation-ui';
import { ClientStores } from '@/testing/client-stores';
import { startRouter } from '@/testing/start-router';
import { navigation } from '@/routing/navigation';
import { testService } from '../../../../../service/testing';
import { MemberGiftClaimModal } from './MemberGiftClaimModal';

const service = testService();
beforeEach(() => {
  startRouter('/chat');
  for (const level of ['error', 'info', 'warn'] as const) vi.spyOn(console, level).mockReturnValue();
});

function Around() {
  const credit = useCreditContext((state) => state.credit);
  const turn = useNavigationUIContext((state) => state.autoPopupActive);
  return (
    <>
      <output>{`${credit} ${turn}`}</output>
      <ToastComponent />
    </>
  );
}
function draw(account: Parameters<typeof service.signIn>[0]): void {
  service.signIn(account);
  render(
    <>
      <Around />
      <MemberGiftClaimModal enabled />
    </>,
    { wrapper: ClientStores },
  );
}
const around = () => screen.getByRole('status', { hidden: true, name: '' }).textContent;
const claims = () => service.sent('POST /member-claim').length;

it.each([
  ['nopoints', '关闭', '会员礼包已到账：300小鱼干', '/chat'],
  ['expired', '立刻开启数字员工', '会员礼包已到账', '/outreach'],
  ['quota', '立刻开启数字员工', '礼包已被领完', '/outreach'],
] as const)('%s claims the gift once by "%s" and sees: %s', async (account, button, text, route) => {
  draw(account);
  await userEvent.click(await screen.findByRole('button', { name: button }));
  expect(await screen.findByText(text)).toBeTruthy();
  expect(screen.queryByRole('dialog')).toBeNull();
  expect([claims(), navigation.getCurrentRoute()]).toEqual([1, route]);
  if (account === 'nopoints') await waitFor(() => expect(around()).toBe('300 null'));
});

it('reports a claimed gift although the response was lost', async () => {
  service.faults.add({ path: '/member-claim', method: 'POST', cutAfter: 0, times: 1 });
  draw('nopoints');
  await userEvent.click(await screen.findByRole('button', { name: '关闭' }));
  expect(await screen.findByText('会员礼包已到账')).toBeTruthy();
  await waitFor(() => expect(around()).toBe('300 null'));
});

it('offers the gift again when the connection is back, and can retry claiming it', async () => {
  service.faults.add({ path: '/member-claim/status', status: 503, times: 1 });
  draw('nopoints');
  await waitFor(() => expect(service.sent('GET /member-claim/status')).toHaveLength(1));
  await waitFor(() => expect(around()).toContain('null'));
  act(() => void window.dispatchEvent(new Event('online')));
  const heal = service.faults.add({ path: '/member-claim', method: 'POST', status: 503 });
  await userEvent.click(await screen.findByRole('button', { name: '关闭' }));
  expect(await screen.findByText('服务暂时不可用')).toBeTruthy();
  heal();
  act(() => Toast.getState().message?.props?.action?.onPress());
  expect(await screen.findByText('会员礼包已到账：300小鱼干')).toBeTruthy();
});

it('shows an error message that the service sends in the place of the gift', async () => {
  const body = { data: '活动已经结束' };
  service.faults.add({ path: '/member-claim', method: 'POST', status: 400, body, times: 1 });
  draw('nopoints');
  await userEvent.click(await screen.findByRole('button', { name: '关闭' }));
  expect(await screen.findByText('活动已经结束')).toBeTruthy();
});

it.each([
  ['another dialog', () => registerOverlay({ kind: 'dialog', order: 0, onEscape: undefined })],
  ['a chat in which the user has asked something', suspendAutoOpen],
  [
    'a text box in use',
    () => {
      const field = document.createElement('textarea');
      document.body.append(field);
      field.value = '德国';
      field.focus();
      return () => {
        field.blur();
        field.remove();
      };
    },
  ],
])('does not open over %s', async (_, occupy) => {
  const leave = occupy();
  draw('nopoints');
  await waitFor(() => expect(service.sent('GET /member-claim/status')).toHaveLength(1));
  await waitFor(() => expect(around()).toContain('member_gift'));
  expect(screen.queryByRole('dialog')).toBeNull();
  act(leave);
  expect(await screen.findByRole('dialog')).toBeTruthy();
});

it('delays other automatic dialogs while the request is pending, but not longer than the limit', async () => {
  vi.useFakeTimers({ shouldAdvanceTime: true });
  service.faults.add({ path: '/member-claim/status', slow: 7000 });
  draw('nopoints');
  await waitFor(() => expect(around()).toContain('member_gift'));
  await act(() => vi.advanceTimersByTimeAsync(5000));
  expect(around()).toContain('null');
  await act(() => vi.advanceTimersByTimeAsync(3000));
  expect(await screen.findByRole('dialog')).toBeTruthy();
});
