import { accountOf } from '../account/seed';
import { addMonths, DAY, HOUR, HttpError, type World } from '../core';
import { bookPoints } from './ledger';
import { entitlementsOf, extendMembership, periods, planPurchase } from './membership';
import { MEMBER_PACKAGES, monthsOf, packageOf, type MemberPackage } from './packages';

const MAX_QUEUED_MONTHS = 24;

/** End of the first-month discount; null for users who have already bought a membership. */
export function discountEndOf(world: World, user_id: string): string | null {
  if (world.ownedBy(periods, user_id).some((period) => period.months)) return null;
  const ends = Date.parse(accountOf(world, user_id).created_at) + 25 * HOUR;
  return ends > world.clock.now() ? new Date(ends).toISOString() : null;
}

export const queuedMonths = (world: World, user_id: string): number =>
  entitlementsOf(world, user_id).queue.reduce((sum, { months }) => sum + months, 0);

const toPurchase = (memberPackage: MemberPackage) => ({
  member_type: memberPackage.member_type,
  months: monthsOf(memberPackage),
});

/** The effect and price of buying a package now. */
export function quotePurchase(world: World, user_id: string, sold: MemberPackage) {
  const { current } = entitlementsOf(world, user_id);
  const { mode, bought, newPeriods: held } = planPurchase(world, user_id, toPurchase(sold));
  const isQueued = mode === 'queued_upgrade' || mode === 'downgrade_queue';
  const monthly = MEMBER_PACKAGES.find(
    ({ member_type, member_key }) => member_type === current?.member_type && member_key.endsWith('_monthly'),
  );
  // An immediate upgrade credits the unused part of the current period.
  const unusedValue =
    mode === 'upgrade' && current && monthly
      ? ((Date.parse(current.end_at) - world.clock.now()) / (30 * DAY)) * monthly.member_price
      : 0;
  return {
    mode,
    ...(isQueued ? { queue_start_at: bought.start_at, queue_position: held.indexOf(bought) } : {}),
    current_expire_at: current?.end_at ?? world.time(),
    new_expire_at: bought.end_at,
    grant_points: sold.member_points * monthsOf(sold),
    pay_amount: Math.max(1, sold.member_price - Math.floor(unusedValue)),
  };
}

/** Finds the package with this key. Throws when the user cannot buy it now. */
export function purchasablePackage(world: World, user_id: string, member_key: string): MemberPackage {
  const memberPackage = packageOf(member_key);
  if (!memberPackage || !memberPackage.member_price) throw new HttpError(404, '会员套餐不存在');
  if (member_key.endsWith('_discount') && !discountEndOf(world, user_id))
    throw new HttpError(400, '首月优惠已结束，请刷新后重新选择');
  const { mode } = planPurchase(world, user_id, toPurchase(memberPackage));
  if (
    mode === 'downgrade_queue' &&
    queuedMonths(world, user_id) + monthsOf(memberPackage) > MAX_QUEUED_MONTHS
  )
    throw new HttpError(400, '排队中的会员最多 24 个月');
  return memberPackage;
}

export function grantMembership(world: World, user_id: string, sold: MemberPackage): void {
  extendMembership(world, user_id, toPurchase(sold));
  bookPoints(world, {
    user_id,
    operation: '会员每月赠送',
    title: monthsOf(sold) === 12 ? '会员全年赠送' : '会员每月赠送',
    points: sold.member_points * monthsOf(sold),
    expire_at: new Date(addMonths(world.clock.now(), 12)).toISOString(),
  });
}
