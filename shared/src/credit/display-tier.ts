import type { MemberAccount } from './types';

/** Basic, standard, premium, unlimited. */
const RANKS: Readonly<Record<number, number>> = { 4: 1, 5: 2, 6: 3, 3: 4 };
export const UNLIMITED_TIER = 4;

/** How much a kind of membership holds, from 1 to 4; 0 for a trial and everything else. */
export const rankOf = (memberType: number): number => RANKS[memberType] ?? 0;

/** What the user holds now. A membership that has ended counts for nothing. */
export const displayTierOf = (account: MemberAccount | null): number =>
  account && !account.member_expired ? rankOf(account.member_type) : 0;

/** By display tier, not by the kind that the account names. */
export const MEMBER_TYPE_MAP = ['体验会员', '基础会员', '标准会员', '高级会员', '无限畅享'] as const;
