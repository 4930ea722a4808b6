/*
 * Runs the payment logic against a test service and checks which code is visible, which orders are
 * still polled and which listener reports each outcome. Each test gets a new payment; it opens a
 * purchase, agrees, reads the service's record of the visible code, settles that order on the
 * service and then advances the polling interval by hand. Faults and held responses put answers
 * into a chosen order, to test late, failing and duplicate ones. Expectations wait for requests to
 * finish, since advancing the interval only sends them.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { orderOf, completeOrder } from '../../../../service/credit/orders';
import { HOUR, MINUTE } from '../../../../service/core/clock';
import { testService } from '../../../../service/testing';
import { createOrder, type PaymentOrder, type Purchase } from './api';
import { createPayment } from './create-payment';
import { paymentTips, renewalTips } from './texts';

const service = testService({ as: 'newcomer' });
/**
 * Only member purchases make the payment read a quote. Points leave it null, so paying for them
 * ends in onSuccess instead of setting isPaid.
 */
const POINTS: Purchase = { kind: 'points', packageCode: 'POINTS_500', count: 1 };
const MORE: Purchase = { kind: 'points', packageCode: 'POINTS_3000', count: 1 };
const YEAR: Purchase = { kind: 'member', memberKey: 'standard_yearly', way: 'single' };
const MONTH: Purchase = { kind: 'member', memberKey: 'basic_monthly', way: 'single' };
const QUOTE = 'GET /recharge/member/renewal-quote';
const STATUS = 'GET /recharge/status';

const listeners = { onPaid: vi.fn(), onSuccess: vi.fn(), onError: vi.fn(), onEarlierPaid: vi.fn() };
let payment = createPayment(listeners);
beforeEach(() => {
  // Only the polling interval is faked. Timeouts and Date stay real, so pauses pass by themselves
  // and the age of an order does not grow when the interval is advanced.
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] });
  vi.clearAllMocks();
  payment = createPayment(listeners);
});
afterEach(() => {
  payment.stop();
  // Stopping must also clear the polling interval; a test that leaves it running fails here.
  expect(vi.getTimerCount()).toBe(0);
});

const code = () => payment.store.getState().code;
/** The service's record of the order with the visible code. */
async function visibleOrder() {
  // The code is null while its order is being created, so this waits before looking up the order
  // by the last segment of the code.
  await expect.poll(code).toBeTruthy();
  return orderOf(service.world, code()!.split('/').at(-1));
}
/**
 * One polling interval. The status responses may still be on their way afterwards.
 */
const nextPoll = () => vi.advanceTimersByTimeAsync(3000);
const orders = () => payment.store.getState().orders;
const quote = () => payment.store.getState().quote;
const price = () => quote()?.pay_amount;
const validUntil = () => quote()?.new_expire_at.slice(0, 4);
/**
 * Gives an unwanted effect time to happen before a test asserts that it did not.
 */
const pause = () => new Promise((done) => setTimeout(done, 50));
/** Returns to the window. */
const comeBack = () => window.dispatchEvent(new Event('focus'));

it('shows only the code for the selected purchase and pay type, despite delayed responses', async () => {
  // The alipay order is still being created during the three switches, so they send nothing. When
  // it arrives, an order is created for the last choice only.
  service.faults.add({ path: '/recharge/package/pay', slow: 50, times: 1 });
  payment.open(POINTS);
  payment.agree();
  for (const payType of ['wechat', 'alipay', 'wechat'] as const) payment.setPayType(payType);
  const first = await visibleOrder();
  expect(first.pay_type).toBe('wechat');
  payment.setPayType('alipay');
  expect((await visibleOrder()).pay_type).toBe('alipay');
  payment.setPayType('wechat');
  expect(await visibleOrder()).toBe(first);
  payment.open(null);
  payment.open(MORE);
  expect(code()).toBeNull();
  expect(await visibleOrder()).toMatchObject({ amount: 288, pay_type: 'wechat' });
  // Alipay and wechat for the first purchase, wechat for the second. Going back to a pay type
  // reused its order, and closing the dialog removed none.
  expect(orders()).toHaveLength(3);
});

it('detects payments of codes that are no longer visible', async () => {
  payment.open(POINTS);
  payment.agree();
  const earlier = await visibleOrder();
  payment.open(null);
  payment.open(MORE);
  const replaced = await visibleOrder();
  payment.setPayType('wechat');
  const refused = await visibleOrder();
  completeOrder(service.world, earlier.no, true);
  await nextPoll();
  await expect.poll(() => listeners.onEarlierPaid.mock.calls.length).toBe(1);
  // This code is hidden, as wechat is selected, but its purchase equals the current one and
  // therefore completes it.
  completeOrder(service.world, replaced.no, true);
  await nextPoll();
  await expect.poll(() => listeners.onSuccess.mock.calls.length).toBe(1);
  expect(listeners.onPaid).toHaveBeenCalledTimes(2);
  payment.open(null);
  completeOrder(service.world, refused.no, false);
  await nextPoll();
  await expect.poll(orders).toEqual([]);
  // The refused code was not visible, so its failure only removes the order.
  expect(listeners.onError).not.toHaveBeenCalled();
});

it('polls codes rarely some minutes after they were hidden, and still detects their payment', async () => {
  payment.open(POINTS);
  payment.agree();
  const left = await visibleOrder();
  // Six minutes are 120 polls, more than the 100 frequent ones. They must not count, as the code
  // is visible; otherwise the next hour would bring only about 60 polls.
  await vi.advanceTimersByTimeAsync(6 * MINUTE);
  payment.open(null);
  // The service records only its latest requests.
  const requests = vi.spyOn(globalThis, 'fetch');
  await vi.advanceTimersByTimeAsync(HOUR);
  // Sent after all polls.
  await createOrder(MORE, 'alipay');
  // An hour has 1200 intervals: the first 100 are all polled, then every 20th from 120 to 1200,
  // which is 55. With the order request that makes 156.
  expect(requests.mock.calls.length).toBeGreaterThan(100);
  expect(requests.mock.calls.length).toBeLessThan(200);
  requests.mockRestore();
  completeOrder(service.world, left.no, true);
  // Twenty intervals, so that one rare poll is certain to fall among them.
  await vi.advanceTimersByTimeAsync(60_000);
  await expect.poll(() => listeners.onEarlierPaid.mock.calls.length).toBe(1);
});

it.each([POINTS, YEAR])(
  'completes a reopened purchase with the payment of its earlier code: %o',
  async (purchase) => {
    payment.open(purchase);
    payment.agree();
    const paid = await visibleOrder();
    payment.open(null);
    // A copy, because purchases are compared by content and not by identity.
    payment.open({ ...purchase });
    expect((await visibleOrder()).no).not.toBe(paid.no);
    // The yearly purchase must have its quote by now, so that the success below results from the
    // older opening and not from a missing quote.
    await expect.poll(() => quote() !== null).toBe(purchase === YEAR);
    completeOrder(service.world, paid.no, true);
    // Two responses report the payment.
    const answer = service.hold(STATUS);
    await nextPoll();
    await nextPoll();
    answer();
    await expect.poll(() => listeners.onSuccess.mock.calls.length).toBe(1);
    await pause();
    // The first response removes the order from the list, and the second is dropped because the
    // order is no longer in it.
    expect(listeners.onPaid).toHaveBeenCalledOnce();
    expect(listeners.onEarlierPaid).not.toHaveBeenCalled();
  },
);

it('while the result is visible, reports further payments but no refusals', async () => {
  payment.open(YEAR);
  payment.agree();
  const earlier = await visibleOrder();
  payment.open(null);
  payment.open(YEAR);
  const refused = await visibleOrder();
  payment.setPayType('wechat');
  const paid = await visibleOrder();
  // Selects the code that will be refused. Its failure would be reported as an error if the paid
  // state did not leave the selection empty.
  payment.setPayType('alipay');
  // Without a quote, the payment would call onSuccess instead of showing the result.
  await expect.poll(quote).toBeTruthy();
  completeOrder(service.world, paid.no, true);
  await nextPoll();
  await expect.poll(() => payment.store.getState().isPaid).toBe(true);
  completeOrder(service.world, refused.no, false);
  completeOrder(service.world, earlier.no, true);
  await nextPoll();
  await expect.poll(orders).toEqual([]);
  // The purchase equals the current one, but that is already paid, so this is a further payment
  // and completes nothing.
  expect(listeners.onEarlierPaid).toHaveBeenCalledOnce();
  expect(listeners.onSuccess).not.toHaveBeenCalled();
  expect(listeners.onError).not.toHaveBeenCalled();
});

it('ignores what arrives after it has stopped', async () => {
  payment.open(POINTS);
  payment.agree();
  completeOrder(service.world, (await visibleOrder()).no, true);
  // Keeps two requests open across the stop: a poll that reports the payment, and the creation of
  // the wechat order.
  const answers = [STATUS, 'POST /recharge/package/pay'].map(service.hold);
  await nextPoll();
  payment.setPayType('wechat');
  payment.stop();
  for (const answer of answers) answer();
  await expect.poll(() => service.sent(STATUS)).toHaveLength(1);
  await expect.poll(() => service.sent('POST /recharge/package/pay')).toHaveLength(2);
  await pause();
  expect(orders()).toEqual([]);
  expect(listeners.onPaid).not.toHaveBeenCalled();
  // The screen, which was only hidden, is shown again.
  payment.open(POINTS);
  // A new order is possible because opening clears the stopped state, and because the late
  // creation response released the ordering lock before it was discarded.
  await visibleOrder();
});

it('drops a price that arrives after the user has chosen something else', async () => {
  payment.open(YEAR);
  payment.agree();
  await visibleOrder();
  await expect.poll(quote).toBeTruthy();
  const answer = service.hold(QUOTE);
  comeBack();
  payment.open(null);
  payment.open(MONTH);
  answer();
  // No interval has been advanced, so this request comes from the refresh on return, which polls
  // only after its quote has arrived. The late yearly quote has thus been received.
  await expect.poll(() => service.sent(STATUS)).toHaveLength(1);
  await pause();
  expect(price()).toBe((await visibleOrder()).amount);
});

it('shows the result of a membership, and an error text after a rejection', async () => {
  payment.open({ kind: 'member', memberKey: 'basic_monthly', way: 'contract' });
  payment.agree();
  await expect.poll(quote).toBeTruthy();
  completeOrder(service.world, (await visibleOrder()).no, true);
  await nextPoll();
  await expect.poll(() => payment.store.getState().isPaid).toBe(true);
  // The screen was rendered again. The paid purchase must not be offered a second time.
  payment.open({ kind: 'member', memberKey: 'basic_monthly', way: 'contract' });
  expect(payment.store.getState().isPaid).toBe(true);
  payment.open(null);
  payment.open({ kind: 'member', memberKey: 'basic_monthly', way: 'contract' });
  // The service refuses a second contract, and its own text is passed on instead of the fallback.
  await expect.poll(() => listeners.onError.mock.calls).toEqual([['已开通连续包月，请先取消自动续费']]);
  // The first could not be paid, and the payment of the second would never be detected.
  for (const data of [{ bizOrderNo: 'P1' }, { payBody: 'a code without an order number' }]) {
    // Both rounds expect the same text, so the call of the round before must not satisfy this one.
    listeners.onError.mockClear();
    service.faults.add({ path: '/recharge/package/pay', body: { data }, times: 1 });
    payment.open(MORE);
    await expect.poll(() => listeners.onError.mock.lastCall).toEqual(['生成支付订单失败，请稍后重试']);
    // Without closing, the next round would open an equal purchase, which is ignored.
    payment.open(null);
  }
  payment.open(POINTS);
  completeOrder(service.world, (await visibleOrder()).no, false);
  await nextPoll();
  await expect.poll(() => listeners.onError.mock.lastCall).toEqual(['支付失败，请稍后重试']);
  expect(listeners.onSuccess).not.toHaveBeenCalled();
});

it('detects the payment of a code from before a restart, and completes the same purchase', async () => {
  payment.open(POINTS);
  payment.agree();
  const paid = await visibleOrder();
  // Must be read before the stop, which empties the list.
  const left = Object.fromEntries(orders().map((order) => [order.no, order]));
  payment.stop();
  payment = createPayment(listeners);
  payment.watchStored(left);
  // The payment is not detected by the first request, but by a later one.
  await expect.poll(() => service.sent(STATUS)).not.toEqual([]);
  // Nobody has agreed in the new payment, so this creates no order, and only the stored one can
  // complete the purchase.
  payment.open({ ...POINTS });
  completeOrder(service.world, paid.no, true);
  await nextPoll();
  await expect.poll(() => listeners.onSuccess.mock.calls.length).toBe(1);
  // Three hours exceed the two for which a code can be paid, so the order is not watched at all.
  payment.watchStored({ P0: { purchase: POINTS, since: Date.now() - 3 * HOUR } });
  expect(orders()).toEqual([]);
});

it('replaces old codes of both pay types with valid ones at the current price', async () => {
  const late = { slow: 50, times: 1, body: { data: { pay_amount: 1 } } };
  service.faults.add({ path: '/recharge/member/renewal-quote', ...late });
  payment.open(YEAR);
  payment.open(MONTH);
  payment.setPayType('wechat');
  payment.agree();
  const other = await visibleOrder();
  payment.setPayType('alipay');
  const first = await visibleOrder();
  // Lets the delayed quote with the amount 1 arrive. It was requested for the first opening, and
  // the second is current, so it must be dropped.
  await new Promise((done) => setTimeout(done, 100));
  await expect.poll(price).toBe(first.amount);
  // Does not create orders in an idle dialog.
  await nextPoll();
  expect(await visibleOrder()).toBe(first);
  const changePrice = (pay_amount: number) =>
    service.faults.add({ path: '/recharge/member/renewal-quote', body: { data: { pay_amount } } });
  const changeAgain = changePrice(41);
  // The quote now says 41 instead of the order's amount, which alone forces a new code, however
  // young the old one is.
  comeBack();
  await expect.poll(async () => (await visibleOrder()).no).not.toBe(first.no);
  const second = await visibleOrder();
  expect(price()).toBe(41);
  changeAgain();
  changePrice(42);
  const now = Date.now();
  // Makes the code an hour old, beyond the 30 minutes after which a return replaces it.
  vi.spyOn(Date, 'now').mockReturnValue(now + HOUR);
  // The order is then not confirmed as pending, so the quote fetched on return is discarded. The
  // price 42 has to come from the separate reading of the quote.
  service.faults.add({ path: '/recharge/status', status: 503, times: 1 });
  comeBack();
  await expect.poll(async () => (await visibleOrder()).no).not.toBe(second.no);
  await expect.poll(price).toBe(42);
  payment.setPayType('wechat');
  // The first replacement also detached the wechat order, so selecting wechat creates a new one.
  expect((await visibleOrder()).no).not.toBe(other.no);
  vi.mocked(Date.now).mockRestore();
});

it('on return, quotes a further year only if the first was paid on another device', async () => {
  payment.open(YEAR);
  payment.agree();
  const here = await visibleOrder();
  await expect.poll(validUntil).toBeTruthy();
  const year = Number(validUntil());
  service.faults.add({ path: '/recharge/member/renewal-quote', status: 503, times: 1 });
  comeBack();
  await expect.poll(() => service.sent(STATUS)).toHaveLength(1);
  await pause();
  // The failed quote request leaves the previous quote in place.
  expect(validUntil()).toBe(String(year));
  // Ordered past the payment object, like on another device: its polling does not know this order.
  const { data } = await createOrder(YEAR, 'wechat');
  completeOrder(service.world, (data as PaymentOrder).bizOrderNo, true);
  comeBack();
  await expect.poll(validUntil).toBe(String(year + 1));
  // The further year has the same price, so the visible code stays valid and is kept.
  expect(await visibleOrder()).toBe(here);

  // The quote now contains a third year.
  completeOrder(service.world, here.no, true);
  service.faults.add({ path: '/recharge/status', status: 503, times: 1 });
  comeBack();
  // One request from opening the purchase and one from each of the three returns.
  await expect.poll(() => service.sent(QUOTE).length).toBe(4);
  await pause();
  // The failed status request hid the payment from the return; the regular poll finds it and shows
  // the result with the quote from before.
  await nextPoll();
  await expect.poll(() => payment.store.getState().isPaid).toBe(true);
  expect(validUntil()).toBe(String(year + 1));
});

it('describes a membership that gives no points with its payment', () => {
  // Noon UTC is still 1 May in zones from UTC-12 to UTC+11, so the expected date holds in all of
  // these.
  const upgrade = { mode: 'queued_upgrade', current_expire_at: '', new_expire_at: '2026-05-01T12:00:00Z' };
  expect(paymentTips({ ...upgrade, grant_points: null })).toEqual([
    { sign: '⏳', text: '支付成功后有效期至 2026/5/1。' },
  ]);
});

it('tells users with a monthly subscription about it before a single purchase', () => {
  const contract = { id: 1, contract_code: 'WX1', member_package_id: 11, created_at: '' };
  const next_deduct_at = '2026-05-01T12:00:00Z';
  expect(renewalTips({ ...contract, status: 'SIGNED', next_deduct_at })[0]?.text).toContain('2026/5/1');
  // The status decides: the same deduction date gives no tip once the contract is terminated.
  expect(renewalTips({ ...contract, status: 'TERMINATED', next_deduct_at })).toEqual([]);
});
