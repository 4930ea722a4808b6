import { expect, test } from 'vitest';
import type { MemberType } from '@/credit/types';
import {
  countProjectedEnabledSchedules,
  getLeadCountLimitModalContent,
  getScheduleLimitModalContent,
  normalizeTargetLeadCount,
  type TierLimitModalContent,
} from './tier-limits';

test.each<[count: number | undefined, basic: number, premium: number, organisation: number]>([
  [5, 5, 5, 5],
  [10, 5, 10, 10],
  [30, 5, 10, 30],
  [undefined, 5, 5, 5],
  // No longer offered.
  [15, 5, 10, 5],
  // Never offered.
  [7, 5, 5, 5],
])('limits a stored count of %s to the membership', (count, basic, premium, organisation) => {
  expect(normalizeTargetLeadCount(count, 'basic')).toBe(basic);
  expect(normalizeTargetLeadCount(count, 'premium')).toBe(premium);
  const allowsAnyLeadCount = true;
  expect(normalizeTargetLeadCount(count, 'basic', allowsAnyLeadCount)).toBe(organisation);
});

const summarize = (content: TierLimitModalContent) =>
  content.variant === 'at_max'
    ? '最高'
    : [content.leftCard, content.rightCard].map(({ label, limit }) => `${label} ${limit}`).join(' → ');
test.each<[MemberType, number, string, string]>([
  ['free', 5, '免费会员 0 → 基础版会员 5', '免费会员 0 → 基础版会员 1'],
  ['free', 10, '免费会员 0 → 高级版会员 10', '免费会员 0 → 基础版会员 1'],
  ['basic', 10, '基础版会员 5 → 高级版会员 10', '基础版会员 1 → 标准版会员 2'],
  ['standard', 10, '标准版会员 5 → 高级版会员 10', '最高'],
])('offers %s members who choose %i companies the right upgrade', (tier, count, leads, schedules) => {
  expect(summarize(getLeadCountLimitModalContent(tier, count))).toBe(leads);
  expect(summarize(getScheduleLimitModalContent(tier))).toBe(schedules);
});

test('does not count an already enabled agent twice', () => {
  const agents = [1, 2, 3].map((id) => ({ id, name: '', schedule_enabled: id < 3 }));
  expect([1, 3, null].map((id) => countProjectedEnabledSchedules(agents, id))).toEqual([2, 3, 3]);
});
