import { accounts } from '../account/seed';
import { HttpError, monthStart, type World } from '../core';
import { quotas, type MemberQuota } from '../team/seed';
import { MEMBER_TYPES, membershipOf } from './membership';
import { OPERATIONS } from './operations';
import type { PointsDetail, LedgerEntry } from './records';
import { ledgerEntries, ledgerEntry } from './seed';

const sum = (world: World, isCounted: (entry: LedgerEntry) => boolean): number =>
  world
    .get(ledgerEntries)
    .filter(isCounted)
    .reduce((total, entry) => total + entry.total_points, 0);

/** Balance of the user's own points. */
export const balanceOf = (world: World, user_id: string): number =>
  sum(world, (entry) => entry.user_id === user_id && entry.purse === 'own');

export const organizationBalance = (world: World, org_id: number): number =>
  sum(world, (entry) => entry.org_id === org_id && entry.purse === 'organization');

/** A member's monthly quota of the organisation's points, and how much of it is used. */
export function quotaOf(world: World, user_id: string): MemberQuota & { month_used_points: number } {
  const quota = world.get(quotas)[user_id] ?? { quota_enabled: false, quota_points: null };
  const month = new Date(monthStart(world.clock.now())).toISOString();
  const change = sum(
    world,
    (entry) =>
      entry.user_id === user_id &&
      entry.purse === 'organization' &&
      entry.total_points < 0 &&
      entry.created_at >= month,
  );
  return { ...quota, month_used_points: Math.abs(change) };
}

/** The organisation of which the user is an active member. */
function organizationOf(world: World, user_id: string): number | null {
  const account = world.get(accounts).find((candidate) => candidate.user_id === user_id);
  return account?.org_status === 'active' ? account.org_id : null;
}

/** Members with a quota spend the organisation's points; all other users spend their own. */
const spendsOrganizationPoints = (world: World, user_id: string): boolean =>
  organizationOf(world, user_id) !== null && quotaOf(world, user_id).quota_enabled;

/** Points that the user can spend now: the rest of the monthly quota for members with one, else the user's own. */
export function spendablePoints(world: World, user_id: string): number {
  const org_id = organizationOf(world, user_id);
  const { quota_enabled, quota_points, month_used_points } = quotaOf(world, user_id);
  if (org_id === null || !quota_enabled) return balanceOf(world, user_id);
  return Math.min((quota_points ?? 0) - month_used_points, organizationBalance(world, org_id));
}

type OptionalFields = 'title' | 'remark' | 'chat_id' | 'item_count' | 'expire_at';
interface NewEntry
  extends Pick<LedgerEntry, 'user_id' | 'operation'>, Partial<Pick<LedgerEntry, OptionalFields>> {
  /** Positive in `spendPoints`; in `bookPoints`, spent points are negative. */
  points: number;
  /** The individual items, if there are several. */
  details?: PointsDetail[];
}

/** Like `spendablePoints`, but infinite for unlimited members. An organisation's points can always run out. */
export function affordablePoints(world: World, user_id: string): number {
  const { member_type, member_expired } = membershipOf(world, user_id);
  const isUnlimited =
    member_type === MEMBER_TYPES.unlimited && !member_expired && !spendsOrganizationPoints(world, user_id);
  return isUnlimited ? Infinity : spendablePoints(world, user_id);
}
export const canAfford = (world: World, user_id: string, points: number): boolean =>
  affordablePoints(world, user_id) >= points;

export const shortageText = (world: World, user_id: string): string =>
  // Members with a quota cannot recharge themselves.
  spendsOrganizationPoints(world, user_id) ? '小鱼干额度不足，请联系管理员提升额度' : '小鱼干不足，请充值';

/** Throws with the code that makes the client offer a recharge. */
export function requirePoints(world: World, user_id: string, points: number): void {
  if (canAfford(world, user_id, points)) return;
  throw new HttpError(402, shortageText(world, user_id), 40001);
}

export function spendPoints(world: World, entry: NewEntry): void {
  requirePoints(world, entry.user_id, entry.points);
  bookPoints(world, { ...entry, points: -entry.points });
}

/** Adds an entry without checking the balance. */
export function bookPoints(world: World, { points, details, ...facts }: NewEntry): void {
  const { user_id, operation, title = operation } = facts;
  const detail = { title, points: Math.abs(points), biz_group: OPERATIONS[operation].biz_group };
  const entry = ledgerEntry({
    id: world.nextId('points-flow'),
    org_id: organizationOf(world, user_id),
    purse: points < 0 && spendsOrganizationPoints(world, user_id) ? 'organization' : 'own',
    total_points: points,
    created_at: world.time(),
    points_details: details ?? (points < 0 ? [detail] : []),
    ...facts,
  });
  world.get(ledgerEntries).push(entry);
}
