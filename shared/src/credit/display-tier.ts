import type { MemberAccount } from './types';

/** Basic, standard, premium, unlimited. */
const RANKS: Readonly<Record<number, number>> = { 4: 1, 5: 2, 6: 3, 3: 4 };
export const UNLIMITED_TIER = 4;

/** The rank of a membership type, from 1 to 4; 0 for trials and unknown types. */
export const rankOf = (memberType: number): number => RANKS[memberType] ?? 0;

/** The rank of the user's current membership; 0 if it has expired. */
export const displayTierOf = (account: MemberAccount | null): number =>
  account && !account.member_expired ? rankOf(account.member_type) : 0;

/** Indexed by display tier, not by the account's `member_type`. */
export const MEMBER_TYPE_MAP = ['体验会员', '基础会员', '标准会员', '高级会员', '无限畅享'] as const;
