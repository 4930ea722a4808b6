import type { UserInfo } from './types';

type Membership = Pick<UserInfo, 'org_id' | 'org_role' | 'org_status' | 'user_role'> | null;

/** May look at what the other members do. */
export const isOrganizationAdmin = (user: Membership): boolean =>
  user?.org_status === 'active' &&
  (user.org_role?.includes('admin') === true || user.user_role === 'super_admin');

export const isInActiveOrganization = (user: Membership): boolean =>
  Boolean(user?.org_id) && user?.org_status === 'active';
