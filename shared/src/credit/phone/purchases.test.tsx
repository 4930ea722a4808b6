import { act, render, screen, waitFor } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, it, vi } from 'vitest';
import { testService } from '../../../../service/testing';
import { emitCrossPlatformEvent } from '@/platform/events';
import type { IosIapService } from '@/platform/phone-services';
import { ClientStores } from '@/testing/client-stores';
import { IosMemberPurchaseModal } from './IosMemberPurchaseModal';
import { IosPointsPurchaseModal } from './IosPointsPurchaseModal';
import { resolveMemberIosProductId, resolveMemberPurchaseMode, resolvePointsIosProductId } from './products';

const service = testService({ as: 'newcomer' });

it('resolves the product ids of the App Store', () => {
  expect(resolveMemberIosProductId('basic_monthly', ' ')).toBe('vostrel_basic_monthly_origin');
  expect(resolveMemberIosProductId('basic_monthly_discount', null)).toBeUndefined();
  expect(resolveMemberIosProductId('basic_monthly_discount', ' first_month ')).toBe('first_month');
  expect(resolvePointsIosProductId(' FIX  500 a ')).toBe('vostrel_points_fix_500_a');
  expect([resolveMemberPurchaseMode('basic_monthly_discount'), resolveMemberPurchaseMode('gift')]).toEqual([
    'subs',
    'in-app',
  ]);
});

const phone = () => {
  const purchase = vi.fn<IosIapService['purchaseMember']>(() => Promise.resolve());
  const appStore: IosIapService = {
    getLocalizedPrice: (productId, quantity = 1) => `${quantity} × ${productId}`,
    prefetchProducts() {},
    isPurchaseInFlight: false,
    subscribe: () => () => {},
    purchaseMember: purchase,
    purchasePoints: purchase,
  };
  return { appStore, purchase, onClose: vi.fn<() => void>(), onSuccess: vi.fn<() => void>() };
};
const sold = { id: 1, member_key: 'basic_yearly', member_type: 4, member_price: 500 };
const points = { package_code: 'FIX', package_price: 10, package_points: 100 };
const creditDone = () => act(() => emitCrossPlatformEvent('credit_done'));

it('ends the dialog only after its own purchase, and allows closing it after a timeout', async () => {
  vi.useFakeTimers({ shouldAdvanceTime: true, toFake: ['setTimeout', 'clearTimeout'] });
  const { purchase, ...props } = phone();
  render(<IosMemberPurchaseModal packageInfo={sold} {...props} />, { wrapper: ClientStores });
  const buy = await screen.findByRole('button', { name: '确认购买' });
  await userEvent.keyboard('{Escape}');
  expect(props.onClose).toHaveBeenCalledOnce();
  // Points were spent on an answer of the assistant.
  creditDone();
  expect(props.onSuccess).not.toHaveBeenCalled();

  await userEvent.click(buy);
  expect(purchase).toHaveBeenCalledWith(
    expect.objectContaining({ productId: 'vostrel_basic_yearly', purchaseMode: 'subs' }),
  );
  await userEvent.keyboard('{Escape}');
  expect(props.onClose).toHaveBeenCalledOnce();
  await act(() => vi.advanceTimersByTimeAsync(2 * 60_000));
  await userEvent.keyboard('{Escape}');
  expect(props.onClose).toHaveBeenCalledTimes(2);
  creditDone();
  expect(props.onSuccess).toHaveBeenCalledOnce();
});

it('blocks the purchase if the user has, or may have, a WeChat subscription', async () => {
  service.signIn('complete');
  const { purchase, ...props } = phone();
  const first = render(<IosMemberPurchaseModal packageInfo={sold} {...props} />, { wrapper: ClientStores });
  await screen.findByText(/你已在网页端开通微信自动续费订阅/);
  expect(screen.queryByText('确认购买')).toBeNull();
  first.unmount();

  service.signIn('newcomer');
  service.faults.add({ path: '/recharge/subscriptions/me', status: 500, times: 1 });
  render(<IosMemberPurchaseModal packageInfo={sold} {...props} />, { wrapper: ClientStores });
  const again = await screen.findByRole('button', { name: '重新检测' });
  await waitFor(() => expect(again).toHaveProperty('disabled', false));
  await userEvent.click(again);
  await screen.findByText('确认购买');
  expect(purchase).not.toHaveBeenCalled();
});

it('can retry a cancelled purchase, even if other points arrived meanwhile', async () => {
  const { purchase, ...props } = phone();
  let fail!: (reason: Error) => void;
  purchase.mockReturnValueOnce(new Promise((_, reject) => (fail = reject)));
  render(<IosPointsPurchaseModal packageInfo={points} count={0} {...props} />, { wrapper: ClientStores });
  await screen.findByText('1 × vostrel_points_fix');
  await userEvent.click(screen.getByText('确认购买'));
  creditDone();
  fail(new Error('cancelled'));
  await userEvent.click(await screen.findByText('确认购买'));
  expect(purchase).toHaveBeenCalledTimes(2);
  expect(props.onSuccess).not.toHaveBeenCalled();
  creditDone();
  expect(props.onSuccess).toHaveBeenCalledOnce();
});

it('sells nothing while a purchase of an earlier dialog is pending', async () => {
  const { appStore, onClose, onSuccess } = phone();
  const busy = { ...appStore, isPurchaseInFlight: true };
  const props = { packageInfo: points, count: 1, appStore: busy, onClose, onSuccess };
  render(<IosPointsPurchaseModal {...props} />, { wrapper: ClientStores });
  await screen.findByText('订单结算中，请稍候…');
  expect(screen.queryByText('确认购买')).toBeNull();
});
