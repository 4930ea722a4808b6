import { accountOf, mayManage } from '../account/seed';
import { codedBody, DAY, html, HttpError, newestBy, pageOf, routes, type Call } from '../core';
import { contractOf } from './contracts';
import { invitationCodeOf } from './invitation-code';
import { hasRedeemed, redeem } from './invitations';
import { balanceOf, quotaOf } from './ledger';
import { entitlementsOf, membershipOf, type Period } from './membership';
import { createOrder, orderOf, paymentPage, completeOrder } from './orders';
import { MEMBER_PACKAGES, POINTS_PACKAGES } from './packages';
import { discountEndOf, purchasablePackage, queuedMonths, quotePurchase } from './purchase';
import { ledgerEntries } from './seed';

function requestedUser(call: Call): string {
  const id = call.params['id'] ?? '';
  if (!mayManage(call.world, call.me, id)) throw new HttpError(403, '无权查看该用户');
  return id;
}

function timeline({ world, me }: Call) {
  const { current, queue } = entitlementsOf(world, me);
  const show = (period: Period, queue_position: number) => ({
    member_type: period.member_type,
    tier_name:
      MEMBER_PACKAGES.find(({ member_type }) => member_type === period.member_type)?.title ?? '无限畅享',
    status: queue_position ? 'queued' : 'active',
    start_at: period.start_at,
    end_at: period.end_at,
    queue_position,
    starts_in_days: Math.max(0, Math.ceil((Date.parse(period.start_at) - world.clock.now()) / DAY)),
  });
  return {
    current: current && show(current, 0),
    queue: queue.map((period, index) => show(period, index + 1)),
    queue_total_months: queuedMonths(world, me),
  };
}

const payType = (call: Call) => {
  const type = call.text('pay_type');
  if (type !== 'alipay' && type !== 'wechat') throw new HttpError(400, '请选择支付方式');
  return type;
};
const memberOrder = (call: Call, pay_type: string, isContract: boolean) => {
  const memberPackage = purchasablePackage(call.world, call.me, call.text('member_key'));
  return createOrder(call, {
    name: isContract ? `${memberPackage.title}（连续包月）` : memberPackage.title,
    amount: quotePurchase(call.world, call.me, memberPackage).pay_amount,
    pay_type,
    buys: { member_key: memberPackage.member_key, isContract },
  });
};

export default routes((on) => {
  on.get('/users/:id/points', (call) => {
    const { world } = call;
    const { user_id, org_status } = accountOf(world, requestedUser(call));
    const { month_used_points, ...quota } = quotaOf(world, user_id);
    return {
      data: {
        account: {
          ...membershipOf(world, user_id),
          package_discount_expire_at: discountEndOf(world, user_id),
        },
        available_points: balanceOf(world, user_id),
        wechat_subscription: contractOf(world, user_id),
        ...(org_status === 'active' ? { quota } : {}),
        month_used_points,
      },
    };
  });
  on.get('/users/:id/points/flows', (call) => {
    const id = requestedUser(call);
    const mine = call.world
      .get(ledgerEntries)
      // Points that the organisation received are not the user's own.
      .filter((entry) => entry.user_id === id && (entry.purse === 'own' || entry.total_points < 0));
    const { items, ...figures } = pageOf(call, mine.toSorted(newestBy('created_at')));
    return { data: { items }, ...figures };
  });

  on.get('/recharge/packages', () => ({ data: POINTS_PACKAGES }));
  on.get('/recharge/member/packages/purchasable', () => ({ data: { packages: MEMBER_PACKAGES } }));
  on.get('/recharge/member/entitlements/timeline', (call) => ({ data: timeline(call) }));
  on.get('/recharge/member/renewal-quote', ({ world, me, query }) => ({
    data: quotePurchase(world, me, purchasablePackage(world, me, query.get('member_key') ?? '')),
  }));

  on.post('/recharge/package/pay', (call) => {
    const pointsPackage = POINTS_PACKAGES.find(
      ({ package_code }) => package_code === call.text('package_code'),
    );
    const count = call.number('count', 1);
    if (!pointsPackage) throw new HttpError(404, '充值套餐不存在');
    if (!Number.isInteger(count) || count < 1) throw new HttpError(400, '请选择购买数量');
    const { package_code, package_name } = pointsPackage;
    return createOrder(call, {
      name: `${package_name} × ${count}`,
      amount: pointsPackage.package_price * count,
      pay_type: payType(call),
      buys: { package_code, count },
    });
  });
  on.post('/recharge/member/subscribe/pay', (call) => memberOrder(call, payType(call), false));
  on.post('/recharge/subscriptions/wechat/contract-order', (call) => {
    if (contractOf(call.world, call.me)?.status === 'SIGNED')
      throw new HttpError(400, '已开通连续包月，请先取消自动续费');
    return memberOrder(call, 'wechat', true);
  });
  on.get('/recharge/status', ({ world, me, query }) => {
    const { user_id, status } = orderOf(world, query.get('order_no'));
    if (user_id !== me) throw new HttpError(404, '订单不存在');
    return { data: { status } };
  });

  on.get('/recharge/subscriptions/me', ({ world, me }) => {
    const contract = contractOf(world, me);
    if (contract?.status !== 'SIGNED') throw new HttpError(404, '没有生效中的自动续费');
    return { data: contract };
  });
  // There are no App Store purchases here.
  on.get('/recharge/subscriptions/ios/me', () => ({ data: null }));
  on.post('/recharge/subscriptions/wechat/terminate', ({ world, me }) => {
    const contract = contractOf(world, me);
    if (!contract) throw new HttpError(404, '没有自动续费', 43003);
    if (contract.status === 'TERMINATED') throw new HttpError(400, '自动续费已取消', 43004);
    Object.assign(contract, { status: 'TERMINATED', next_deduct_at: null });
    return codedBody(contract);
  });

  on.get('/invitation-code/personal', ({ world, me }) =>
    codedBody({ code: invitationCodeOf(me), is_bound_invitation_code: hasRedeemed(world, me) }),
  );
  on.post('/invitation-code/activate-reward', (call) =>
    codedBody(redeem(call.world, call.me, call.text('code'))),
  );
  // No session needed: the phone that scans the code is not signed in.
  on.root.open.get('/pay/:no', ({ world, params }) => html(paymentPage(orderOf(world, params['no']))));
  on.root.open.post('/pay/:no', (call) => {
    const { no } = orderOf(call.world, call.params['no']);
    completeOrder(call.world, no, call.text('answer') === 'yes');
    return html(paymentPage(orderOf(call.world, no)));
  });
});
