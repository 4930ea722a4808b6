import { getFirstCharacter } from '@/design/values/first-character';
import type { OrganizationUser } from './types';

type Named = Pick<OrganizationUser, 'nickname' | 'username' | 'email'>;

export const getMemberDisplayName = ({ nickname, username, email }: Named): string =>
  nickname?.trim() || username?.trim() || email?.trim() || '未命名成员';
export const getMemberInitial = (member: Named): string => getFirstCharacter(getMemberDisplayName(member));
