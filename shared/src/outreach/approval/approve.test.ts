import { expect, test } from 'vitest';
import { testService } from '../../../../service/testing';
import { sendChange, type ApiResult } from '@/core/http';
import type { OutreachPlanCard, OutreachPlanStep } from '../model/plan';
import { approvePlanApprovalCard, approvePlanApprovalStep } from './approve';
import { cancelPlanApprovalStep } from './cancel';
import { sendPlanApprovalStepNow } from './send';
import { findPlan, reloadPlan, storedSteps } from './testing/find-plan';

const service = testService({ as: 'complete' });
const AGENT_WITHOUT_MAILBOX = 23;

const approvals = (card: OutreachPlanCard) =>
  card.steps!.flatMap(({ step_key }) =>
    service.sent(`POST /mission/workflows/${card.workflow_id}/steps/${step_key}/approve`),
  );

/** An approval contains the text that the user has read, in case the assistant rewrites the mail at this moment. */
const displayedText = ({ subject, full_text }: OutreachPlanStep) => ({ subject, body: full_text });
test('approves each pending mail with its edits and sends only the first one per contact immediately', async () => {
  // Only plans with two contacts have so many mails.
  const card = await findPlan(5);
  const [first, second, third] = card.steps!;
  await approvePlanApprovalCard(
    card,
    {
      [first!.step_key!]: { body: first!.full_text!, subject: ' ' },
      [second!.step_key!]: { body: ' <p>New</p>' },
    },
    { sendImmediately: true },
  );
  const timing = (step: OutreachPlanStep) =>
    card.steps!.find(({ contact_id }) => contact_id === step.contact_id) === step
      ? { send_immediately: true }
      : {};
  expect(approvals(card).slice(0, 3)).toEqual([
    { edited_params: displayedText(first!), ...timing(first!) },
    { edited_params: { ...displayedText(second!), body: '<p>New</p>' }, ...timing(second!) },
    { edited_params: displayedText(third!), ...timing(third!) },
  ]);
});

test.each([false, true])(
  'sends no mail immediately before an earlier one to the same person, also if the user has ticked it: %s',
  async (isTicked) => {
    const displayed = await findPlan(3);
    await approvePlanApprovalStep(displayed, displayed.steps![0]!);
    const card = await reloadPlan(displayed);
    const followUp = card.steps!.find(({ contact_id }) => contact_id === displayed.steps![0]!.contact_id)!;
    const immediateStepKeys = isTicked ? [followUp.step_key!] : [];
    const approved = await approvePlanApprovalCard(card, {}, { immediateStepKeys, sendImmediately: true });
    if (isTicked) {
      expect(approved.error).toContain('上一封邮件还没有发出');
      expect(await approvePlanApprovalStep(card, followUp, {}, { sendImmediately: true })).toEqual(approved);
    } else expect(approved.error).toBeUndefined();
    const stored = storedSteps(service.world, card).find(({ step_key }) => step_key === followUp.step_key);
    expect(stored).toMatchObject({ is_approved: !isTicked, send_now_since: null });
    // For its planned time, it can be approved.
    expect(await approvePlanApprovalStep(card, followUp)).toMatchObject({ status: 200 });
    // If it was sent elsewhere, the user is told so.
    stored!.status = 'COMPLETED';
    expect(await sendPlanApprovalStepNow(card, followUp.step_key!)).toMatchObject({
      data: { alreadyDone: true },
    });
  },
);

test('sends no mail immediately before one to the same person that the plan has got since', async () => {
  const plan = await findPlan(3);
  const withoutFirst = (steps: OutreachPlanStep[] = []) =>
    steps.filter(({ step_key }) => step_key !== plan.steps![0]!.step_key);
  const card = { ...plan, steps: withoutFirst(plan.steps), all_steps: withoutFirst(plan.all_steps) };
  const { error } = await approvePlanApprovalCard(card, {}, { sendImmediately: true });
  expect(error).toContain('上一封邮件还没有发出');
  expect(approvals(plan)).toEqual([]);
});

test.each([
  ['plan', 'confirm-plan'],
  ['exit', 'confirm-complete'],
])(
  'confirms a card of kind "%s" as a whole, and reports a refusal but no lost response',
  async (kind, action) => {
    const card = await findPlan(0, { kind });
    const path = `/mission/workflows/${card.workflow_id}/${action}`;
    service.faults.add({ path, status: 409, body: { error: '任务已变化' }, times: 1 });
    expect(await approvePlanApprovalCard(card)).toMatchObject({ error: expect.stringMatching('任务已变化') });
    // Nor is it confirmed if the company stays paused.
    const resume = '/agents/:id/outreach-pool/members/:company/resume';
    service.faults.add({ path: resume, status: 409, error: '助手已暂停' });
    const paused = await approvePlanApprovalCard(card, {}, { resumeIfPaused: true });
    expect(paused).toMatchObject({ error: '助手已暂停' });
    expect(service.sent(`POST ${path}`)).toHaveLength(1);
    service.faults.add({ path, offline: true, times: 1 });
    expect((await approvePlanApprovalCard(card)).error).toBeTruthy();
    service.faults.add({ path, offline: true, times: 1 });
    const withoutPlan = { data: { company_basic_id: card.company_basic_id, plan: null } };
    const heal = service.faults.add({
      path: '/agents/:id/outreach-pool/members/:company',
      body: withoutPlan,
    });
    expect((await approvePlanApprovalCard(card)).error).toBeTruthy();
    heal();
    service.faults.add({ path, cutAfter: 0 });
    expect(await approvePlanApprovalCard(card)).toMatchObject({ status: 200 });
  },
);

test('treats a mail as approved if only the response was lost, and continues with the next one', async () => {
  const card = await findPlan(3);
  const path = `/mission/workflows/${card.workflow_id}/steps/${card.steps![0]!.step_key}/approve`;
  service.faults.add({ path, offline: true, times: 1 });
  expect((await approvePlanApprovalCard(card)).error).toBeDefined();
  service.faults.add({ path, cutAfter: 0 });
  // The first one is already sent when the client reads the plan.
  await approvePlanApprovalCard(card, {}, { sendImmediately: true });
  expect(approvals(card).length).toBeGreaterThan(3);
});

test.each([
  { afterwards: false, outcome: 'fails if another device has approved the old text' },
  { afterwards: true, outcome: 'succeeds if the edit was stored' },
])('the approval of an edited mail with a lost response $outcome', async ({ afterwards }) => {
  const card = await findPlan(1);
  const [step] = card.steps!;
  const path = `/mission/workflows/${card.workflow_id}/steps/${step!.step_key}/approve`;
  const approveOnOtherDevice = () => sendChange('POST', path, {}, 'bestEffort');
  await approveOnOtherDevice();
  service.faults.add({ path, offline: true, afterwards });
  const approved = approvePlanApprovalStep(card, step!, { subject: 'New', body: '<p>New</p>' });
  expect((await approved).error === undefined).toBe(afterwards);
});

test.each<[string, (card: OutreachPlanCard, step: OutreachPlanStep) => Promise<ApiResult>]>([
  ['approval', (card, step) => approvePlanApprovalStep(card, step)],
  ['cancellation', (card, step) => cancelPlanApprovalStep(card, step.step_key!)],
])('an %s that never arrived fails even if it was done for an equal mail', async (_, decide) => {
  const plan = await findPlan(2);
  const { subject, full_text } = plan.steps![0]!;
  for (const step of storedSteps(service.world, plan)) Object.assign(step, { subject, full_text });
  const card = await reloadPlan(plan);
  const [first, second] = card.steps!;
  expect(await decide(card, first!)).toMatchObject({ status: 200 });
  service.faults.add({ path: `/mission/workflows/:id/steps/${second!.step_key}/*`, offline: true });
  expect((await decide(card, second!)).error).toBeTruthy();
});

test('reports how many mails were approved before a refusal, and keeps its reason', async () => {
  const card = await findPlan(3);
  const refuse = (step: number, fault: object) =>
    service.faults.add({
      path: `/mission/workflows/${card.workflow_id}/steps/${card.steps![step]!.step_key}/approve`,
      times: 1,
      ...fault,
    });
  refuse(2, {
    status: 409,
    body: { error: '公司触达已暂停', details: { reason: 'paused_company', error: 'workflow_not_ready' } },
  });
  expect(await approvePlanApprovalCard(card)).toMatchObject({
    error: '已批准 2 个步骤，其余未批准：公司触达已暂停',
    reason: 'paused_company',
  });
  refuse(0, { status: 403 });
  expect(await approvePlanApprovalCard(card)).toMatchObject({
    error: expect.stringMatching(/^没有权限执行此操作$/),
  });
});

test.each(['  ', '<p>&nbsp;</p>'])('approves no mail if one of them was emptied ("%s")', async (body) => {
  const card = await findPlan(3);
  const step = card.steps![2]!;
  const approving = approvePlanApprovalCard(card, { [step.step_key!]: { body } });
  expect(await approving).toMatchObject({ name: 'WorkflowNotReadyError', reason: 'empty_text' });
  expect(await approvePlanApprovalStep(card, step, { body })).toEqual(await approving);
  expect(approvals(card)).toEqual([]);
});

test('approves no mail if the assistant has rewritten one since it was loaded', async () => {
  const card = await findPlan(3);
  const [first] = card.steps!;
  const stored = storedSteps(service.world, card).find(({ step_key }) => step_key === first!.step_key)!;
  stored.full_text = '<p>Shall I call you?</p>';
  // Pressing again does not help either.
  for (const _ of [1, 2]) expect(await approvePlanApprovalCard(card)).toMatchObject({ reason: 'rewritten' });
  stored.subject = 'A call';
  expect(await approvePlanApprovalStep(card, first!)).toMatchObject({ error: expect.stringMatching('改写') });
  expect(approvals(card)).toEqual([]);
  await approvePlanApprovalCard(await reloadPlan(card));
  expect(stored).toMatchObject({ status: 'PENDING', subject: 'A call' });
  // A user who still sees the old text has nothing left to approve.
  expect(await approvePlanApprovalCard(card)).toMatchObject({ reason: 'step_over' });
});

test('accepts a mail that contains only a picture', async () => {
  const card = await findPlan(1);
  await approvePlanApprovalStep(card, card.steps![0]!, {
    body: '<img src="https://a.example/b.png">',
  });
  expect(approvals(card)).toHaveLength(1);
});

test('distinguishes a refusal with its reason from other errors', async () => {
  const card = await findPlan(1, { agentId: AGENT_WITHOUT_MAILBOX });
  expect(await approvePlanApprovalCard(card)).toMatchObject({
    name: 'WorkflowNotReadyError',
    reason: 'paused_mailbox',
    retryable: false,
    error: '尚未绑定可用发信邮箱，请先绑定发信邮箱',
  });
  const [step] = card.steps!;
  expect(await sendPlanApprovalStepNow(card, step!.step_key!)).toMatchObject({ reason: 'paused_mailbox' });
  service.faults.add({ path: '/mission/*', offline: true });
  const unsent = await sendPlanApprovalStepNow(card, step!.step_key!);
  expect(unsent.error).toMatch('网络');
  expect(unsent).not.toHaveProperty('name');
  expect(await cancelPlanApprovalStep(card, step!.step_key!)).toMatchObject({
    error: expect.stringMatching('网络'),
  });
});

test('refuses plans without a company, without steps or with unnamed steps', async () => {
  const { steps } = await findPlan(1);
  expect(await approvePlanApprovalCard({ steps: steps! })).toMatchObject({ error: '缺少公司标识' });
  expect(await approvePlanApprovalCard({ steps: [] })).toMatchObject({
    error: expect.stringMatching('没有可批准的步骤'),
  });
  expect(await approvePlanApprovalStep({}, { step_key: ' ' })).toMatchObject({
    error: expect.stringMatching('缺少步骤标识'),
  });
});

test('does not end a plan if another device has approved one of its mails meanwhile', async () => {
  const card = await findPlan(1, { kind: 'exit' });
  const awaiting = card.steps!.find(({ status }) => status === 'AWAITING_APPROVAL')!;
  await approvePlanApprovalStep(card, awaiting);
  expect(await approvePlanApprovalCard(card)).toMatchObject({ reason: 'approved_since' });
  // If the approved mail was visible, ending the plan is intentional.
  await approvePlanApprovalCard(await reloadPlan(card));
  expect(service.sent(`POST /mission/workflows/${card.workflow_id}/confirm-complete`)).toHaveLength(1);
});
