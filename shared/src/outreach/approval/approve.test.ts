import { afterEach, expect, test, vi } from 'vitest';
import { poolOf } from '../../../../service/outreach/pool/members';
import { addReview, handoffReview, reviewsOf } from '../../../../service/outreach/pool/reviews';
import { testService } from '../../../../service/testing';
import { sendChange } from '@/core/http';
import { getOutreachPoolMemberDetail } from '../calls/members';
import { getOutreachPool } from '../calls/pool';
import type { OutreachPlanCard, OutreachPlanStep } from '../model/plan';
import { approvePlanApprovalCard, approvePlanApprovalStep } from './approve';
import { cancelPlanApprovalStep } from './cancel';
import { stepOf } from './plan-steps';
import { sendPlanApprovalCardNow, sendPlanApprovalStepNow } from './send';

const service = testService({ as: 'complete' });
afterEach(() => {
  vi.restoreAllMocks();
});

const AGENT_WITHOUT_MAILBOX = 23;

async function planWith(agentId: number, awaiting: number, kind = 'step'): Promise<OutreachPlanCard> {
  const { data } = await getOutreachPool(agentId, { page_size: 200 });
  const plans = (data as { items: { plan?: OutreachPlanCard | null }[] }).items.map(({ plan }) => plan);
  return plans.find((plan) => plan?.kind === kind && (plan.steps?.length ?? 0) >= awaiting)!;
}
/** The company of a plan, as stored by the service. */
const storedMember = (card: OutreachPlanCard) =>
  poolOf(service.world, 21).find(({ company_basic_id: id }) => id === card.company_basic_id)!;
/** The company's plan after reloading the board. */
async function reloadedPlan({ company_basic_id }: Pick<OutreachPlanCard, 'company_basic_id'>) {
  const { data } = await getOutreachPoolMemberDetail(21, company_basic_id!);
  return (data as { plan: OutreachPlanCard }).plan;
}
const approvals = (card: OutreachPlanCard) =>
  card.steps!.flatMap(({ step_key }) =>
    service.sent(`POST /mission/workflows/${card.workflow_id}/steps/${step_key}/approve`),
  );

/** An approval contains the text that the user has read, in case the assistant rewrites the mail at this moment. */
const displayedText = ({ subject, full_text }: OutreachPlanStep) => ({ subject, body: full_text });
test('approves each pending mail with its edits and sends only the first one per contact immediately', async () => {
  // Only plans with two contacts have so many mails.
  const card = await planWith(21, 5);
  const [first, second, third] = card.steps!;
  await approvePlanApprovalCard(
    card,
    {
      [first!.step_key!]: { body: first!.full_text!, subject: ' ' },
      [second!.step_key!]: { body: ' <p>New</p>' },
    },
    { sendImmediately: true },
  );
  // The order of the mails depends on the hour at which the plan was written.
  const isSamePerson = second!.contact_id === first!.contact_id;
  const immediate = { send_immediately: true };
  expect(third!.contact_id === first!.contact_id).not.toBe(isSamePerson);
  expect(approvals(card).slice(0, 3)).toEqual([
    { edited_params: displayedText(first!), ...immediate },
    { edited_params: { ...displayedText(second!), body: '<p>New</p>' }, ...(isSamePerson ? {} : immediate) },
    { edited_params: displayedText(third!), ...(isSamePerson ? immediate : {}) },
  ]);
});

test.each([
  ['plan', 'confirm-plan'],
  ['exit', 'confirm-complete'],
])('confirms a card of kind "%s" as a whole, and reports a refusal', async (kind, action) => {
  const card = await planWith(21, 0, kind);
  const path = `/mission/workflows/${card.workflow_id}/${action}`;
  service.faults.add({ path, status: 409, body: { error: '任务已变化' }, times: 1 });
  expect(await approvePlanApprovalCard(card)).toMatchObject({ error: expect.stringMatching('任务已变化') });
  await approvePlanApprovalCard(card);
  expect(service.sent(`POST ${path}`)).toHaveLength(2);
});

test('treats a mail as approved if only the response was lost, and continues with the next one', async () => {
  const card = await planWith(21, 3);
  const path = `/mission/workflows/${card.workflow_id}/steps/${card.steps![0]!.step_key}/approve`;
  service.faults.add({ path, offline: true, times: 1 });
  expect((await approvePlanApprovalCard(card)).error).toBeDefined();
  service.faults.add({ path, cutAfter: 0 });
  await approvePlanApprovalCard(card);
  expect(approvals(card).length).toBeGreaterThan(3);
});

test.each([
  { afterwards: false, outcome: 'fails if another device has approved the old text' },
  { afterwards: true, outcome: 'succeeds if the edit was stored' },
])('the approval of an edited mail with a lost response $outcome', async ({ afterwards }) => {
  const card = await planWith(21, 1);
  const [step] = card.steps!;
  const path = `/mission/workflows/${card.workflow_id}/steps/${step!.step_key}/approve`;
  const approveOnOtherDevice = () => sendChange('POST', path, {}, 'bestEffort');
  await approveOnOtherDevice();
  service.faults.add({ path, offline: true, afterwards });
  const approved = approvePlanApprovalStep(card, step!, { subject: 'New', body: '<p>New</p>' });
  expect((await approved).error === undefined).toBe(afterwards);
});

test('reports how many mails were approved before a refusal, and keeps its reason', async () => {
  const card = await planWith(21, 3);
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

const sentOf = (result: Awaited<ReturnType<typeof sendPlanApprovalCardNow>>) =>
  result.error === undefined ? result.data : undefined;
test.each([
  ['was lost', { cutAfter: 0 }],
  ['says nothing of them', { afterwards: true, body: {} }],
])(
  'reports first mails as sent even if the response %s, so that a retry does not send the next ones',
  async (_, fault) => {
    const card = await planWith(21, 3);
    await approvePlanApprovalCard(card);
    const approved = await reloadedPlan(card);
    service.faults.add({ path: '/mission/workflows/:id/send-now', ...fault });
    const sent = sentOf(await sendPlanApprovalCardNow(approved));
    expect(sent?.promotedCount).toBeGreaterThan(0);
  },
);

test('a second click on an outdated board does not send the next mails', async () => {
  const [shown] = await approvedPlan();
  expect(sentOf(await sendPlanApprovalCardNow(shown))?.promotedCount).toBeGreaterThan(0);
  expect(sentOf(await sendPlanApprovalCardNow(shown))?.promotedCount).toBe(0);
});

test.each(['  ', '<p>&nbsp;</p>'])('approves no mail if one of them was emptied ("%s")', async (body) => {
  const card = await planWith(21, 3);
  const approving = approvePlanApprovalCard(card, { [card.steps![2]!.step_key!]: { body } });
  expect(await approving).toMatchObject({ name: 'WorkflowNotReadyError', reason: 'empty_text' });
  expect(approvals(card)).toEqual([]);
});

test('approves no mail if the assistant has rewritten one since it was loaded', async () => {
  const card = await planWith(21, 3);
  const [first] = card.steps!;
  const stored = storedMember(card).plan!.steps.find(({ step_key }) => step_key === first!.step_key)!;
  stored.full_text = '<p>Shall I call you?</p>';
  // Pressing again does not help either.
  for (const _ of [1, 2]) expect(await approvePlanApprovalCard(card)).toMatchObject({ reason: 'rewritten' });
  stored.subject = 'A call';
  expect(await approvePlanApprovalStep(card, first!)).toMatchObject({ error: expect.stringMatching('改写') });
  expect(approvals(card)).toEqual([]);
  await approvePlanApprovalCard(await reloadedPlan(card));
  expect(stored).toMatchObject({ status: 'PENDING', subject: 'A call' });
  // A user who still sees the old text has nothing left to approve.
  expect(await approvePlanApprovalCard(card)).toMatchObject({ reason: 'step_over' });
});

type StoredSteps = NonNullable<ReturnType<typeof poolOf>[number]['plan']>['steps'];
/** A company with only approved mails: its plan as loaded by the board, and the stored steps. */
async function approvedPlan(): Promise<[OutreachPlanCard, StoredSteps]> {
  const { company_basic_id, plan } = poolOf(service.world, 21).find(
    (member) => member.plan?.kind === 'step' && !reviewsOf(service.world, member).length,
  )!;
  for (const step of plan!.steps) Object.assign(step, { status: 'PENDING', is_approved: true });
  return [await reloadedPlan({ company_basic_id }), plan!.steps];
}
const decisionRequests = () => service.requests.filter(({ path }) => path.startsWith('/mission/'));

test.each([
  ['text', { full_text: '<p>Shall I call you?</p>' }],
  ['recipient', { contact_id: 'somebody-else' }],
])('does not send a mail whose %s has changed since it was loaded', async (_, change) => {
  const [card, stored] = await approvedPlan();
  Object.assign(stored[0]!, change);
  const refusal = { reason: 'rewritten', error: expect.stringContaining('看过新内容后再发送') };
  expect(await sendPlanApprovalStepNow(card, stored[0]!.step_key)).toMatchObject(refusal);
  expect(await sendPlanApprovalCardNow(card)).toMatchObject(refusal);
  expect(decisionRequests()).toEqual([]);
});

test('neither approves nor sends mails to a customer who has replied since', async () => {
  const [card, [step]] = await approvedPlan();
  addReview(service.world, handoffReview(service.world, storedMember(card)));
  const refusal = { error: '客户刚刚回复，请看过后再决定' };
  expect(await sendPlanApprovalCardNow(card)).toMatchObject(refusal);
  Object.assign(step!, { status: 'AWAITING_APPROVAL', is_approved: false });
  expect(await approvePlanApprovalStep(card, stepOf(card, step!.step_key))).toMatchObject(refusal);
  expect(decisionRequests()).toEqual([]);
});

test.each<[string, string, (card: OutreachPlanCard, key: string) => Promise<unknown>]>([
  ['approves', 'step', (card) => approvePlanApprovalCard(card)],
  ['approves one', 'step', (card, key) => approvePlanApprovalStep(card, { step_key: key })],
  ['cancels', 'step', (card, key) => cancelPlanApprovalStep(card, key)],
  ['sends one', 'step', (card, key) => sendPlanApprovalStepNow(card, key)],
  ['sends all', 'step', (card) => sendPlanApprovalCardNow(card)],
  ['resumes and ends', 'exit', (card) => approvePlanApprovalCard(card, {}, { resumeIfPaused: true })],
])('changes nothing if the current state cannot be read: %s', async (_, kind, decide) => {
  const card = await planWith(21, 1, kind);
  service.faults.add({ path: '/agents/21/outreach-pool/members/:id', status: 503 });
  vi.useFakeTimers({ toFake: ['setTimeout'] });
  const { length } = service.requests.filter(({ method }) => method === 'POST');
  const end = decide(card, card.steps![0]!.step_key!);
  // The client waits a second before it tries to read once more.
  await vi.waitFor(() => expect(vi.getTimerCount()).toBe(1));
  await vi.advanceTimersByTimeAsync(1000);
  expect(await end).toMatchObject({ error: expect.stringContaining('未作任何更改') });
  expect(service.requests.filter(({ method }) => method === 'POST')).toHaveLength(length);
});

test.each(['COMPLETED', 'CANCELLED'] as const)(
  'refuses to approve or cancel a mail that another window has completed (%s)',
  async (status) => {
    const card = await planWith(21, 1);
    const [step] = card.steps!;
    storedMember(card).plan!.steps.find(({ step_key }) => step_key === step!.step_key)!.status = status;
    const stepOver = { name: 'WorkflowNotReadyError', reason: 'step_over' };
    const edit = { body: '<p>Mine</p>' };
    expect(await approvePlanApprovalStep(card, step!, edit)).toMatchObject(stepOver);
    expect(await cancelPlanApprovalStep(card, step!.step_key!)).toMatchObject(stepOver);
    const sending = sendPlanApprovalStepNow(card, step!.step_key!);
    expect(await sending).toMatchObject(
      status === 'CANCELLED' ? stepOver : { data: { executed: true, alreadyDone: true } },
    );
  },
);

test.each<[string, string, string, (card: OutreachPlanCard, key: string) => Promise<unknown>]>([
  ['approval', 'CANCELLED', '该步骤已取消', (card, key) => approvePlanApprovalStep(card, stepOf(card, key))],
  ['approval of all', 'CANCELLED', '其余已取消', (card) => approvePlanApprovalCard(card)],
  ['sending', 'CANCELLED', '该步骤已取消', (card, key) => sendPlanApprovalStepNow(card, key)],
  ['cancellation', 'COMPLETED', '该步骤已执行', (card, key) => cancelPlanApprovalStep(card, key)],
])('%s: fails if the mail becomes %s while the request is under way', async (_, status, text, decide) => {
  const card = await planWith(21, 2);
  const { step_key = '' } = card.steps![0]!;
  const stored = storedMember(card).plan!.steps.find((step) => step.step_key === step_key)!;
  const { fetch } = globalThis;
  vi.spyOn(globalThis, 'fetch').mockImplementation((input, init) => {
    if (init?.method === 'POST') Object.assign(stored, { status });
    return fetch(input, init);
  });
  expect(await decide(card, step_key)).toMatchObject({
    reason: 'step_over',
    error: expect.stringContaining(text),
  });
});

test('recognizes all status names of completed steps, even in a plan without `all_steps`', async () => {
  const card = { workflow_id: 'w', agent_id: 21, company_basic_id: 1 };
  const steps = [{ step_key: 'a', status: 'Succeeded' }];
  const body = { data: { company_basic_id: 1, plan: { steps } } };
  service.faults.add({ path: '/agents/21/outreach-pool/members/1', body });
  expect(await cancelPlanApprovalStep(card, 'a')).toMatchObject({
    reason: 'step_over',
  });
});

test('reports mails as sent or cancelled if only the response was lost', async () => {
  const card = await planWith(21, 2);
  const [first, second] = card.steps!;
  const path = `/mission/workflows/${card.workflow_id}/steps/:step/*`;
  service.faults.add({ path, cutAfter: 0 });
  await cancelPlanApprovalStep(card, first!.step_key!);
  expect(await sendPlanApprovalStepNow(card, second!.step_key!)).toMatchObject({
    data: { alreadyDone: false },
  });
});

test('accepts a mail that contains only a picture', async () => {
  const card = await planWith(21, 1);
  await approvePlanApprovalStep(card, card.steps![0]!, {
    body: '<img src="https://a.example/b.png">',
  });
  expect(approvals(card)).toHaveLength(1);
});

test('distinguishes a refusal with its reason from other errors', async () => {
  const card = await planWith(AGENT_WITHOUT_MAILBOX, 1);
  expect(await approvePlanApprovalCard(card)).toMatchObject({
    name: 'WorkflowNotReadyError',
    reason: 'paused_mailbox',
    retryable: false,
    error: '尚未绑定可用发信邮箱，请先绑定发信邮箱',
  });
  service.faults.add({ path: '/mission/*', offline: true });
  expect(await sendPlanApprovalCardNow(card)).not.toHaveProperty('name');
  const [step] = card.steps!;
  expect(await cancelPlanApprovalStep(card, step!.step_key!)).toMatchObject({
    error: expect.stringMatching('网络'),
  });
});

test('refuses plans without a company, without steps or with unnamed steps', async () => {
  const { steps } = await planWith(21, 1);
  expect(await approvePlanApprovalCard({ steps: steps! })).toMatchObject({ error: '缺少公司标识' });
  expect(await approvePlanApprovalCard({ steps: [] })).toMatchObject({
    error: expect.stringMatching('没有可批准的步骤'),
  });
  expect(await approvePlanApprovalStep({}, { step_key: ' ' })).toMatchObject({
    error: expect.stringMatching('缺少步骤标识'),
  });
});

test('does not end a plan if another device has approved one of its mails meanwhile', async () => {
  const card = await planWith(21, 1, 'exit');
  const awaiting = card.steps!.find(({ status }) => status === 'AWAITING_APPROVAL')!;
  await approvePlanApprovalStep(card, awaiting);
  expect(await approvePlanApprovalCard(card)).toMatchObject({ reason: 'approved_since' });
  // If the approved mail was visible, ending the plan is intentional.
  await approvePlanApprovalCard(await reloadedPlan(card));
  expect(service.sent(`POST /mission/workflows/${card.workflow_id}/confirm-complete`)).toHaveLength(1);
});
