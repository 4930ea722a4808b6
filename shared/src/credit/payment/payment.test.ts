import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { orderOf, completeOrder } from '../../../../service/credit/orders';
import { HOUR } from '../../../../service/core/clock';
import { testService } from '../../../../service/testing';
import { createOrder, type PaymentOrder, type Purchase } from './api';
import { createPayment } from './create-payment';
import { paymentTips, renewalTips } from './texts';

const service = testService({ as: 'newcomer' });
const POINTS: Purchase = { kind: 'points', packageCode: 'POINTS_500', count: 1 };
const MORE: Purchase = { kind: 'points', packageCode: 'POINTS_3000', count: 1 };

const tell = { onPaid: vi.fn(), onSuccess: vi.fn(), onError: vi.fn(), onPaidUnseen: vi.fn() };
let payment = createPayment(tell);
beforeEach(() => {
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] });
  vi.clearAllMocks();
  payment = createPayment(tell);
});
afterEach(() => {
  payment.stop();
  vi.useRealTimers();
});

const code = () => payment.store.getState().code;
/** The order whose code is shown, as the service keeps it. */
async function shown() {
  await expect.poll(code).toBeTruthy();
  return orderOf(service.world, code()!.split('/').at(-1));
}
const pass = () => vi.advanceTimersByTimeAsync(3000);

it('shows only the code of the wanted purchase and pay type, whatever is answered late', async () => {
  service.faults.add({ path: '/recharge/package/pay', slow: 50, times: 1 });
  payment.open(POINTS);
  payment.agree();
  payment.payWith('wechat');
  const first = await shown();
  expect(first.pay_type).toBe('wechat');
  payment.payWith('alipay');
  expect((await shown()).pay_type).toBe('alipay');
  payment.payWith('wechat');
  expect(await shown()).toBe(first);
  payment.open(null);
  payment.open(MORE);
  expect(code()).toBeNull();
  expect(await shown()).toMatchObject({ amount: 288, pay_type: 'wechat' });
});

it('notices when a code is paid that is no longer shown, in this opening or an earlier one', async () => {
  payment.open(POINTS);
  payment.agree();
  const earlier = await shown();
  payment.open(null);
  payment.open(MORE);
  const replaced = await shown();
  payment.payWith('wechat');
  await expect.poll(async () => (await shown()).pay_type).toBe('wechat');
  completeOrder(service.world, earlier.no, true);
  await pass();
  await expect.poll(() => tell.onPaidUnseen.mock.calls.length).toBe(1);
  completeOrder(service.world, replaced.no, true);
  await pass();
  await expect.poll(() => tell.onSuccess.mock.calls.length).toBe(1);
  expect(tell.onPaid).toHaveBeenCalledTimes(2);
  expect(tell.onError).not.toHaveBeenCalled();
});

it('codes that were left long ago cost little, and are still noticed when they are paid', async () => {
  payment.open(POINTS);
  payment.agree();
  const left = await shown();
  payment.open(null);
  const before = service.sent('GET /recharge/status').length;
  await vi.advanceTimersByTimeAsync(HOUR);
  await expect.poll(() => service.sent('GET /recharge/status').length - before).toBeGreaterThan(100);
  expect(service.sent('GET /recharge/status').length - before).toBeLessThan(200);
  completeOrder(service.world, left.no, true);
  await vi.advanceTimersByTimeAsync(60_000);
  await expect.poll(() => tell.onPaidUnseen.mock.calls.length).toBe(1);
});

it('who has paid, left before it was seen and opens the same again is not asked to pay once more', async () => {
  payment.open(POINTS);
  payment.agree();
  const paid = await shown();
  payment.open(null);
  payment.open({ ...POINTS });
  expect((await shown()).no).not.toBe(paid.no);
  completeOrder(service.world, paid.no, true);
  await pass();
  await expect.poll(() => tell.onSuccess.mock.calls.length).toBe(1);
  expect(tell.onPaidUnseen).not.toHaveBeenCalled();
});

it('a membership ends in its result, a refusal in a sentence', async () => {
  payment.open({ kind: 'member', memberKey: 'basic_monthly', way: 'contract' });
  payment.agree();
  await expect.poll(() => payment.store.getState().quote).toBeTruthy();
  completeOrder(service.world, (await shown()).no, true);
  await pass();
  await expect.poll(() => payment.store.getState().isPaid).toBe(true);
  payment.open(null);
  payment.open({ kind: 'member', memberKey: 'basic_monthly', way: 'contract' });
  await expect.poll(() => tell.onError.mock.calls).toEqual([['已开通连续包月，请先取消自动续费']]);
  payment.open(POINTS);
  completeOrder(service.world, (await shown()).no, false);
  await pass();
  await expect.poll(() => tell.onError.mock.lastCall).toEqual(['支付失败，请稍后重试']);
  expect(tell.onSuccess).not.toHaveBeenCalled();
});

it('a code that was shown before a restart and is paid after it is noticed, and what it buys is not sold again', async () => {
  payment.open(POINTS);
  payment.agree();
  const paid = await shown();
  const left = Object.fromEntries(payment.store.getState().orders.map((order) => [order.no, order]));
  payment.stop();
  payment = createPayment(tell);
  payment.takeUp(left);
  payment.open({ ...POINTS });
  completeOrder(service.world, paid.no, true);
  await pass();
  await expect.poll(() => tell.onSuccess.mock.calls.length).toBe(1);
  payment.takeUp({ P0: { purchase: POINTS, since: Date.now() - 3 * HOUR } });
  expect(payment.store.getState().orders).toEqual([]);
});

it('a code that has stood there for long is replaced by one that can be paid, for what it costs by now', async () => {
  payment.open({ kind: 'member', memberKey: 'basic_monthly', way: 'single' });
  payment.agree();
  const first = await shown();
  const price = () => payment.store.getState().quote?.pay_amount;
  await expect.poll(price).toBe(first.amount);
  service.faults.add({ path: '/recharge/member/renewal-quote', body: { data: { pay_amount: 41 } } });
  const now = Date.now();
  vi.spyOn(Date, 'now').mockReturnValue(now + HOUR);
  // Left open overnight, the dialog orders nothing.
  await pass();
  expect(await shown()).toBe(first);
  service.faults.add({ path: '/recharge/status', status: 503, times: 1 });
  window.dispatchEvent(new Event('focus'));
  await expect.poll(async () => (await shown()).no).not.toBe(first.no);
  await expect.poll(price).toBe(41);
  vi.mocked(Date.now).mockRestore();
});

it('whoever comes back is told of one more year only when the first was paid on another device, not here', async () => {
  const yearly: Purchase = { kind: 'member', memberKey: 'standard_yearly', way: 'single' };
  const validUntil = () => payment.store.getState().quote?.new_expire_at.slice(0, 4);
  payment.open(yearly);
  payment.agree();
  const here = await shown();
  await expect.poll(validUntil).toBeTruthy();
  const year = Number(validUntil());
  const { data } = await createOrder(yearly, 'wechat');
  completeOrder(service.world, (data as PaymentOrder).bizOrderNo, true);
  window.dispatchEvent(new Event('focus'));
  await expect.poll(validUntil).toBe(String(year + 1));

  completeOrder(service.world, here.no, true);
  window.dispatchEvent(new Event('focus'));
  await expect.poll(() => payment.store.getState().isPaid).toBe(true);
  expect(validUntil()).toBe(String(year + 1));
});

it('a membership that gives no points with its payment can be paid for', () => {
  const quote = { mode: 'queued_upgrade', current_expire_at: '', new_expire_at: '2026-05-01T04:00:00Z' };
  expect(paymentTips({ ...quote, grant_points: null })).toEqual([
    { sign: '⏳', text: '支付成功后有效期至 2026/5/1。' },
  ]);
});

it('whoever still pays by the month is told before buying once', () => {
  const contract = { id: 1, contract_code: 'WX1', member_package_id: 11, created_at: '' };
  const next_deduct_at = '2026-05-01T04:00:00Z';
  expect(renewalTips({ ...contract, status: 'SIGNED', next_deduct_at })[0]?.text).toContain('2026/5/1');
  expect(renewalTips({ ...contract, status: 'TERMINATED', next_deduct_at })).toEqual([]);
});
