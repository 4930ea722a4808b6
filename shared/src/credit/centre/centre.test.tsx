import { act, render, screen, waitFor, within } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, it, vi } from 'vitest';
import { accountOf } from '../../../../service/account/seed';
import { HOUR, MINUTE, SECOND } from '../../../../service/core/clock';
import { completeOrder, orders } from '../../../../service/credit/orders';
import { testService } from '../../../../service/testing';
import { Toast } from '@/platform/toast';
import { navigation } from '@/routing/navigation';
import { NAVIGATION_ROUTES } from '@/routing/paths';
import { ClientStores } from '@/testing/client-stores';
import { startRouter } from '@/testing/start-router';
import { press } from '@/testing/user';
import { MembershipPromoBubble } from '../promo/MembershipPromoBubble';
import { useCreditContext } from '../store';
import { CreditModal } from './CreditModal';

const service = testService({ as: 'newcomer' });
const simulateTime = () =>
  vi.useFakeTimers({
    shouldAdvanceTime: true,
    toFake: ['setTimeout', 'clearTimeout', 'setInterval', 'clearInterval'],
  });

const account = () => screen.getByRole('region', { name: '我的会员' }).textContent;
const plan = (name: string) => screen.findByRole('region', { name });

it('ends the discount of the first month everywhere on time, without a reload', async () => {
  vi.useFakeTimers({ shouldAdvanceTime: true, toFake: ['Date', 'setTimeout', 'clearTimeout'] });
  const created = Date.now() - 25 * HOUR + 5 * MINUTE;
  accountOf(service.world, 'u-newcomer').created_at = new Date(created).toISOString();
  const dismiss = vi.fn();
  render(
    <>
      <MembershipPromoBubble onPressCta={vi.fn()} onDismiss={dismiss} />
      <CreditModal />
    </>,
    { wrapper: ClientStores },
  );
  expect((await plan('基础会员')).textContent).toContain('¥ 39/月¥58/月券立省 ¥ 19.0');
  expect((await plan('专享特惠券')).textContent).toMatch(/首月会员 39元 起，低至 6.8折！优惠即将失效000[45]/);
  expect(dismiss).not.toHaveBeenCalled();
  await act(() => vi.advanceTimersByTimeAsync(5 * MINUTE));
  expect((await plan('基础会员')).textContent).toContain('¥ 58/月');
  expect(screen.queryByRole('region', { name: '专享特惠券' })).toBeNull();
  expect(dismiss).toHaveBeenCalled();
});

it('offers a retry if plans fail to load, and shows no plan without a price', async () => {
  service.faults.add({ path: '/recharge/member/packages/purchasable', status: 500, times: 1 });
  render(<CreditModal />, { wrapper: ClientStores });
  await screen.findByText('会员套餐加载失败');
  expect(screen.queryByText('立即抢购')).toBeNull();
  await userEvent.click(screen.getByText('重试'));
  await plan('基础会员');
});

it('hides packages without a code or price, but still sells the others', async () => {
  service.signIn('complete');
  const data = [
    { package_code: null, package_price: 50, package_points: 500 },
    { package_code: 'A', package_price: null, package_points: 500 },
    { package_code: 'B', package_price: '98', package_points: '1000' },
  ];
  service.faults.add({ path: '/recharge/packages', body: { data } });
  const packages = [
    null,
    { member_key: null, member_price: 1 },
    { member_key: 'basic_monthly', member_price: null },
    { member_key: 'standard_monthly', member_price: '299', member_points: '2000' },
  ];
  service.faults.add({ path: '/recharge/member/packages/purchasable', body: { data: { packages } } });
  render(<CreditModal />, { wrapper: ClientStores });
  expect((await plan('标准会员')).textContent).toMatch(/¥299\/月.*2,000 小鱼干/);
  expect(screen.queryByRole('region', { name: '基础会员' })).toBeNull();
  expect((await plan('加量包')).textContent).toContain('¥ 98 /1,000');
});

const buy = async (name: string) => {
  await userEvent.click((await plan(name)).querySelector('button')!);
  await userEvent.click(await screen.findByText('同意并支付'));
};

it('sells a renewing month after an expired membership, but a single month below the current tier', async () => {
  service.signIn('expired');
  const first = render(<CreditModal />, { wrapper: ClientStores });
  await buy('基础会员');
  await waitFor(() =>
    expect(service.sent('POST /recharge/subscriptions/wechat/contract-order')).toEqual([
      { member_key: 'basic_monthly' },
    ]),
  );
  first.unmount();
  service.signIn('unlimited');
  render(<CreditModal />, { wrapper: ClientStores });
  await buy('标准会员');
  await userEvent.click(screen.getByRole('radio', { name: '微信支付' }));
  await waitFor(() =>
    expect(service.sent('POST /recharge/member/subscribe/pay')).toEqual([
      { member_key: 'standard_monthly', pay_type: 'alipay' },
      { member_key: 'standard_monthly', pay_type: 'wechat' },
    ]),
  );
  expect(await screen.findByText(/^本单为单期购买，不会自动续费/)).toBeTruthy();
});

it('orders the displayed number of extra points, and closes the payment once they are paid, even before they arrive', async () => {
  simulateTime();
  service.signIn('complete');
  render(<CreditModal />, { wrapper: ClientStores });
  await press('增加');
  await press(/去支付$/);
  await press('同意并支付');
  await waitFor(() => expect(service.sent('POST /recharge/package/pay')).toMatchObject([{ count: 2 }]));
  await screen.findByText(/扫码完成支付/);
  const before = account();
  const order = service.world.get(orders).at(-1)!;
  order.status = 'success';
  await act(() => vi.advanceTimersByTimeAsync(3000));
  await waitFor(() => expect(screen.queryByText(/扫码完成支付/)).toBeNull());
  expect(Toast.getState().message?.text1).toBe('支付成功');
  await act(() => vi.advanceTimersByTimeAsync(3000));
  expect(account()).toBe(before);
  order.status = 'pending';
  completeOrder(service.world, order.no, true);
  await act(() => vi.advanceTimersByTimeAsync(15_000));
  await waitFor(() => expect(account()).not.toBe(before));
});

it('shows the result of a paid membership until it is confirmed', async () => {
  simulateTime();
  render(<CreditModal />, { wrapper: ClientStores });
  await buy('基础会员');
  await screen.findByText('请使用微信扫码完成支付');
  const timelines = () => service.sent('GET /recharge/member/entitlements/timeline').length;
  const before = timelines();
  service.clock.advance(13 * SECOND);
  await act(() => vi.advanceTimersByTimeAsync(3000));
  const result = within(await screen.findByRole('dialog', { name: '支付成功' }));
  expect(result.getByText('小鱼干 +1,000 已到账。')).toBeTruthy();
  await waitFor(() => expect(timelines()).toBeGreaterThan(before));
  await press('确定');
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull());
});

it('on phones, sells the selected plan', async () => {
  const isPhone = { matches: true, addEventListener() {}, removeEventListener() {} };
  vi.stubGlobal('matchMedia', () => isPhone);
  render(<CreditModal />, { wrapper: ClientStores });
  await userEvent.click(await screen.findByRole('radio', { name: /^标准会员/ }));
  await press(/立即体验/);
  await press('同意并支付');
  await waitFor(() =>
    expect(service.sent('POST /recharge/subscriptions/wechat/contract-order')).toEqual([
      { member_key: expect.stringMatching(/^standard_monthly/) },
    ]),
  );
});

it('does not sell a lower tier while an App Store subscription renews the current one', async () => {
  service.signIn('complete');
  service.faults.add({ path: '/recharge/subscriptions/ios/me', body: { data: { status: 'ACTIVE' } } });
  render(<CreditModal />, { wrapper: ClientStores });
  const basic = within(await plan('基础会员'));
  const button = await basic.findByRole<HTMLButtonElement>('button', { name: /请先取消 iOS 订阅/ });
  expect(button.disabled).toBe(true);
});

it('continues the payment when the user returns from the agreement', async () => {
  vi.spyOn(console, 'warn').mockReturnValue();
  startRouter('/chat');
  const { rerender } = render(<CreditModal />, { wrapper: ClientStores });
  const choose = async () => userEvent.click((await plan('基础会员')).querySelector('button')!);
  const leaveAgreementFor = async (path: string) => {
    await userEvent.click(await screen.findByRole('button', { name: /付费服务协议/ }));
    expect(navigation.isCurrentRoute(NAVIGATION_ROUTES.PAID_AGGREMENT)).toBe(true);
    rerender(<p />);
    act(() => navigation.navigate(path));
    rerender(<CreditModal />);
  };
  await choose();
  await leaveAgreementFor('/chat');
  expect(await screen.findByText('同意并支付')).toBeTruthy();

  await leaveAgreementFor('/customer');
  await plan('基础会员');
  expect(screen.queryByText('同意并支付')).toBeNull();

  await choose();
  await leaveAgreementFor('/customer');
  expect(await screen.findByText('同意并支付')).toBeTruthy();
});

it('can cancel a monthly renewal while prices fail to load', async () => {
  service.signIn('complete');
  service.faults.add({ path: '/recharge/member/packages/purchasable', status: 503 });
  render(<CreditModal />, { wrapper: ClientStores });
  await userEvent.click(await screen.findByRole('button', { name: /订阅管理/ }));
  await userEvent.click(await screen.findByText('取消订阅'));
  await userEvent.click(await screen.findByText('确认取消'));
  await waitFor(() => expect(service.sent('POST /recharge/subscriptions/wechat/terminate')).toHaveLength(1));
});

const Points = () => <output>{useCreditContext(({ credit }) => credit)}</output>;

it('shows points that are paid after leaving the membership centre, and confirms the payment there once', async () => {
  simulateTime();
  const notice = vi.spyOn(Toast, 'show');
  const both = [<Points key="points" />, <CreditModal key="centre" />];
  const { rerender } = render(both, { wrapper: ClientStores });
  await buy('基础会员');
  await screen.findByText('请使用微信扫码完成支付');
  await press('关闭弹窗');
  rerender([<Points key="points" />]);
  await act(() => vi.advanceTimersByTimeAsync(1000));
  expect(screen.getByRole('status').textContent).toBe('50');
  service.clock.advance(13 * SECOND);
  await act(() => vi.advanceTimersByTimeAsync(15_000));
  await waitFor(() => expect(screen.getByRole('status').textContent).toBe('1050'));
  expect(notice).not.toHaveBeenCalled();
  rerender(both);
  await act(() => vi.advanceTimersByTimeAsync(10_000));
  await waitFor(() => expect(notice).toHaveBeenCalled());
  expect(notice.mock.calls.map(([{ text1 }]) => text1)).toEqual(['刚才的订单已支付成功']);
});
