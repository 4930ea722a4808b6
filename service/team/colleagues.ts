import type { Account } from '../account/records';
import samples from './samples.json?raw';

type Row = [
  name: string,
  username: string,
  role?: NonNullable<Account['org_role']>,
  status?: NonNullable<Account['org_status']>,
  quota?: number,
  used?: number,
];

/** Members of the seed organisation without a sign-in: every role and state, and quotas used to 0, 95 and 150 percent. */
export const COLLEAGUES = (JSON.parse(samples) as { colleagues: Row[] }).colleagues.map(
  ([nickname, username, org_role = 'member', org_status = 'active', quota, used], index) => ({
    user_id: `u-colleague-${index + 1}`,
    nickname,
    username,
    email: `${username}@lance.example`,
    phone: `+86139${String(index + 1).padStart(8, '0')}`,
    org_role,
    org_status,
    /** Monthly quota in points, and how much of it is used. */
    quota,
    used,
  }),
);
