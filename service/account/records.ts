interface OrganizationMembership {
  org_id: number | null;
  org_name: string | null;
  /** "inactive" and "rejected" members stay in the organisation's list, but no longer see the organisation. */
  org_status: 'active' | 'pending' | 'inactive' | 'rejected' | null;
  org_role: 'member' | 'admin' | 'super_admin' | null;
}
export const NO_ORGANIZATION: OrganizationMembership = {
  org_id: null,
  org_name: null,
  org_status: null,
  org_role: null,
};

/** An account with nothing filled in. It has everything the client reads of its user. */
export const emptyAccount = (user_id: string, created_at: string) => ({
  user_id,
  nickname: '',
  username: '',
  /** '' when not bound. */
  email: '',
  /** With its country prefix; '' when not bound. */
  phone: '',
  /** Path in the bucket "avatars". */
  avatar: null as string | null,
  ...NO_ORGANIZATION,
  user_role: 'user',
  first_accessed: false,
  wechat_unionid: null as string | null,
  wechat_nickname: null as string | null,
  created_at,
});
export type Account = ReturnType<typeof emptyAccount>;

/** The organisation fields that the account's own user sees. */
export const visibleOrganization = (account: Account): Partial<Account> =>
  account.org_status === 'active' || account.org_status === 'pending' ? {} : NO_ORGANIZATION;
