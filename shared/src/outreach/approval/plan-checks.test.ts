import { afterEach, expect, test, vi } from 'vitest';
import { addReview, handoffReview } from '../../../../service/outreach/pool/reviews';
import { testService } from '../../../../service/testing';
import type { OutreachPlanCard } from '../model/plan';
import { approvePlanApprovalCard, approvePlanApprovalStep } from './approve';
import { cancelPlanApprovalStep } from './cancel';
import { stepOf } from './plan-steps';
import { sendPlanApprovalCardNow, sendPlanApprovalStepNow } from './send';
import { findApprovedPlan, findPlan, storedMember, storedSteps } from './testing/find-plan';

const service = testService({ as: 'complete' });
afterEach(() => {
  vi.restoreAllMocks();
});

const decisionRequests = () => service.requests.filter(({ path }) => path.startsWith('/mission/'));

test.each([
  ['text', { full_text: '<p>Shall I call you?</p>' }],
  ['recipient', { contact_id: 'somebody-else' }],
])('does not send a mail whose %s has changed since it was loaded', async (_, change) => {
  const card = await findApprovedPlan(service.world);
  const [step] = storedSteps(service.world, card);
  Object.assign(step!, change);
  const refusal = { reason: 'rewritten', error: expect.stringContaining('看过新内容后再发送') };
  expect(await sendPlanApprovalStepNow(card, step!.step_key)).toMatchObject(refusal);
  expect(await sendPlanApprovalCardNow(card)).toMatchObject(refusal);
  expect(decisionRequests()).toEqual([]);
});

test('neither approves nor sends mails to a customer who has replied since, but cancels them', async () => {
  const card = await findApprovedPlan(service.world);
  const [step] = storedSteps(service.world, card);
  addReview(service.world, handoffReview(service.world, storedMember(service.world, card)));
  const refusal = { error: '客户刚刚回复，请看过后再决定' };
  expect(await sendPlanApprovalCardNow(card)).toMatchObject(refusal);
  Object.assign(step!, { status: 'AWAITING_APPROVAL', is_approved: false });
  expect(await approvePlanApprovalStep(card, stepOf(card, step!.step_key))).toMatchObject(refusal);
  expect(decisionRequests()).toEqual([]);
  await cancelPlanApprovalStep(card, step!.step_key);
  expect(step).toMatchObject({ status: 'CANCELLED' });
});

test.each<[string, string, (card: OutreachPlanCard, key: string) => Promise<unknown>]>([
  ['approves', 'step', (card) => approvePlanApprovalCard(card)],
  ['approves one', 'step', (card, key) => approvePlanApprovalStep(card, { step_key: key })],
  ['cancels', 'step', (card, key) => cancelPlanApprovalStep(card, key)],
  ['sends one', 'step', (card, key) => sendPlanApprovalStepNow(card, key)],
  ['sends all', 'step', (card) => sendPlanApprovalCardNow(card)],
  ['resumes and ends', 'exit', (card) => approvePlanApprovalCard(card, {}, { resumeIfPaused: true })],
])('changes nothing if the current state cannot be read: %s', async (_, kind, decide) => {
  const card = await findPlan(1, { kind });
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

const STEP_OVER = { name: 'WorkflowNotReadyError', reason: 'step_over' };
test.each<[string, object]>([
  ['COMPLETED', { data: { alreadyDone: true } }],
  ['RUNNING', { data: { alreadyDone: false } }],
  ['FAILED', STEP_OVER],
  ['CANCELLED', STEP_OVER],
])('refuses to approve or cancel a mail that another window has decided (%s)', async (status, sending) => {
  const card = await findPlan(1);
  const [step] = card.steps!;
  const stored = storedSteps(service.world, card).find(({ step_key }) => step_key === step!.step_key)!;
  // Sending adds the signature.
  const full_text = `${stored.full_text}<p>Ann</p>`;
  Object.assign(stored, { status, full_text, executed_at: service.world.time() });
  const edit = { body: '<p>Mine</p>' };
  expect(await approvePlanApprovalStep(card, step!, edit)).toMatchObject(STEP_OVER);
  expect(await cancelPlanApprovalStep(card, step!.step_key!)).toMatchObject(STEP_OVER);
  expect(await sendPlanApprovalStepNow(card, step!.step_key!)).toMatchObject(sending);
});

test('if one of several mails was decided elsewhere, tells that the others are not approved or sent', async () => {
  const card = await findPlan(3);
  const [stored] = storedSteps(service.world, card);
  Object.assign(stored!, { status: 'PENDING', is_approved: true, full_text: '<p>Mine</p>' });
  expect(await approvePlanApprovalCard(card)).toMatchObject({
    error: expect.stringContaining('其余还没有批准'),
  });
  const approved = await findApprovedPlan(service.world);
  Object.assign(storedSteps(service.world, approved)[0]!, { status: 'CANCELLED' });
  expect(await sendPlanApprovalCardNow(approved)).toMatchObject({ error: '该步骤已取消，其余还没有发送' });
});

test.each<[string, string, string, (card: OutreachPlanCard, key: string) => Promise<unknown>]>([
  ['approval', 'CANCELLED', '该步骤已取消', (card, key) => approvePlanApprovalStep(card, stepOf(card, key))],
  ['approval of all', 'CANCELLED', '其余已取消', (card) => approvePlanApprovalCard(card)],
  ['sending', 'CANCELLED', '该步骤已取消', (card, key) => sendPlanApprovalStepNow(card, key)],
  ['cancellation', 'COMPLETED', '该步骤已执行', (card, key) => cancelPlanApprovalStep(card, key)],
])('%s: fails if the mail becomes %s while the request is under way', async (_, status, text, decide) => {
  const card = await findPlan(2);
  const { step_key = '' } = card.steps![0]!;
  const stored = storedSteps(service.world, card).find((step) => step.step_key === step_key)!;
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
