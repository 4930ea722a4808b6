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

async function planWith(agentId: number, waiting: number, kind = 'step'): Promise<OutreachPlanCard> {
  const { data } = await getOutreachPool(agentId, { page_size: 200 });
  const plans = (data as { items: { plan?: OutreachPlanCard | null }[] }).items.map(({ plan }) => plan);
  return plans.find((plan) => plan?.kind === kind && (plan.steps?.length ?? 0) >= waiting)!;
}
const approvals = (card: OutreachPlanCard) =>
  card.steps!.flatMap(({ step_key }) =>
    service.sent(`POST /mission/workflows/${card.workflow_id}/steps/${step_key}/approve`),
  );

test('every waiting mail is approved in turn, as it was edited; only the first to each person goes out at once', async () => {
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
  // Whose turn comes second depends on the hour at which the plan was written.
  const isSamePerson = second!.contact_id === first!.contact_id;
  const atOnce = { send_immediately: true };
  expect(third!.contact_id === first!.contact_id).not.toBe(isSamePerson);
  expect(approvals(card).slice(0, 3)).toEqual([
    atOnce,
    { edited_params: { body: '<p>New</p>' }, ...(isSamePerson ? {} : atOnce) },
    isSamePerson ? atOnce : {},
  ]);
});

test.each([
  ['plan', 'confirm-plan'],
  ['exit', 'confirm-complete'],
])('a card that asks about the whole (%s) is answered as such, and a refusal is none', async (kind, deed) => {
  const card = await planWith(21, 0, kind);
  const path = `/mission/workflows/${card.workflow_id}/${deed}`;
  service.faults.add({ path, status: 409, body: { error: '任务已变化' }, times: 1 });
  await expect(approvePlanApprovalCard(card)).rejects.toThrow('任务已变化');
  await approvePlanApprovalCard(card);
  expect(service.sent(`POST ${path}`)).toHaveLength(2);
});

test('a mail that was approved although the answer was lost counts as approved, and the others follow', async () => {
  const card = await planWith(21, 3);
  const path = `/mission/workflows/${card.workflow_id}/steps/${card.steps![0]!.step_key}/approve`;
  service.faults.add({ path, offline: true, times: 1 });
  await expect(approvePlanApprovalCard(card)).rejects.toThrow();
  service.faults.add({ path, cutAfter: 0 });
  await approvePlanApprovalCard(card);
  expect(approvals(card).length).toBeGreaterThan(3);
});

test.each([
  { afterwards: false, outcome: 'is told as failed when another device has approved the old text' },
  { afterwards: true, outcome: 'is told as approved once it is stored' },
])('an edited mail whose answer was lost $outcome', async ({ afterwards }) => {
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

test('a refusal in the middle says how many mails were approved before it, and keeps its reason', async () => {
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
  'first mails that went out although the answer %s are told as sent: the next press would send more',
  async (_, fault) => {
    const { company_basic_id, ...waiting } = await planWith(21, 3);
    await approvePlanApprovalCard(waiting);
    const { data } = await getOutreachPoolMemberDetail(21, company_basic_id!);
    const { plan } = data as { plan: OutreachPlanCard };
    service.faults.add({ path: '/mission/workflows/:id/send-now', ...fault });
    const sent = await sendPlanApprovalCardNow(plan);
    expect(sent.promotedCount).toBeGreaterThan(0);
    expect(sent.stepKeys).toHaveLength(sent.promotedCount);
  },
);

test('pressed again on a board that could not be read meanwhile, it sends nobody the next mail', async () => {
  const [shown] = await approvedPlan();
  expect((await sendPlanApprovalCardNow(shown)).promotedCount).toBeGreaterThan(0);
  expect((await sendPlanApprovalCardNow(shown)).promotedCount).toBe(0);
});

test.each(['  ', '<p>&nbsp;</p>'])(
  'a mail whose text was taken out ("%s") is not approved, nor any other',
  async (body) => {
    const card = await planWith(21, 3);
    const approving = approvePlanApprovalCard(card, { [card.steps![2]!.step_key!]: { body } });
    await expect(approving).rejects.toMatchObject({ name: 'WorkflowNotReadyError', reason: 'empty_text' });
    expect(approvals(card)).toEqual([]);
  },
);

test('a mail that the assistant has rewritten since it was read is not approved, nor any other with it', async () => {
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
  // Nothing is left to approve for whoever still sees the old text.
  await expect(approvePlanApprovalCard(card)).rejects.toMatchObject({ reason: 'step_over' });
});

type StoredSteps = NonNullable<ReturnType<typeof poolOf>[number]['plan']>['steps'];
/** A company whose mails are all approved, as the board has read it, and its mails at the service. */
async function approvedPlan(): Promise<[OutreachPlanCard, StoredSteps]> {
  const { company_basic_id, plan } = poolOf(service.world, 21).find(
    (member) => member.plan?.kind === 'step',
  )!;
  for (const step of plan!.steps) Object.assign(step, { status: 'PENDING', is_approved: true });
  const { data } = await getOutreachPoolMemberDetail(21, company_basic_id);
  return [(data as { plan: OutreachPlanCard }).plan, plan!.steps];
}
const signals = () => service.requests.filter(({ path }) => path.startsWith('/mission/'));

test.each([
  ['text', { full_text: '<p>Shall I call you?</p>' }],
  ['recipient', { contact_id: 'somebody-else' }],
])('a mail whose %s has changed since it was read is not sent at once', async (_, change) => {
  const [card, stored] = await approvedPlan();
  Object.assign(stored[0]!, change);
  const refusal = { reason: 'rewritten', message: expect.stringContaining('看过新内容后再发送') };
  await expect(sendPlanApprovalStepNow(card.workflow_id!, stored[0]!.step_key, card)).rejects.toMatchObject(
    refusal,
  );
  await expect(sendPlanApprovalCardNow(card)).rejects.toMatchObject(refusal);
  expect(signals()).toEqual([]);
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
])('nothing is done while the newest state cannot be read: %s', async (_, kind, decide) => {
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
  'own words for a mail that another window has decided about (%s) are not told as approved, nor is it as cancelled',
  async (status) => {
    const card = await planWith(21, 1);
    const [step] = card.steps!;
    const mission = poolOf(service.world, 21).find(
      ({ company_basic_id: id }) => id === card.company_basic_id,
    )!;
    mission.plan!.steps.find(({ step_key }) => step_key === step!.step_key)!.status = status;
    const over = { name: 'WorkflowNotReadyError', reason: 'step_over' };
    const edit = { body: '<p>Mine</p>' };
    await expect(approvePlanApprovalStep(card.workflow_id!, step!, edit, { card })).rejects.toMatchObject(
      over,
    );
    await expect(
      cancelPlanApprovalStep(card.workflow_id!, step!.step_key!, undefined, card),
    ).rejects.toMatchObject(over);
    const sending = sendPlanApprovalStepNow(card.workflow_id!, step!.step_key!, card);
    await (status === 'CANCELLED'
      ? expect(sending).rejects.toMatchObject(over)
      : expect(sending).resolves.toEqual({ executed: true, alreadyDone: true }));
  },
);

test('the service has several words for a step that is over, and may tell only the steps of the card', async () => {
  const card = { workflow_id: 'w', agent_id: 21, company_basic_id: 1 };
  const steps = [{ step_key: 'a', status: 'Succeeded' }];
  const body = { data: { company_basic_id: 1, plan: { steps } } };
  service.faults.add({ path: '/agents/21/outreach-pool/members/1', body });
  await expect(cancelPlanApprovalStep('w', 'a', undefined, card)).rejects.toMatchObject({
    reason: 'step_over',
  });
});

test('mails that were sent or cancelled although the answer was lost are told as such', async () => {
  const card = await planWith(21, 2);
  const [first, second] = card.steps!;
  const path = `/mission/workflows/${card.workflow_id}/steps/:step/*`;
  service.faults.add({ path, cutAfter: 0 });
  await cancelPlanApprovalStep(card.workflow_id!, first!.step_key!, undefined, card);
  expect(await sendPlanApprovalStepNow(card.workflow_id!, second!.step_key!, card)).toMatchObject({
    alreadyDone: false,
  });
});

test('a picture alone is a text', async () => {
  const card = await planWith(21, 1);
  await approvePlanApprovalStep(card.workflow_id!, card.steps![0]!, {
    body: '<img src="https://a.example/b.png">',
  });
  expect(approvals(card)).toHaveLength(1);
});

test('a refusal says what is missing; a failure is another error', async () => {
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

test('an end does not cancel the mail that a phone has approved since the card was drawn', async () => {
  const card = await planWith(21, 1, 'exit');
  const waiting = card.steps!.find(({ status }) => status === 'AWAITING_APPROVAL')!;
  await approvePlanApprovalStep(card.workflow_id!, waiting);
  await expect(approvePlanApprovalCard(card)).rejects.toMatchObject({ reason: 'approved_since' });
  const { data } = await getOutreachPoolMemberDetail(21, card.company_basic_id!);
  // Whoever sees it approved and ends all the same means it.
  await approvePlanApprovalCard((data as { plan: OutreachPlanCard }).plan);
  expect(service.sent(`POST /mission/workflows/${card.workflow_id}/confirm-complete`)).toHaveLength(1);
});
