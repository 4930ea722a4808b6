import { getFirstCharacter } from '@/design/values/first-character';
import type { OrganizationUser } from './types';

type Named = Pick<OrganizationUser, 'nickname' | 'username' | 'email'>;

export const getMemberDisplayName = ({ nickname, username, email }: Named): string =>
  nickname?.trim() || username?.trim() || email?.trim() || '未命名成员';
/** The name, with e-mail or phone if another member has the same name. */
export function getUniqueMemberName(member: OrganizationUser, members: readonly OrganizationUser[]): string {
  const name = getMemberDisplayName(member);
  const address = member.email?.trim() || member.phone?.trim();
  const isShared = members.some(
    (other) => other.user_id !== member.user_id && getMemberDisplayName(other) === name,
  );
  return isShared && address ? `${name}（${address}）` : name;
}
export const getMemberInitial = (member: Named): string => getFirstCharacter(getMemberDisplayName(member));
