import { sameId } from '@/core/ownership';
import type { MemberAccount } from '@/credit/types';
import type { ProspectCompany } from '../data/company';

const EXPORTING_MEMBERS: readonly number[] = [0, 3, 6];

/** Whether the membership includes spreadsheets. */
export const mayExport = (account: Pick<MemberAccount, 'member_type' | 'member_expired'> | null): boolean =>
  account !== null && !account.member_expired && EXPORTING_MEMBERS.includes(account.member_type);

/** Judge the record that was handed over, not a fresher one: a stub without an owner is nobody's. */
export const isOwnCompany = (
  { user_id }: Pick<ProspectCompany, 'user_id'>,
  userId: string | null | undefined,
): boolean => sameId(user_id, userId);
