import { expect, it } from 'vitest';
import type { OutreachPoolMember } from '../../model/member';
import { exampleMember, examplePlan, exampleReview, exampleStep } from '../example-members';
import {
  isPoolCardAdjusting,
  isPoolCardDetailDisabled,
  resolveMemberCardRenderKind,
  resolvePoolCardStatusLabel,
} from './pool-status';
import { resolveStrategySections } from './strategy';

const plan = examplePlan([]);
const unwritten = examplePlan([], { daily_digest: { 昨日: ' ', 今日: '', 策略: '\n' } });
const review = exampleReview('outreach_reject', {});
const waiting = examplePlan([exampleStep('one')]);

it.each<[string, string, Partial<OutreachPoolMember>, string, string, 'open' | 'shut']>([
  ['a proposal', 'in_progress', { plan: waiting, reviews: [review] }, 'review', '已审批', 'open'],
  ['a review flag', 'in_progress', { plan, has_pending_review: true }, 'approval', '已审批', 'open'],
  ['a review flag without a plan', 'in_progress', { has_pending_review: true }, 'pending', '已审批', 'open'],
  ['a step that waits', 'in_progress', { plan: waiting }, 'approval', '已审批', 'open'],
  [
    'paused while it waits',
    'paused',
    { plan: waiting, has_pending_review: true },
    'approval',
    '暂停',
    'open',
  ],
  ['running', 'in_progress', { plan }, 'progress', '已审批', 'open'],
  ['no note written yet', 'in_progress', { plan: unwritten }, 'progress', '规划中', 'shut'],
  ['no note, but a proposal', 'paused', { plan: unwritten, reviews: [review] }, 'review', '暂停', 'open'],
  ['over', 'completed', { plan }, 'progress', '已完成', 'open'],
  ['over without a plan', 'completed', {}, 'pending', '已完成', 'open'],
  ['joined', 'pending_outreach', {}, 'pending', '待规划', 'shut'],
  ['joined, with a proposal', 'pending_outreach', { reviews: [review] }, 'review', '待规划', 'open'],
  ['unheard of', 'frozen', {}, 'pending', '待规划', 'open'],
])('draws %s', (_, status, fields, kind, label, entry) => {
  const member = exampleMember('Acme', status, fields);
  expect(resolveMemberCardRenderKind(member)).toBe(kind);
  expect(resolvePoolCardStatusLabel(member)).toBe(label);
  expect(isPoolCardDetailDisabled(member) ? 'shut' : 'open').toBe(entry);
  expect(isPoolCardAdjusting(member, true) && isPoolCardDetailDisabled(member, true)).toBe(true);
});

it('shows a note without its own heading', () => {
  const daily_digest = { 昨日: '昨日', 今日: ' 今日，: 跟进', 策略: '策略：先发首封' };
  expect(resolveStrategySections({ daily_digest }).map(({ content }) => content)).toEqual([
    '昨日',
    '跟进',
    '先发首封',
  ]);
});
