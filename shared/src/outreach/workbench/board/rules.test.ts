import { expect, test } from 'vitest';
import { EXAMPLE_MEMBERS, examplePlan, exampleStep } from '../example-members';
import { summarizeParts, withSkipped } from './batch-summary';
import { needsConfirmation } from './needs-confirmation';

const done = { companies: 3, succeeded: 3, toast: { kind: 'success', message: '已批准 3 家' } } as const;
const refused = {
  companies: 2,
  succeeded: 0,
  toast: { kind: 'warning', message: '2 家发信邮箱未配置，请先绑定邮箱' },
} as const;
const pending = {
  companies: 4,
  succeeded: 0,
  isPending: true,
  toast: { kind: 'error', message: '后台继续' },
} as const;
test.each([
  ['nothing without parts', [], null],
  ["a single part's own notice", [refused], refused.toast],
  ['success only if all succeeded', [done, done], { kind: 'success', message: '已处理 6 家公司' }],
  ['failures beside successes', [done, refused], { kind: 'warning', message: '完成 3 家，失败 2 家' }],
  [
    'pending parts beside successes',
    [pending, done],
    { kind: 'warning', message: '完成 3 家，其余仍在处理或未成功，请稍后刷新查看' },
  ],
  ["a pending part's notice if none succeeded", [pending, refused], pending.toast],
  ['an error if all failed', [refused, refused], { kind: 'error', message: refused.toast.message }],
])('the notice of a batch reports %s', (_, outcomes, toast) =>
  expect(summarizeParts(outcomes)).toEqual(toast),
);

test.each([
  [null, { kind: 'warning', message: '已跳过 1 家：计划有变动' }],
  [done.toast, { kind: 'warning', message: '已批准 3 家；已跳过 1 家：计划有变动' }],
] as const)('names skipped companies after %j', (toast, all) => {
  expect(withSkipped(toast, 1, '计划有变动')).toEqual(all);
  expect(withSkipped(toast, 0, '计划有变动')).toBe(toast);
});

const oneMail = examplePlan([exampleStep('one')]);
const twoMails = examplePlan([exampleStep('one'), exampleStep('two')]);
const paused = EXAMPLE_MEMBERS.pausedApproval.plan!;
test.each([
  ['one mail', false, oneMail],
  ['all of several mails', true, twoMails],
  ['one of several mails', false, twoMails, 'one'],
  ['a mail that also ends the outreach', true, { ...oneMail, kind: 'exit' }],
  ['everything of a paused company, which is resumed', true, paused],
  ['one mail of a paused company, which is resumed', true, paused, 'one'],
])('approving %s needs a confirmation: %s', (_, expected, card, stepKey?: string) =>
  expect(needsConfirmation(card, stepKey)).toBe(expected),
);
