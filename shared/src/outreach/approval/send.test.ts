import { expect, test, vi } from 'vitest';
import { testService } from '../../../../service/testing';
import { approvePlanApprovalCard } from './approve';
import { cancelPlanApprovalStep } from './cancel';
import { sendPlanApprovalCardNow, sendPlanApprovalStepNow } from './send';
import { findApprovedPlan, findPlan, reloadPlan, storedSteps } from './testing/find-plan';

const service = testService({ as: 'complete' });

const sentCount = (result: Awaited<ReturnType<typeof sendPlanApprovalCardNow>>) =>
  result.error === undefined ? result.data.promotedCount : undefined;
test.each([
  ['was lost', { cutAfter: 0 }],
  ['says nothing of them', { afterwards: true, body: {} }],
])(
  'reports first mails as sent even if the response %s, so that a retry does not send the next ones',
  async (_, fault) => {
    const card = await findPlan(3);
    await approvePlanApprovalCard(card);
    const approved = await reloadPlan(card);
    service.faults.add({ path: '/mission/workflows/:id/send-now', ...fault });
    expect(sentCount(await sendPlanApprovalCardNow(approved))).toBeGreaterThan(0);
  },
);

test('a second click on an outdated board does not send the next mails, unless the first was refused', async () => {
  const displayed = await findApprovedPlan(service.world);
  const details = { error: 'paused_mailbox' };
  service.faults.add({ path: '/mission/workflows/:id/send-now', status: 409, details, times: 1 });
  expect(await sendPlanApprovalCardNow(displayed)).toMatchObject({ reason: 'paused_mailbox' });
  expect(sentCount(await sendPlanApprovalCardNow(displayed))).toBeGreaterThan(0);
  expect(sentCount(await sendPlanApprovalCardNow(displayed))).toBe(0);
  const [, sent, second] = service.requests.filter(({ path }) => path.endsWith('/send-now'));
  expect(sent?.body).toEqual({ step_keys: ['mail-1-1', 'mail-2-1'] });
  expect(second?.body).toEqual(sent?.body);
});

test('follows up on the same day only with a chosen mail, and not while the one before is on its way', async () => {
  const card = await findApprovedPlan(service.world);
  // The second one waits until the mailbox is free.
  expect(sentCount(await sendPlanApprovalCardNow(card))).toBe(2);
  const current = await reloadPlan(card);
  expect(sentCount(await sendPlanApprovalCardNow(current))).toBe(0);
  expect(await sendPlanApprovalStepNow(current, 'mail-2-2')).toMatchObject({ reason: 'overtakes' });
  // On an outdated board, the user does not know that the first one has gone.
  expect(await sendPlanApprovalStepNow(card, 'mail-1-2')).toMatchObject({ reason: 'sent_since' });
  expect(await sendPlanApprovalStepNow(current, 'mail-1-2')).toMatchObject({ data: { alreadyDone: false } });
});

test('does not send mails that were approved after the board was loaded', async () => {
  const displayed = await findPlan(2);
  await approvePlanApprovalCard(displayed);
  expect(sentCount(await sendPlanApprovalCardNow(displayed))).toBe(0);
});

test('reports mails as sent or cancelled if only the response was lost', async () => {
  const card = await findPlan(2);
  const [first, second] = card.steps!;
  const path = `/mission/workflows/${card.workflow_id}/steps/:step/*`;
  service.faults.add({ path, cutAfter: 0 });
  await cancelPlanApprovalStep(card, first!.step_key!);
  expect(await sendPlanApprovalStepNow(card, second!.step_key!)).toMatchObject({
    data: { alreadyDone: false },
  });
});

test('does not report a mail as sent that is missing in the plan after a failure', async () => {
  const card = await findPlan(2);
  const key = card.steps![0]!.step_key!;
  const path = `/mission/workflows/${card.workflow_id}/steps/:step/send-now`;
  service.faults.add({ path, slow: 300, status: 500 });
  const sending = sendPlanApprovalStepNow(card, key);
  await vi.waitFor(() => expect(service.requests.at(-1)?.method).toBe('POST'));
  const steps = storedSteps(service.world, card);
  steps.splice(0, steps.length, ...steps.filter(({ step_key }) => step_key !== key));
  expect(await sending).toMatchObject({ error: expect.any(String) });
});
