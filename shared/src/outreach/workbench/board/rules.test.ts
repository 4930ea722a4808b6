import { expect, test } from 'vitest';
import { EXAMPLE_MEMBERS, examplePlan, exampleStep } from '../example-members';
import { beforeApproveAll, beforeApproveStep } from './ask-first';
import { summarizeRuns } from './batch-run';

const done = { companies: 3, succeeded: 3, toast: { kind: 'success', message: '已批准 3 家' } } as const;
const refused = {
  companies: 2,
  succeeded: 0,
  toast: { kind: 'warning', message: '2 家发信邮箱未配置，请先绑定邮箱' },
} as const;
const open = {
  companies: 4,
  succeeded: 0,
  isOpen: true,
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
])('%j is told as %j', (outcomes, told) => expect(summarizeRuns(outcomes)).toEqual(told));

const one = examplePlan([exampleStep('one')]);
const two = examplePlan([exampleStep('one'), exampleStep('two')]);
const { plan: paused } = EXAMPLE_MEMBERS.pausedApproval;
test('only what cannot be seen on the card is asked before an approval', () => {
  expect(beforeApproveAll(examplePlan([]), {}, [])).toBeNull();
  expect(beforeApproveAll(one, {}, [])).toEqual({ atOnce: { resume: false } });
  expect(beforeApproveAll({ ...one, kind: 'exit' }, {}, [])).toMatchObject({ ask: { resume: false } });
  expect(beforeApproveAll(two, {}, ['one'])).toMatchObject({
    ask: { copy: { title: '全部批准' }, resume: false, immediateStepKeys: ['one'] },
  });
  expect(beforeApproveStep(two, 'one', {}, true)).toEqual({ atOnce: { resume: false } });
  if (!paused) throw new Error('a paused plan is needed');
  expect(beforeApproveAll(paused, {}, [])).toMatchObject({ ask: { resume: true } });
  expect(beforeApproveStep(paused, 'one', { one: { body: 'neu' } }, true)).toMatchObject({
    ask: {
      stepKey: 'one',
      edits: { one: { body: 'neu' } },
      sendImmediately: true,
    },
  });
  expect(beforeApproveStep(paused, 'gone', {}, false)).toEqual({ atOnce: { resume: true } });
});
