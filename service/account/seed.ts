import { DAY, defineData, firstOr404, type World } from '../core';
import { COLLEAGUES } from '../team/colleagues';
import { emptyAccount, type Account } from './records';

export const ORGANIZATION = { id: 501, name: '澜港进出口' };

/** The seed accounts by the names that tests and tools use. Any six digits except 000000 sign them in. */
export const ACCOUNTS = {
  /** Has data on every screen. */
  complete: { user_id: 'u-complete', address: '13800000001' },
  /** Registered today, no data. */
  newcomer: { user_id: 'u-newcomer', address: '13800000002' },
  /** Organisation member with a monthly quota. */
  quota: { user_id: 'u-quota', address: '13800000003' },
  nopoints: { user_id: 'u-nopoints', address: '13800000004' },
  /** Membership ended last week. */
  expired: { user_id: 'u-expired', address: '13800000005' },
  /** Organisation administrator. */
  admin: { user_id: 'u-admin', address: '13800000006' },
  /** Has an open invitation to an organisation. */
  invited: { user_id: 'u-invited', address: '13800000007' },
  /** Is asked to bind a phone number. */
  nophone: { user_id: 'u-nophone', address: 'nophone@lance.example' },
  /** Signs in with a password and is not asked for a phone number. */
  password: { user_id: 'u-password', address: 'password@lance.example' },
  /** Ten thousand prospects, for benchmarks. */
  many: { user_id: 'u-many', address: '13800000008' },
  /** Unlimited points. */
  unlimited: { user_id: 'u-unlimited', address: '13800000009' },
} as const;
export type AccountName = keyof typeof ACCOUNTS;

/** Accounts that may sign in with e-mail and password. */
export const PASSWORD_EMAILS: readonly string[] = [ACCOUNTS.password.address];

const inOrganization = (org_role: Account['org_role'], org_status: Account['org_status']) => ({
  org_id: ORGANIZATION.id,
  org_name: ORGANIZATION.name,
  org_role,
  org_status,
});

export const accounts = defineData('accounts', ({ ago }): Account[] => {
  const account = (name: AccountName, nickname: string, more: Partial<Account> = {}): Account => {
    const { user_id, address } = ACCOUNTS[name];
    const byEmail = address.includes('@');
    return {
      ...emptyAccount(user_id, ago(200 * DAY)),
      nickname,
      username: name,
      email: byEmail ? address : `${name}@lance.example`,
      phone: byEmail ? '' : `+86${address}`,
      first_accessed: true,
      ...more,
    };
  };
  return [
    account('complete', '林知远', {
      avatar: 'users/u-complete/avatar.png',
      wechat_unionid: 'wx-complete',
      wechat_nickname: '知远',
    }),
    account('newcomer', '新用户0002', { email: '', first_accessed: false, created_at: ago(0) }),
    account('quota', '许安然', { ...inOrganization('member', 'active') }),
    account('nopoints', '周牧'),
    account('expired', '沈一诺'),
    account('admin', '陆景明', inOrganization('super_admin', 'active')),
    account('invited', '叶听澜', { ...inOrganization('member', 'pending') }),
    account('nophone', '江小满', { created_at: ago(3 * DAY) }),
    account('password', '演示账号'),
    account('many', '万嘉禾'),
    account('unlimited', '白予安'),
    ...COLLEAGUES.map(({ quota: _quota, used: _used, ...person }, index) => ({
      ...emptyAccount(person.user_id, ago((190 - index * 7) * DAY)),
      ...inOrganization(person.org_role, person.org_status),
      ...person,
    })),
  ];
});

export const accountOf = (world: World, user_id: string | undefined): Account =>
  firstOr404(world.get(accounts), (account) => account.user_id === user_id, '账号不存在');

/** Whether a user may see and change another's data: only administrators of the same organisation may. */
export function mayManage(world: World, user_id: string, other: string): boolean {
  if (user_id === other) return true;
  const [manager, managed] = [user_id, other].map((id) =>
    world.get(accounts).find((candidate) => candidate.user_id === id),
  );
  return Boolean(
    manager?.org_id &&
    manager.org_status === 'active' &&
    manager.org_role?.includes('admin') &&
    managed?.org_id === manager.org_id &&
    managed.org_status === 'active',
  );
}
