import { addMonths, defineData, defineJob, escapeHtml, firstOr404, SECOND } from '../core';
import type { Call, World } from '../core';
import { smallPage } from '../site/small-page';
import { contracts, newContract } from './contracts';
import { bookPoints } from './ledger';
import { entitlementsOf } from './membership';
import { packageOf, POINTS_PACKAGES } from './packages';
import { grantMembership } from './purchase';

interface Order {
  no: string;
  user_id: string;
  /** The request's `client_token`: repeated after a lost response, it gets the same order. */
  token: string;
  name: string;
  amount: number;
  pay_type: string;
  status: 'pending' | 'success' | 'failed';
  buys: { package_code: string; count: number } | { member_key: string; isContract: boolean };
}
export const orders = defineData('payment-orders', (): Order[] => []);

/** Pays an order after a while, as if the user had scanned its code. Only the latest order is paid. */
const autoPayment = defineJob<{ no: string }>('payment', {
  stages: { waiting: 12 * SECOND },
  finish(world, { no }) {
    const order = orderOf(world, no);
    if (world.get(orders).findLast(({ user_id }) => user_id === order.user_id) === order)
      completeOrder(world, no, true);
  },
});

export const orderOf = (world: World, no: string | null | undefined): Order =>
  firstOr404(world.get(orders), (order) => order.no === no, '订单不存在');

export function createOrder(
  { world, base, me, query }: Call,
  order: Omit<Order, 'no' | 'user_id' | 'token' | 'status'>,
) {
  const token = query.get('client_token') ?? '';
  const earlier = token && world.ownedBy(orders, me).find((other) => other.token === token);
  const no = earlier ? earlier.no : `P${crypto.randomUUID().replaceAll('-', '').slice(0, 20)}`;
  if (!earlier) {
    world.get(orders).push({ no, user_id: me, token, status: 'pending', ...order });
    autoPayment.start(world, { no });
  }
  return { data: { payBody: `${base}/pay/${no}`, bizOrderNo: no } };
}

/** Completes an order and books its contents. Repeated calls have no effect. */
export function completeOrder(world: World, no: string, isPaid: boolean): void {
  const order = orderOf(world, no);
  if (order.status !== 'pending') return;
  order.status = isPaid ? 'success' : 'failed';
  if (!isPaid) return;
  const { buys, user_id } = order;
  const inMonths = (months: number) => new Date(addMonths(world.clock.now(), months)).toISOString();
  if ('package_code' in buys) {
    const purchased = POINTS_PACKAGES.find(({ package_code }) => package_code === buys.package_code);
    const points = (purchased?.package_points ?? 0) * buys.count;
    bookPoints(world, { user_id, operation: '充值', points, expire_at: inMonths(24) });
    return;
  }
  const memberPackage = packageOf(buys.member_key);
  if (!memberPackage) return;
  grantMembership(world, user_id, memberPackage);
  if (!buys.isContract) return;
  // Renewals use the regular price.
  const renewed = packageOf(memberPackage.member_key.replace('_discount', '')) ?? memberPackage;
  const id = world.nextId('wechat-contract');
  const { current, queue } = entitlementsOf(world, user_id);
  const paidUntil = (queue.at(-1) ?? current)?.end_at ?? null;
  world.get(contracts).push(newContract(id, user_id, renewed.id, world.time(), paidUntil));
}

const STATES = {
  pending:
    '<form method="post"><button name="answer" value="no">拒绝</button><button name="answer" value="yes">支付</button></form>',
  success: '已支付',
  failed: '已拒绝',
};

/** The payment page that a phone shows after scanning the code. */
export const paymentPage = ({ name, amount, pay_type, status }: Order): string =>
  smallPage(
    '支付',
    `<span>${pay_type === 'alipay' ? '支付宝' : '微信支付'} · ${escapeHtml(name)}</span>
    <b style="font-size: 32px">¥${amount}</b>
    ${STATES[status]}`,
  );
