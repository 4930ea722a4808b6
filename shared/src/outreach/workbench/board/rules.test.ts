import { expect, test } from 'vitest';
import { EXAMPLE_MEMBERS, examplePlan, exampleStep } from '../example-members';
import { summarizeRuns, withSkipped } from './batch-summary';
import { needsConfirmation } from './needs-confirmation';

const done = { companies: 3, succeeded: 3, toast: { kind: 'success', message: '已批准 3 家' } } as const;
const refused = {
  companies: 2,
  succeeded: 0,
  toast: { kind: 'warning', message: '2 家发信邮箱未配置，请先绑定邮箱' },
} as const;
const open = {
  companies: 4,
  succeeded: 0,
  isPending: true,
  toast: { kind: 'error', message: '后台继续' },
} as const;
test.each([
  [[], null],
  [[refused], refused.toast],
  [[done, done], { kind: 'success', message: '已处理 6 家公司' }],
  [[done, refused], { kind: 'warning', message: '完成 3 家，失败 2 家' }],
  [[open, done], { kind: 'warning', message: '完成 3 家，其余仍在处理或未成功，请稍后刷新查看' }],
  [[open, refused], open.toast],
  [[refused, refused], { kind: 'error', message: refused.toast.message }],
])('summarizes %j as %j', (outcomes, toast) => expect(summarizeRuns(outcomes)).toEqual(toast));

test.each([
  [null, { kind: 'warning', message: '已跳过 1 家：计划有变动' }],
  [done.toast, { kind: 'warning', message: '已批准 3 家；已跳过 1 家：计划有变动' }],
] as const)('names skipped companies after %j', (toast, all) => {
  expect(withSkipped(toast, 1, '计划有变动')).toEqual(all);
  expect(withSkipped(toast, 0, '计划有变动')).toBe(toast);
});

const one = examplePlan([exampleStep('one')]);
const two = examplePlan([exampleStep('one'), exampleStep('two')]);
const { plan: paused } = EXAMPLE_MEMBERS.pausedApproval;
test('asks for confirmation only for effects that the card does not show', () => {
  if (!paused) throw new Error('a paused plan is needed');
  expect([one, two, { ...one, kind: 'exit' }, paused].map((card) => needsConfirmation(card))).toEqual([
    false,
    true,
    true,
    true,
  ]);
  expect([two, paused].map((card) => needsConfirmation(card, 'one'))).toEqual([false, true]);
});
