import { afterEach, expect, it, vi } from 'vitest';
import { getMemberDisplayName, getMemberInitial, getUniqueMemberName } from './member-name';
import { getQuotaDisplayInfo, getSeatStatsDisplay } from './member-quota';
import { formatJoinDate } from './member-table';
import type { OrganizationUser } from './types';

afterEach(() => vi.unstubAllEnvs());

it.each([
  [{ nickname: '  ', username: 'lee' }, 'lee', 'L'],
  [{ email: ' a@b.c ' }, 'a@b.c', 'A'],
  [{}, '未命名成员', '未'],
])('shows %j as %s', (member, name, initial) =>
  expect([getMemberDisplayName(member), getMemberInitial(member)]).toEqual([name, initial]),
);

const named = (user_id: string, nickname: string, email: string) =>
  ({ user_id, nickname, email }) as OrganizationUser;
it('adds the address to members with the same name', () => {
  const members = [named('1', '王伟', 'a@x.cn'), named('2', ' 王伟', 'b@x.cn'), named('3', '李娜', 'c@x.cn')];
  expect(members.map((member) => getUniqueMemberName(member, members))).toEqual([
    '王伟（a@x.cn）',
    '王伟（b@x.cn）',
    '李娜',
  ]);
});

it.each([
  [950, 1000, '950', '1,000', '95%', true],
  [1500, 1000, '1,500', '1,000', '100%', true],
  [894, 1000, '894', '1,000', '89%', false],
  [895, 1000, '895', '1,000', '90%', true],
  [5, 0, '--', '--', '0%', false],
])(
  'formats %i of %i points',
  (month_used_points, quota_points, usedLabel, totalLabel, ratioLabel, isHighUsage) =>
    expect(getQuotaDisplayInfo({ quota_enabled: true, quota_points, month_used_points })).toMatchObject({
      usedLabel,
      totalLabel,
      ratioLabel,
      isHighUsage,
    }),
);

it('shows no negative number of accounts and no invalid date', () => {
  expect(getSeatStatsDisplay(3, 2)).toEqual({ assigned: '3', remaining: '0' });
  expect(getSeatStatsDisplay(3)).toEqual({ assigned: '3', remaining: '--' });
  vi.stubEnv('TZ', 'Asia/Shanghai');
  expect(formatJoinDate('2025-03-07T20:00:00.123456')).toBe('2025-03-08');
  expect([formatJoinDate('soon'), formatJoinDate(null)]).toEqual(['--', '--']);
});
