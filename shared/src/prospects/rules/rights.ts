import { sameId } from '@/core/ownership';
import { resolveMemberType } from '@/credit/member-type';
import type { MemberAccount } from '@/credit/types';
import type { ProspectCompany } from '../data/company';

/** Whether the membership includes exports. */
export const hasExportRight = (account: MemberAccount | null): boolean =>
  resolveMemberType(account) === 'premium';

/** Check the record that was passed, not a newer one: a stub without an owner belongs to no user. */
export const isOwnCompany = (
  { user_id }: Pick<ProspectCompany, 'user_id'>,
  userId: string | null | undefined,
): boolean => sameId(user_id, userId);
