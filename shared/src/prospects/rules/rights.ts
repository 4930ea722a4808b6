import { sameId } from '@/core/ownership';
import type { MemberAccount } from '@/credit/types';
import type { ProspectCompany } from '../data/company';

const EXPORTING_MEMBERS: readonly number[] = [0, 3, 6];

/** Whether the membership includes exports. */
export const hasExportRight = (
  account: Pick<MemberAccount, 'member_type' | 'member_expired'> | null,
): boolean => account !== null && !account.member_expired && EXPORTING_MEMBERS.includes(account.member_type);

/** Check the record that was passed, not a newer one: a stub without an owner belongs to no user. */
export const isOwnCompany = (
  { user_id }: Pick<ProspectCompany, 'user_id'>,
  userId: string | null | undefined,
): boolean => sameId(user_id, userId);
