import type { Account } from '../account/records';

type Role = NonNullable<Account['org_role']>;
type Status = NonNullable<Account['org_status']>;

/** Members of the seed organisation without a sign-in: every role and state, and quotas used to 0, 95 and 150 percent. */
const ROWS: [name: string, username: string, role?: Role, status?: Status, quota?: number, used?: number][] =
  [
    ['顾清和', 'gu.qinghe', 'admin', 'active', 1000, 950],
    ['宋以宁', 'song.yining', 'member', 'active', 500, 750],
    ['Daniel Okafor-Whitmore', 'daniel.okafor-whitmore', 'member', 'active', 2000, 0],
    ['程砚', 'cheng.yan', 'member', 'active', 1200, 420],
    ['孟书遥', 'meng.shuyao', 'member', 'pending'],
    ['', 'new.colleague', 'member', 'pending'],
    ['秦墨', 'qin.mo', 'member', 'inactive'],
    ['乔以安', 'qiao.yian', 'member', 'rejected'],
    ...[
      '苏念',
      '韩悦',
      '方可',
      '温言',
      '陶然',
      '贺川',
      '罗锦',
      '唐棠',
      '魏来',
      '余笙',
      '邵青',
      '傅瑶',
      '钟离',
    ].map((name, index): [string, string] => [name, `member${index + 9}`]),
  ];

export const COLLEAGUES = ROWS.map(
  ([nickname, username, role = 'member', status = 'active', quota, used], index) => ({
    user_id: `u-colleague-${index + 1}`,
    nickname,
    username,
    email: `${username}@lance.example`,
    phone: `+86139${String(index + 1).padStart(8, '0')}`,
    org_role: role,
    org_status: status,
    /** Monthly quota in points, and how much of it is used. */
    quota,
    used,
  }),
);
