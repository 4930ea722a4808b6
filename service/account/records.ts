/** An account with everything the client reads of its user. */
export interface Account {
  user_id: string;
  nickname: string;
  username: string;
  /** '' when none is bound. */
  email: string;
  /** With its country prefix; '' when none is bound. */
  phone: string;
  /** Path in the bucket "avatars". */
  avatar: string | null;
  org_id: number | null;
  org_name: string | null;
  /** Who was switched off or said no stays in the organisation's list, and hears nothing of it. */
  org_status: 'active' | 'pending' | 'inactive' | 'rejected' | null;
  org_role: 'member' | 'admin' | 'super_admin' | null;
  user_role: string;
  first_accessed: boolean;
  wechat_unionid: string | null;
  wechat_nickname: string | null;
  created_at: string;
}

/** Somebody of whom nothing but their existence is known. */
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

/** What the account's holder is told of their organisation. */
export const organizationSeenBy = (account: Account): Partial<Account> =>
  account.org_status === 'active' || account.org_status === 'pending' ? {} : NO_ORGANIZATION;
