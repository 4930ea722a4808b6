import { isInActiveOrganization } from '@/navigation/organization-role';
import type { UserInfo } from '@/navigation/types';
import { formatCount } from '@/platform/format-count';
import type { CreditState } from './store';
import type { MemberType, MemberAccount } from './types';

const TIERS: Readonly<Record<number, MemberType>> = {
  0: 'premium',
  3: 'premium',
  6: 'premium',
  5: 'standard',
  4: 'basic',
};
/** The tier that decides what an account may do. Whether it has ended is the service's word. */
export const resolveMemberType = (account: MemberAccount | null): MemberType =>
  account && !account.member_expired ? (TIERS[account.member_type] ?? 'free') : 'free';

const NOT_A_MEMBER = '非会员';
const LABELS: Readonly<Record<number, string>> = { 0: '体验', 4: '基础', 5: '标准', 3: '高级', 6: '高级' };
/** The tier as the sidebar's points button names it. */
export const getSidebarMemberTypeLabel = (account: MemberAccount | null): string =>
  account && !account.member_expired ? (LABELS[account.member_type] ?? NOT_A_MEMBER) : NOT_A_MEMBER;

const UNLIMITED = 3;
/** The user's points never run out, whatever the balance says; a quota still does. */
export const isUnlimited = (account: MemberAccount | null): boolean =>
  account?.member_type === UNLIMITED && !account.member_expired;

/** What helps whoever runs out of points. What a member with a quota buys would not count. */
export const wayToPoints = ({ quotaEnabled }: Pick<CreditState, 'quotaEnabled'>): string =>
  quotaEnabled ? '联系管理员提升额度' : '充值';

type Purses = Pick<CreditState, 'account' | 'credit' | 'quotaEnabled' | 'remainingQuota'>;
/** What the user can spend, as a text: for whoever has a quota in an organisation, what is left of it. */
export function pointsToSpend(
  { account, credit, quotaEnabled, remainingQuota }: Purses,
  user: UserInfo | null,
  write = formatCount,
): string {
  if (isUnlimited(account)) return '不限量';
  return write(quotaEnabled && isInActiveOrganization(user) ? remainingQuota : credit);
}
