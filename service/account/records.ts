/** An account with everything the client reads of its user. */
export interface Account {
  user_id: string;
  nickname: string;
  username: string;
  /** '' when not bound. */
  email: string;
  /** With its country prefix; '' when not bound. */
  phone: string;
  /** Path in the bucket "avatars". */
  avatar: string | null;
  org_id: number | null;
  org_name: string | null;
  /** "inactive" and "rejected" members stay in the organisation's list, but no longer see the organisation. */
  org_status: 'active' | 'pending' | 'inactive' | 'rejected' | null;
  org_role: 'member' | 'admin' | 'super_admin' | null;
  user_role: string;
  first_accessed: boolean;
  wechat_unionid: string | null;
  wechat_nickname: string | null;
  created_at: string;
}

/** An account with nothing filled in. */
export const emptyAccount = (user_id: string, created_at: string): Account => ({
  user_id,
  nickname: '',
  username: '',
  email: '',
  phone: '',
  avatar: null,
  org_id: null,
  org_name: null,
  org_status: null,
  org_role: null,
  user_role: 'user',
  first_accessed: false,
  wechat_unionid: null,
  wechat_nickname: null,
  created_at,
});

export const NO_ORGANIZATION = { org_id: null, org_name: null, org_status: null, org_role: null };

/** The organisation fields that the account's own user sees. */
export const visibleOrganization = (account: Account): Partial<Account> =>
  account.org_status === 'active' || account.org_status === 'pending' ? {} : NO_ORGANIZATION;
