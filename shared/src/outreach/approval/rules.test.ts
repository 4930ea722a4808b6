import { expect, test } from 'vitest';
import type { OutreachPlanStep } from '../model/plan';
import { buildApproveAllConfirm } from './approve-all';
import { parseWorkflowNotReadyPayload } from './not-ready';
import { contactLabelOf, formatContactSummary, pickFirstEmailKeysPerRecipient } from './plan-steps';
import { hasChanged, stepFingerprint, withoutText } from './step-changes';
import { groupPoolBatchSendNowTargets, summarizeSendablePendingEmails } from './sendable-mails';
import { buildEditedParams } from './step-edit';

const NOW = new Date('2025-03-07T02:00:00Z');
const mail = (step_key: string, contact_name: string, more: OutreachPlanStep = {}): OutreachPlanStep => ({
  step_key,
  contact_name,
  action: 'email.send_mail',
  status: 'awaiting_approval',
  ...more,
});

test.each([
  [{ code: 62056 }, { reason: 'insufficient_points', message: '小鱼干不足，请充值', retryable: false }],
  [{ code: 62055 }, { reason: null, message: '任务还没就绪，请稍后重试', retryable: true }],
  [
    { error: ' 先绑邮箱 ', details: { error: 'paused_mailbox' } },
    { reason: 'paused_mailbox', message: '先绑邮箱', retryable: false },
  ],
  [
    { code: 62054, details: { error: 'x', reason: 'workflow_ended', retryable: true } },
    { reason: 'workflow_ended', message: '任务已结束，请联系运营重启任务', retryable: true },
  ],
  [{ details: { error: 'workflow_ended' } }, null],
  ['down', null],
])('parses the refusal %j', (body, payload) => expect(parseWorkflowNotReadyPayload(body)).toEqual(payload));

test('picks the earliest mail per contact; mails without a contact count separately', () => {
  const steps = [
    mail('late', 'A', { contact_id: '1', scheduled_at: '2025-03-09T00:00:00Z' }),
    mail('early', 'B', { contact_id: '1', scheduled_at: '2025-03-08T00:00:00Z' }),
    mail('untimed', 'C'),
    mail('timed', 'C', { scheduled_at: '2025-03-10T00:00:00Z' }),
    mail('x', ''),
    mail('y', ''),
    // Without a key it cannot be named in a request.
    mail(' ', 'D'),
  ];
  expect(pickFirstEmailKeysPerRecipient(steps)).toEqual(['early', 'timed', 'x', 'y']);
});

test.each([
  ['Ann <a@b.example>', 'Ann'],
  ['Ann (a@b.example)', 'Ann'],
  ['Ann (Sales)', 'Ann (Sales)'],
  ['<a@b.example>', '<a@b.example>'],
])('shortens %s to %s', (contact_name, label) => expect(contactLabelOf({ contact_name })).toBe(label));

test.each([
  ['text', true, { full_text: '<p>Call me</p>' }],
  ['subject', true, { subject: 'A call' }],
  ['recipient', true, { contact_id: '2' }],
  ["picture's address", false, { full_text: '<p>Hello</p><img src="b.png">' }],
])('another %s counts as a changed mail: %s, even without the full text', (_, isChanged, change) => {
  const before = mail('a', 'Ann', { contact_id: '1', full_text: '<p>Hello</p><img src="a.png">' });
  const current = { ...before, ...change };
  expect(withoutText(before)).not.toHaveProperty('full_text');
  for (const step of [current, withoutText(current)])
    expect(stepFingerprint(step) !== stepFingerprint(withoutText(before))).toBe(isChanged);
});

test('a mail of which only a preview is known does not count as changed, and its text is not replaced', () => {
  const complete = mail('a', 'Ann', { contact_id: '1', full_text: '<p>Hello Ann</p>', subject: 'Lights' });
  const preview = mail('a', 'Ann', { preview_text: 'Hello', subject: 'Lights' });
  expect([hasChanged(complete, preview), hasChanged(preview, complete)]).toEqual([false, false]);
  expect(buildEditedParams(preview)).toBeUndefined();
  expect(buildEditedParams(preview, { subject: 'Lamps' })).toEqual({ subject: 'Lamps' });
});

const other = { step_key: 'like', status: 'AWAITING_APPROVAL', action: 'linkedin.like' };
test.each([
  [[mail('1', 'A'), mail('2', 'B'), { ...mail('3', 'C'), status: 'PENDING' }], '2 封邮件 · 收件人 A、B', 2],
  // Mails without a contact may go to different people.
  [
    [mail('1', '', { scheduled_at: '2025-03-08T00:00:00Z' }), mail('2', ''), other],
    '2 封邮件、1 项其他待审批',
    2,
  ],
  [[mail('1', 'A'), { ...other, contact_name: 'B' }], '1 封邮件 · 收件人 A', 1],
  [[other, other], '2 项待审批内容', 0],
  [['A', 'B', 'C', 'D', 'E'].map((name) => mail(name, name)), '5 封邮件 · 收件人 A、B、C 等 5 人', 5],
])('summarizes the approval of %j as "%s" with %i immediate mails', (steps, summary, immediateCount) =>
  expect(buildApproveAllConfirm({ steps })).toMatchObject({ summary, immediateCount, needsConfirm: true }),
);

const twoMailsToA = [mail('1', 'A', { scheduled_at: '2025-03-07T01:05:00Z' }), mail('2', 'A')];
const earlierMessageToA = mail('3', 'A', {
  action: 'linkedin.send_message',
  scheduled_at: '2025-03-06T00:00:00Z',
});
const approvedPlan = {
  all_steps: [...twoMailsToA, earlierMessageToA].map((step) => ({ ...step, status: 'PENDING' })),
  timezone: 'America/New_York',
};

test("uses the plan's time zone and marks past times", () => {
  expect(buildApproveAllConfirm({ steps: twoMailsToA, now: NOW })).toMatchObject({
    timing: '计划发送时间 03-07 09:05（北京时间）已过，批准后将尽快发送',
    hasFollowUpEmails: true,
  });
  expect(summarizeSendablePendingEmails(approvedPlan, new Date('2025-03-01')).timing).toBe(
    '原定最早 03-06 20:05（当地时间）发送，将提前立即发出',
  );
});

test('sends the first mail to each contact now, but skips companies whose mails are already being sent', () => {
  const beingSent = approvedPlan.all_steps.map((step) => ({ ...step, send_immediately: true }));
  const paused = { company_basic_id: 1, plan: approvedPlan, pool_status: 'paused' };
  const skipped = { company_basic_id: 2, plan: { steps: beingSent } };
  expect(groupPoolBatchSendNowTargets([paused, skipped])).toMatchObject({
    pausedCount: 1,
    estimatedFirstEmailCount: 1,
    totalSendableEmailCount: 2,
    skippedMembers: [skipped],
  });
});

test.each([
  ['is on its way', { send_immediately: true }, []],
  ['is being sent', { status: 'RUNNING' }, []],
  ['was sent an hour ago', { status: 'COMPLETED', executed_at: '2025-03-07T01:00:00Z' }, []],
  ['was sent a day ago', { status: 'COMPLETED', executed_at: '2025-03-06T01:00:00Z' }, ['2']],
  ['failed an hour ago', { status: 'FAILED', executed_at: '2025-03-07T01:00:00Z' }, ['2']],
])('if the first mail %s, the next ones to be sent now are %j', (_, change, sendable) => {
  const [first, second] = approvedPlan.all_steps;
  const plan = [{ ...first, ...change }, second!];
  expect(summarizeSendablePendingEmails({ all_steps: plan }, NOW).firstStepKeys).toEqual(sendable);
  const steps = [{ ...second, status: 'AWAITING_APPROVAL' }];
  const confirm = buildApproveAllConfirm({ steps, plan, now: NOW });
  expect(confirm?.immediateCount).toBe(sendable.length);
});

test.each([
  ['AWAITING_APPROVAL', 'PENDING', [], 1],
  ['PENDING', 'AWAITING_APPROVAL', ['1'], 0],
  ['COMPLETED', 'AWAITING_APPROVAL', [], 1],
  ['COMPLETED', 'PENDING', ['2'], undefined],
])('only the first unsent mail can be sent now: %s, %s', (first, second, sendable, approvableCount) => {
  const steps = twoMailsToA.map((step, index) => ({ ...step, status: index ? second : first }));
  expect(summarizeSendablePendingEmails({ all_steps: steps }).firstStepKeys).toEqual(sendable);
  expect(buildApproveAllConfirm({ steps })?.immediateCount).toBe(approvableCount);
});

test('summarizes no contacts as an empty text', () => expect(formatContactSummary([])).toBe(''));

test.each([
  ['email.send_mail', 'body'],
  ['linkedin.send_invite_with_note', 'note'],
  ['linkedin.comment', 'comment'],
  ['linkedin.send_message', 'text'],
])('sends an edited text of %s as "%s"', (action, field) =>
  expect(buildEditedParams({ action, preview_text: 'old' }, { body: 'new,\n5  W' })).toEqual({
    [field]: 'new,\n5  W',
  }),
);

test('converts the HTML of a message to plain text', () => {
  const body =
    '<p>Hi Ann &amp; Bo,<br>5&nbsp; W</p><ul><li>red</li><li>blue</li></ul><p>See <a rel="x" href="https://a.cn/?b=1&amp;c=2">our site</a>, <a href="mailto:a@a.cn">a@a.cn</a></p><img src="https://a.cn/1.png" alt="">';
  const text =
    'Hi Ann & Bo,\n5  W\n\n- red\n- blue\n\nSee our site (https://a.cn/?b=1&c=2), a@a.cn\n\nhttps://a.cn/1.png';
  const step = { action: 'linkedin.send_message', full_text: 'Hi' };
  expect(buildEditedParams(step, { body })).toEqual({ text });
  expect(buildEditedParams({ ...step, full_text: text }, { body })).toBeUndefined();
});
