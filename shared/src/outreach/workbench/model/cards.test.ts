import { expect, it } from 'vitest';
import type { OutreachPoolMember } from '../../model/member';
import { exampleMember, examplePlan, exampleReview, exampleStep } from '../example-members';
import {
  isPoolCardAdjusting,
  isPoolCardDetailDisabled,
  resolveMemberCardRenderKind,
  resolvePoolCardStatusLabel,
  type PoolCardKind,
} from './pool-status';
import { resolveStrategySections } from './strategy';

const plan = examplePlan([]);
const planWithoutNotes = examplePlan([], { daily_digest: { 昨日: ' ', 今日: '', 策略: '\n' } });
const review = exampleReview('outreach_reject', {});
const awaitingPlan = examplePlan([exampleStep('one')]);

type CardCase = [
  title: string,
  status: string,
  fields: Partial<OutreachPoolMember>,
  kind: PoolCardKind,
  label: string,
  details: 'open' | 'disabled',
];
it.each<CardCase>([
  ['a proposal', 'in_progress', { plan: awaitingPlan, reviews: [review] }, 'review', '已审批', 'open'],
  ['a review flag', 'in_progress', { plan, has_pending_review: true }, 'approval', '已审批', 'open'],
  ['a review flag without a plan', 'in_progress', { has_pending_review: true }, 'pending', '已审批', 'open'],
  ['a step awaiting approval', 'in_progress', { plan: awaitingPlan }, 'approval', '已审批', 'open'],
  [
    'paused while awaiting approval',
    'paused',
    { plan: awaitingPlan, has_pending_review: true },
    'approval',
    '暂停',
    'open',
  ],
  ['running', 'in_progress', { plan }, 'progress', '已审批', 'open'],
  ['no notes yet', 'in_progress', { plan: planWithoutNotes }, 'progress', '规划中', 'disabled'],
  [
    'no notes, but a proposal',
    'paused',
    { plan: planWithoutNotes, reviews: [review] },
    'review',
    '暂停',
    'open',
  ],
  ['completed', 'completed', { plan }, 'progress', '已完成', 'open'],
  ['completed without a plan', 'completed', {}, 'pending', '已完成', 'open'],
  ['just added', 'pending_outreach', {}, 'pending', '待规划', 'disabled'],
  ['just added, with a proposal', 'pending_outreach', { reviews: [review] }, 'review', '待规划', 'open'],
  ['an unknown status', 'frozen', {}, 'pending', '待规划', 'open'],
])('renders the card: %s', (_, status, fields, kind, label, details) => {
  const member = exampleMember('Acme', status, fields);
  expect(resolveMemberCardRenderKind(member)).toBe(kind);
  expect(resolvePoolCardStatusLabel(member)).toBe(label);
  expect(isPoolCardDetailDisabled(member) ? 'disabled' : 'open').toBe(details);
});

it('a card cannot be opened while a batch is processing its company', () => {
  const member = exampleMember('Acme', 'in_progress', { plan: awaitingPlan, reviews: [review] });
  const isInBatch = true;
  expect(isPoolCardAdjusting(member, isInBatch)).toBe(true);
  expect(isPoolCardDetailDisabled(member, isInBatch)).toBe(true);
});

it('strips the heading that a note repeats', () => {
  const daily_digest = { 昨日: '昨日', 今日: ' 今日，: 跟进', 策略: '策略：先发首封' };
  expect(resolveStrategySections({ daily_digest }).map(({ content }) => content)).toEqual([
    '昨日',
    '跟进',
    '先发首封',
  ]);
});
