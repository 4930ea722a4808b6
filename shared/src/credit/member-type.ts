import { isInActiveOrganization, isOrganizationAdmin } from '@/navigation/organization-role';
import type { UserInfo } from '@/navigation/types';
import { formatCount } from '@/platform/format-count';
import type { CreditState } from './store';
import type { MemberType, MemberAccount } from './types';

// The service's membership types: 0 trial, 1 none, 3 unlimited, 4 basic, 5 standard, 6 premium.
const TIERS: Readonly<Record<number, MemberType>> = {
  0: 'premium',
  3: 'premium',
  6: 'premium',
  5: 'standard',
  4: 'basic',
};
/** The tier that determines the account's permissions. The service decides whether it has expired. */
export const resolveMemberType = (account: MemberAccount | null): MemberType =>
  account && !account.member_expired ? (TIERS[account.member_type] ?? 'free') : 'free';

export const NOT_A_MEMBER = '非会员';
const LABELS: Readonly<Record<number, string>> = { 0: '体验', 4: '基础', 5: '标准', 3: '高级', 6: '高级' };
/** The tier in the sidebar's points button. */
export const getSidebarMemberTypeLabel = (account: MemberAccount | null): string =>
  account && !account.member_expired ? (LABELS[account.member_type] ?? NOT_A_MEMBER) : NOT_A_MEMBER;
/** Whether the account has a membership, a trial included. */
export const isMember = (account: MemberAccount | null): boolean =>
  getSidebarMemberTypeLabel(account) !== NOT_A_MEMBER;

const UNLIMITED = 3;
/** Whether the user has unlimited points, regardless of the balance. A quota still applies. */
export const isUnlimited = (account: MemberAccount | null): boolean =>
  account?.member_type === UNLIMITED && !account.member_expired;

/** Returns how the user can get more points, as text. Members of an organisation must ask its administrator. */
export function getMorePointsText(
  { quotaEnabled }: Pick<CreditState, 'quotaEnabled'>,
  user: UserInfo | null,
): string {
  if (quotaEnabled) return '联系管理员提升额度';
  return isInActiveOrganization(user) && !isOrganizationAdmin(user) ? '联系管理员充值' : '充值';
}

export const UNLIMITED_POINTS = '不限量';
type Balances = Pick<CreditState, 'account' | 'credit' | 'quotaEnabled' | 'remainingQuota'>;
/** The points that the user can spend, as text; for members with a quota the rest of it. */
export function pointsToSpend(
  { account, credit, quotaEnabled, remainingQuota }: Balances,
  user: UserInfo | null,
  write = formatCount,
): string {
  if (quotaEnabled && isInActiveOrganization(user)) return write(remainingQuota);
  return isUnlimited(account) ? UNLIMITED_POINTS : write(credit);
}
