import { expect, it } from 'vitest';
import { EXAMPLE_MEMBERS, exampleMember, exampleReview } from '../example-members';
import { groupPoolBatchApproveJobs } from './batch-jobs';
import { confirmWarningForToast, readPoolConfirmOutcome, summarizePoolApproveAll } from './confirm-outcome';
import {
  poolReviewDisplayContent,
  resolvePoolAdvice,
  resolvePoolReviewActionSpec,
  reviewsOfAdvice,
} from './reviews';

it.each([
  [
    'outreach_pool_fill',
    { companies: [{ company_basic_id: 7, reason: ' 匹配 ', score: 0.876 }] },
    { primary: '匹配', secondary: '匹配度 88%' },
  ],
  [
    'outreach_pool_fill',
    { companies: [{ company_basic_id: 7, score: '0.9' as never, enroll_error: '已满' }] },
    { blockedReason: '已满' },
  ],
  ['outreach_reject', { plan_failure: true }, { primary: '规划失败，建议退回公海' }],
  [
    'outreach_complete',
    { summary: 's', suggestion: ' ', message_excerpt: 'Hi' },
    { primary: 's', excerpt: 'Hi' },
  ],
])('describes a proposal of kind %s', (kind, payload, content) => {
  expect(poolReviewDisplayContent(exampleReview(kind, payload), 7)).toEqual(content);
});
it('offers to plan again if planning failed, and no actions for unknown kinds', () => {
  const planFailure = true;
  expect(resolvePoolReviewActionSpec('outreach_reject')?.rejectLabel).toBe('删除');
  expect(resolvePoolReviewActionSpec('outreach_reject', planFailure)?.rejectLabel).toBe('重新规划');
  expect(resolvePoolReviewActionSpec('toString')).toBeNull();
});
it('advises a takeover if the customer has replied, even if another proposal returns the company', () => {
  const reviews = ['outreach_reject', 'outreach_complete'].map((kind) => exampleReview(kind, {}));
  expect(resolvePoolAdvice(exampleMember('Acme', '', { reviews })).kind).toBe('handoff');
});

it('does not confirm proposals of unknown kinds, which the card cannot show', () => {
  const reviews = [exampleReview('outreach_merge', {})];
  expect(reviewsOfAdvice(exampleMember('Acme', '', { reviews }))).toEqual([]);
});

it.each([
  [{ failures: [], results: [{ company_basic_id: 7, ok: false, message: '额度不足' }] }, '额度不足'],
  [{ failures: [{ company_basic_id: 8, message: '已满' }] }, ''],
  [{ failures: [{ message: 'A' }, { message: ' ' }, { message: 'A' }] }, 'A'],
  [{ failures: [{ code: 'x' }] }, '未入池，请稍后重试'],
  [{ failures: [{}], review: exampleReview('outreach_reject', {}) }, '未批准，请稍后重试'],
])("reads one company's result from a confirmation: %o", (response, message) => {
  expect(readPoolConfirmOutcome(response, 7)).toMatchObject({ ok: !message, failureMessage: message });
});
it('summarizes several confirmations', () => {
  const failures = [{ message: '名额已满' }, { message: '名额已满' }];
  expect(summarizePoolApproveAll({ succeeded: 2, failures: failures.slice(1) }).message).toBe(
    '2 成功 / 1 未入池（名额已满）',
  );
  expect(summarizePoolApproveAll({ succeeded: 0, failures })).toEqual({
    tone: 'error',
    message: '2 项未入池（名额已满）',
  });
});

it('omits the warning about failed starts for a company that was added', () => {
  const warning = '已入池，但部分公司启动任务失败';
  const [added, refused] = [true, false];
  expect(confirmWarningForToast(warning, added)).toBe('');
  expect(confirmWarningForToast(warning, refused)).toBe(warning);
});

it('groups a selection into one job per action, reason and paused state', () => {
  const { proposed, answered, silent, approval, pausedApproval, running, blocked } = EXAMPLE_MEMBERS;
  const members = [proposed, answered, pausedApproval, silent, blocked, approval, running];
  const jobs = groupPoolBatchApproveJobs(members);
  expect(
    jobs.map(({ action, members: own, resumePaused }) => [action, own.length, resumePaused ?? false]),
  ).toEqual([
    ['confirm_enroll', 2, false],
    ['human_takeover', 1, false],
    ['approve', 1, true],
    ['return_to_sea', 1, false],
    ['approve', 1, false],
  ]);
});
