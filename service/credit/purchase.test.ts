import { expect, test } from 'vitest';
import { ACCOUNTS, type AccountName } from '../account/seed';
import { requestAs, type SendRequest } from '../ask';
import { DAY, frozenClock, HOUR, SECOND } from '../core/clock';
import { createService } from '../core/service';
import { packageOf } from './packages';

function start(name: AccountName, at = Date.now()) {
  const service = createService({ clock: frozenClock({ at }) });
  // Opens a session for each request, because sessions expire when the clock advances.
  const ask: SendRequest = (...request) => requestAs(service, name)(...request);
  const read = async (path: string) => (await ask('GET', path)).json();
  return {
    clock: service.clock,
    ask,
    read,
    account: async () => (await read(`/users/${ACCOUNTS[name].user_id}/points`)).data,
    timeline: async () => (await read('/recharge/member/entitlements/timeline')).data,
    quote: (key: string) => read(`/recharge/member/renewal-quote?member_key=${key}`),
    async buy(member_key: string) {
      const body = { member_key, pay_type: 'alipay' };
      const { data, ...refusal } = await (await ask('POST', '/recharge/member/subscribe/pay', body)).json();
      service.clock.advance(12 * SECOND);
      return data ? (await read(`/recharge/status?order_no=${data.bizOrderNo}`)).data.status : refusal.code;
    },
  };
}

test('memberships start, extend, upgrade and queue as quoted', async () => {
  const { buy, quote, account, timeline, clock } = start('newcomer');
  expect(await account()).toMatchObject({ account: { member_type: 1, member_expired: false } });
  for (const [key, mode, queue] of [
    ['basic_monthly_discount', 'start', []],
    ['basic_monthly', 'renew', []],
    ['standard_yearly', 'upgrade', []],
    ['basic_monthly', 'downgrade_queue', [4]],
    ['premium_monthly', 'queued_upgrade', [6, 4]],
  ] as const) {
    const { data } = await quote(key);
    const before = (await account()).available_points;
    expect(data.mode).toBe(mode);
    expect(await buy(key)).toBe('success');
    expect((await account()).available_points - before).toBe(data.grant_points);
    expect((await timeline()).queue.map(({ member_type }: { member_type: number }) => member_type)).toEqual(
      queue,
    );
  }
  clock.advance(366 * DAY);
  expect((await account()).account.member_type).toBe(6);
  clock.advance(70 * DAY);
  expect((await account()).account).toMatchObject({ member_type: 4, member_expired: true });
});

test.each([
  ['standard_yearly', '2027-06-15', '2028-06-15'],
  ['standard_yearly', '2028-02-29', '2029-02-28'],
  ['basic_monthly', '2027-01-31', '2027-02-28'],
])('%s, bought on %s, ends on %s', async (key, day, lastDay) => {
  // Late in the day in Beijing.
  const { data } = await start('newcomer', Date.parse(`${day}T23:50+08:00`)).quote(key);
  expect(data.new_expire_at).toBe(`${lastDay}T15:50:00.000Z`);
});

test('a discounted first month renews at the regular price', async () => {
  const { ask, account, clock } = start('newcomer');
  const member_key = 'basic_monthly_discount';
  await ask('POST', '/recharge/subscriptions/wechat/contract-order', { member_key });
  clock.advance(12 * SECOND);
  const { member_package_id } = (await account()).wechat_subscription;
  expect(member_package_id).toBe(packageOf('basic_monthly')?.id);
});

test('refuses what cannot be bought before payment', async () => {
  const newcomer = start('newcomer');
  newcomer.clock.advance(26 * HOUR);
  expect(await newcomer.buy('basic_monthly_discount')).toBe(400);
  const complete = start('complete');
  expect(await complete.buy('basic_yearly')).toBe('success');
  expect(await complete.buy('basic_yearly')).toBe(400);
});

test('of two orders for one purchase, only the latest is paid automatically', async () => {
  const { ask, read, account, clock } = start('complete');
  const order = async (pay_type: string) => {
    const body = { package_code: 'POINTS_500', count: 2, pay_type };
    return (await (await ask('POST', '/recharge/package/pay', body)).json()).data.bizOrderNo as string;
  };
  const status = async (no: string) => (await read(`/recharge/status?order_no=${no}`)).data.status;
  const before = (await account()).available_points;
  const orders = [await order('alipay'), await order('wechat')];
  clock.advance(30 * SECOND);
  expect(await Promise.all(orders.map(status))).toEqual(['pending', 'success']);
  expect((await account()).available_points).toBe(before + 1000);
});
