import type { UserInfo } from './types';

type Membership = Pick<UserInfo, 'org_id' | 'org_role' | 'org_status' | 'user_role'> | null;

/** Whether the user may see the data of other members. */
export const isOrganizationAdmin = (user: Membership): boolean =>
  user?.org_status === 'active' &&
  (user.org_role?.includes('admin') === true || user.user_role === 'super_admin');

export const isInActiveOrganization = (user: Membership): boolean =>
  Boolean(user?.org_id) && user?.org_status === 'active';
