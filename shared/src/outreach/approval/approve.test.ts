import { afterEach, expect, test, vi } from 'vitest';
import { poolOf } from '../../../../service/outreach/pool/members';
import { testService } from '../../../../service/testing';
import { apiCall, jsonRequest } from '@/core/http';
import { getOutreachPoolMemberDetail } from '../calls/members';
import { getOutreachPool } from '../calls/pool';
import type { OutreachPlanCard } from '../model/plan';
import {
  approvePlanApprovalCard,
  approvePlanApprovalStep,
  cancelPlanApprovalStep,
  sendPlanApprovalCardNow,
  sendPlanApprovalStepNow,
} from './approve';

const service = testService({ as: 'complete' });
afterEach(() => vi.useRealTimers());

async function planWith(agentId: number, awaiting: number, kind = 'step'): Promise<OutreachPlanCard> {
  const { data } = await getOutreachPool(agentId, { page_size: 200 });
  const plans = (data as { items: { plan?: OutreachPlanCard | null }[] }).items.map(({ plan }) => plan);
  return plans.find((plan) => plan?.kind === kind && (plan.steps?.length ?? 0) >= awaiting)!;
}
const approvals = (card: OutreachPlanCard) =>
  card.steps!.flatMap(({ step_key }) =>
    service.sent(`POST /mission/workflows/${card.workflow_id}/steps/${step_key}/approve`),
  );

test('approves each pending mail with its edits and sends only the first one per contact immediately', async () => {
  const card = await planWith(21, 3);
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
    immediate,
    { edited_params: { body: '<p>New</p>' }, ...(isSamePerson ? {} : immediate) },
    isSamePerson ? immediate : {},
  ]);
});

test.each([
  ['plan', 'confirm-plan'],
  ['exit', 'confirm-complete'],
])('confirms a card of kind "%s" as a whole, and rejects on refusal', async (kind, action) => {
  const card = await planWith(21, 0, kind);
  const path = `/mission/workflows/${card.workflow_id}/${action}`;
  service.faults.add({ path, status: 409, body: { error: '任务已变化' }, times: 1 });
  await expect(approvePlanApprovalCard(card)).rejects.toThrow('任务已变化');
  await approvePlanApprovalCard(card);
  expect(service.sent(`POST ${path}`)).toHaveLength(2);
});

test('treats a mail as approved if only the response was lost, and continues with the next one', async () => {
  const card = await planWith(21, 3);
  const path = `/mission/workflows/${card.workflow_id}/steps/${card.steps![0]!.step_key}/approve`;
  service.faults.add({ path, offline: true, times: 1 });
  await expect(approvePlanApprovalCard(card)).rejects.toThrow();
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
  await apiCall(path, jsonRequest('POST', {}));
  service.faults.add({ path, offline: true, afterwards });
  const approved = approvePlanApprovalStep(
    card.workflow_id!,
    step!,
    { subject: 'New', body: '<p>New</p>' },
    { card },
  );
  await (afterwards ? approved : expect(approved).rejects.toThrow());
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
  await expect(approvePlanApprovalCard(card)).rejects.toMatchObject({
    message: '已批准 2 个步骤，其余未批准：公司触达已暂停',
    reason: 'paused_company',
  });
  refuse(0, { status: 403 });
  await expect(approvePlanApprovalCard(card)).rejects.toThrow(/^没有权限执行此操作$/);
});

test.each([
  ['was lost', { cutAfter: 0 }],
  ['says nothing of them', { afterwards: true, body: {} }],
])(
  'reports first mails as sent even if the response %s, so that a retry does not send the next ones',
  async (_, fault) => {
    const { company_basic_id, ...awaiting } = await planWith(21, 3);
    await approvePlanApprovalCard(awaiting);
    const { data } = await getOutreachPoolMemberDetail(21, company_basic_id!);
    const { plan } = data as { plan: OutreachPlanCard };
    service.faults.add({ path: '/mission/workflows/:id/send-now', ...fault });
    const sent = await sendPlanApprovalCardNow(plan);
    expect(sent.promotedCount).toBeGreaterThan(0);
    expect(sent.stepKeys).toHaveLength(sent.promotedCount);
  },
);

test('a second click on an outdated board does not send the next mails', async () => {
  const [shown] = await approvedPlan();
  expect((await sendPlanApprovalCardNow(shown)).promotedCount).toBeGreaterThan(0);
  expect((await sendPlanApprovalCardNow(shown)).promotedCount).toBe(0);
});

test.each(['  ', '<p>&nbsp;</p>'])('approves no mail if one of them was emptied ("%s")', async (body) => {
  const card = await planWith(21, 3);
  const approving = approvePlanApprovalCard(card, { [card.steps![2]!.step_key!]: { body } });
  await expect(approving).rejects.toMatchObject({ name: 'WorkflowNotReadyError', reason: 'empty_text' });
  expect(approvals(card)).toEqual([]);
});

test('approves no mail if the assistant has rewritten one since it was loaded', async () => {
  const card = await planWith(21, 3);
  const [first] = card.steps!;
  const mission = poolOf(service.world, 21).find(({ company_basic_id: id }) => id === card.company_basic_id)!;
  const stored = mission.plan!.steps.find(({ step_key }) => step_key === first!.step_key)!;
  stored.full_text = '<p>Shall I call you?</p>';
  for (const _ of [1, 2])
    await expect(approvePlanApprovalCard(card)).rejects.toMatchObject({ reason: 'rewritten' });
  stored.subject = 'A call';
  await expect(approvePlanApprovalStep(card.workflow_id!, first!, {}, { card })).rejects.toThrow('改写');
  expect(approvals(card)).toEqual([]);
  const { data } = await getOutreachPoolMemberDetail(21, card.company_basic_id!);
  await approvePlanApprovalCard((data as { plan: OutreachPlanCard }).plan);
  expect(stored).toMatchObject({ status: 'PENDING', subject: 'A call' });
  // A user who still sees the old text has nothing left to approve.
  await expect(approvePlanApprovalCard(card)).rejects.toMatchObject({ reason: 'step_over' });
});

type StoredSteps = NonNullable<ReturnType<typeof poolOf>[number]['plan']>['steps'];
/** A company with only approved mails: its plan as loaded by the board, and the stored steps. */
async function approvedPlan(): Promise<[OutreachPlanCard, StoredSteps]> {
  const { company_basic_id, plan } = poolOf(service.world, 21).find(
    (member) => member.plan?.kind === 'step',
  )!;
  for (const step of plan!.steps) Object.assign(step, { status: 'PENDING', is_approved: true });
  const { data } = await getOutreachPoolMemberDetail(21, company_basic_id);
  return [(data as { plan: OutreachPlanCard }).plan, plan!.steps];
}
const decisionRequests = () => service.requests.filter(({ path }) => path.startsWith('/mission/'));

test.each([
  ['text', { full_text: '<p>Shall I call you?</p>' }],
  ['recipient', { contact_id: 'somebody-else' }],
])('does not send a mail whose %s has changed since it was loaded', async (_, change) => {
  const [card, stored] = await approvedPlan();
  Object.assign(stored[0]!, change);
  const refusal = { reason: 'rewritten', message: expect.stringContaining('看过新内容后再发送') };
  await expect(sendPlanApprovalStepNow(card.workflow_id!, stored[0]!.step_key, card)).rejects.toMatchObject(
    refusal,
  );
  await expect(sendPlanApprovalCardNow(card)).rejects.toMatchObject(refusal);
  expect(decisionRequests()).toEqual([]);
});

test.each<[string, string, (card: OutreachPlanCard, key: string) => Promise<unknown>]>([
  ['approves', 'step', (card) => approvePlanApprovalCard(card)],
  [
    'approves one',
    'step',
    (card, key) => approvePlanApprovalStep(card.workflow_id!, { step_key: key }, {}, { card }),
  ],
  ['cancels', 'step', (card, key) => cancelPlanApprovalStep(card.workflow_id!, key, undefined, card)],
  ['sends one', 'step', (card, key) => sendPlanApprovalStepNow(card.workflow_id!, key, card)],
  ['sends all', 'step', (card) => sendPlanApprovalCardNow(card)],
  ['resumes and ends', 'exit', (card) => approvePlanApprovalCard(card, {}, { resumeIfPaused: true })],
])('changes nothing if the current state cannot be read: %s', async (_, kind, decide) => {
  const card = await planWith(21, 1, kind);
  service.faults.add({ path: '/agents/21/outreach-pool/members/:id', status: 503 });
  vi.useFakeTimers({ toFake: ['setTimeout'] });
  const { length } = service.requests.filter(({ method }) => method === 'POST');
  const end = decide(card, card.steps![0]!.step_key!).then(
    () => 'done',
    (refusal: unknown) => refusal,
  );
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
    const mission = poolOf(service.world, 21).find(
      ({ company_basic_id: id }) => id === card.company_basic_id,
    )!;
    mission.plan!.steps.find(({ step_key }) => step_key === step!.step_key)!.status = status;
    const stepOver = { name: 'WorkflowNotReadyError', reason: 'step_over' };
    const edit = { body: '<p>Mine</p>' };
    await expect(approvePlanApprovalStep(card.workflow_id!, step!, edit, { card })).rejects.toMatchObject(
      stepOver,
    );
    await expect(
      cancelPlanApprovalStep(card.workflow_id!, step!.step_key!, undefined, card),
    ).rejects.toMatchObject(stepOver);
    const sending = sendPlanApprovalStepNow(card.workflow_id!, step!.step_key!, card);
    await (status === 'CANCELLED'
      ? expect(sending).rejects.toMatchObject(stepOver)
      : expect(sending).resolves.toEqual({ executed: true, alreadyDone: true }));
  },
);

test('recognizes all status names of completed steps, even in a plan without `all_steps`', async () => {
  const card = { workflow_id: 'w', agent_id: 21, company_basic_id: 1 };
  const steps = [{ step_key: 'a', status: 'Succeeded' }];
  const body = { data: { company_basic_id: 1, plan: { steps } } };
  service.faults.add({ path: '/agents/21/outreach-pool/members/1', body });
  await expect(cancelPlanApprovalStep('w', 'a', undefined, card)).rejects.toMatchObject({
    reason: 'step_over',
  });
});

test('reports mails as sent or cancelled if only the response was lost', async () => {
  const card = await planWith(21, 2);
  const [first, second] = card.steps!;
  const path = `/mission/workflows/${card.workflow_id}/steps/:step/*`;
  service.faults.add({ path, cutAfter: 0 });
  await cancelPlanApprovalStep(card.workflow_id!, first!.step_key!, undefined, card);
  expect(await sendPlanApprovalStepNow(card.workflow_id!, second!.step_key!, card)).toMatchObject({
    alreadyDone: false,
  });
});

test('accepts a mail that contains only a picture', async () => {
  const card = await planWith(21, 1);
  await approvePlanApprovalStep(card.workflow_id!, card.steps![0]!, {
    body: '<img src="https://a.example/b.png">',
  });
  expect(approvals(card)).toHaveLength(1);
});

test('distinguishes a refusal with its reason from other errors', async () => {
  const card = await planWith(23, 1);
  await expect(approvePlanApprovalCard(card)).rejects.toMatchObject({
    name: 'WorkflowNotReadyError',
    reason: 'paused_mailbox',
    retryable: false,
    message: '尚未绑定可用发信邮箱，请先绑定发信邮箱',
  });
  service.faults.add({ path: '/mission/*', offline: true });
  await expect(sendPlanApprovalCardNow(card)).rejects.toMatchObject({ name: 'Error' });
  const [step] = card.steps!;
  await expect(cancelPlanApprovalStep(card.workflow_id!, step!.step_key!)).rejects.toThrow('网络');
  await expect(approvePlanApprovalCard({ steps: [] })).rejects.toThrow('没有可批准的步骤');
  await expect(approvePlanApprovalStep('w', { step_key: ' ' })).rejects.toThrow('缺少步骤标识');
});

test('does not end a plan if another device has approved one of its mails meanwhile', async () => {
  const card = await planWith(21, 1, 'exit');
  const awaiting = card.steps!.find(({ status }) => status === 'AWAITING_APPROVAL')!;
  await approvePlanApprovalStep(card.workflow_id!, awaiting);
  await expect(approvePlanApprovalCard(card)).rejects.toMatchObject({ reason: 'approved_since' });
  const { data } = await getOutreachPoolMemberDetail(21, card.company_basic_id!);
  // If the approved mail was visible, ending the plan is intentional.
  await approvePlanApprovalCard((data as { plan: OutreachPlanCard }).plan);
  expect(service.sent(`POST /mission/workflows/${card.workflow_id}/confirm-complete`)).toHaveLength(1);
});
