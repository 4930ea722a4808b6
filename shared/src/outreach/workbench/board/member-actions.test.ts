import { beforeEach, expect, test, vi } from 'vitest';
import { Toast } from '@/platform/toast';
import { DAY } from '../../../../../service/core/clock';
import { testService } from '../../../../../service/testing';
import { poolOf } from '../../../../../service/outreach/pool/members';
import { addReview, handoffReview } from '../../../../../service/outreach/pool/reviews';
import { stepsOfPlan } from '../../approval/plan-steps';
import { reloadPlan, storedMember } from '../../approval/testing/find-plan';
import type { OutreachPlanCard } from '../../model/plan';
import { removeDecidedDrafts } from '../drafts/remove-decided-drafts';
import { draftKeyOf } from '../drafts/step-drafts';
import { busyKeys } from './busy-key';
import { NO_INTERACTION } from './list-freeze';
import { awaitingMember, openBoard, PROPS } from './testing/open-test-board';

const service = testService({ as: 'complete' });
const AGENT_WITHOUT_MAILBOX = 23;
const showToast = vi.spyOn(Toast, 'show');
beforeEach(() => void showToast.mockClear());
const toastTexts = () => showToast.mock.calls.map(([{ text1 }]) => text1);

test('offers the mailbox settings, both before the request and after a refusal', async () => {
  const { board, now, members } = await openBoard({ agentId: AGENT_WITHOUT_MAILBOX });
  const { plan } = awaitingMember(members());
  if (!plan) throw new Error('a company with a plan is needed');
  const step = plan.steps?.[0]?.step_key ?? '';
  for (const press of [
    () => board.actions.onApproveAll(plan, {}, []),
    () => board.actions.onApproveStep(plan, step, {}, false),
    () => board.actions.onSendStepNow(plan, plan.steps![0]!),
    () => board.actions.onSendCardNow(plan),
  ]) {
    press();
    expect(now().dialog).toMatchObject({ kind: 'mailbox', agentId: AGENT_WITHOUT_MAILBOX });
    board.store.setState({ dialog: null });
  }
  await board.memberActions.approveStep(plan, step, {
    edit: undefined,
    resume: false,
    sendImmediately: true,
  });
  expect(now()).toMatchObject({ dialog: { kind: 'mailbox', agentId: AGENT_WITHOUT_MAILBOX }, busyKey: '' });
});

test('a missing mailbox does not replace a dialog opened meanwhile', async () => {
  const { board, now, members } = await openBoard({ agentId: AGENT_WITHOUT_MAILBOX });
  const member = awaitingMember(members());
  const step = member.plan?.steps?.[0]?.step_key ?? '';
  const approving = board.memberActions.approveStep(member.plan!, step, {
    edit: undefined,
    resume: false,
    sendImmediately: false,
  });
  board.actions.onReturnToSea(member);
  await approving;
  expect(now().dialog?.kind).toBe('return');
  expect(toastTexts()).toContain('尚未绑定可用发信邮箱，请先绑定发信邮箱');
});

test('if the current state could not be read, a dialog stays open; only there can the user repeat its action', async () => {
  const { board, now, members } = await openBoard({ agentId: 21 });
  const member = awaitingMember(members());
  const stopFailing = service.faults.add({ path: '/agents/21/outreach-pool/members/:id', status: 503 });
  board.actions.onReturnToSea(member);
  expect(await board.memberActions.returnToSea(member, 21, '没有需求', [3])).toBe(false);
  const path = `POST /agents/21/outreach-pool/members/${member.company_basic_id}/return-to-sea`;
  expect(service.sent(path)).toEqual([]);
  expect(now().dialog?.kind).toBe('return');
  const { message } = Toast.getState();
  expect(message?.text1).toBe('没有读到最新情况，未作任何更改，请重试');
  // Its "重试" would still work after the user has changed the reason or closed the dialog.
  expect(message?.props?.action).toBeUndefined();
  stopFailing();
  expect(await board.memberActions.returnToSea(member, 21, '已有供应商', [])).toBe(true);
  expect(now().dialog).toBeNull();
  expect(service.sent(path)).toEqual([{ reason: '已有供应商', company_tag_ids: [] }]);
});

test('shows a rewritten mail after the refusal, even under the pointer, and lets the user approve it', async () => {
  const { board, members } = await openBoard({ agentId: 21 });
  const { company_basic_id: id } = awaitingMember(members());
  board.freeze.setInteraction({ ...NO_INTERACTION, isOverList: true });
  const stored = poolOf(service.world, 21).find((one) => one.company_basic_id === id)!.plan!.steps[0]!;
  stored.full_text = '<p>Shall I call you?</p>';
  const approve = () => {
    const plan = members().find(({ company_basic_id }) => company_basic_id === id)!.plan!;
    const how = { edit: undefined, resume: false, sendImmediately: false };
    return board.memberActions.approveStep(plan, stored.step_key, how);
  };
  expect(await approve()).toBe(false);
  expect(toastTexts().at(-1)).toContain('请看过新内容后再批准');
  expect(await approve()).toBe(true);
});

test('does not return a customer to 公海 who has replied meanwhile', async () => {
  const { board, members } = await openBoard({ agentId: 21 });
  const member = awaitingMember(members());
  const id = member.company_basic_id;
  const stored = poolOf(service.world, 21).find((one) => one.company_basic_id === id)!;
  addReview(service.world, handoffReview(service.world, stored));
  expect(await board.memberActions.returnToSea(member, 21, '', [])).toBe(false);
  expect(toastTexts()).toEqual(['客户刚刚回复，请看过后再决定']);
  // The board shows the reply now.
  const answered = members().find(({ company_basic_id }) => company_basic_id === id)!;
  expect(await board.memberActions.returnToSea(answered, 21, '', [])).toBe(true);
});

test.each([21, null])(
  'a search ends when the only company that it has found is taken over (assistant %s)',
  async (agentId) => {
    const { board, now, members } = await openBoard({ agentId });
    const search = async (text: string) => {
      board.search(text);
      await vi.waitFor(() => expect(now().load).toBeNull());
    };
    const takeOver = (member = members()[0]!) => board.memberActions.takeOver(member, 21, [3]);
    await search('Puertoluz');
    expect(members().length).toBeGreaterThan(1);
    const [{ company_basic_id: id } = {}] = members();
    await takeOver();
    const path = `POST /agents/21/outreach-pool/members/${id}/human-takeover`;
    expect(service.sent(path)).toEqual([{ company_tag_ids: [3] }]);
    expect(now().query.search).toBe('Puertoluz');
    await search('Puertoluz Suministros');
    expect(members()).toHaveLength(1);
    await takeOver();
    expect(now().query.search).toBe('');
    expect(members().length).toBeGreaterThan(10);
  },
);

test.each([
  [{ sendImmediately: false, resume: false }, {}],
  [
    { sendImmediately: true, resume: true },
    { send_immediately: true, resume_if_paused: true },
  ],
])("approves a card's mails with the chosen options: %o", async (chosen, sent) => {
  const { board, members } = await openBoard({ agentId: 21 });
  const { plan } = awaitingMember(members());
  const [first] = plan?.steps ?? [];
  await board.memberActions.approveCard(plan!, { edits: {}, immediateStepKeys: [], ...chosen });
  const path = `/mission/workflows/${plan?.workflow_id}/steps/${first?.step_key}/approve`;
  const edited_params = { subject: first?.subject, body: first?.full_text };
  expect(service.sent(`POST ${path}`)).toEqual([{ edited_params, ...sent }]);
});

test('each press on a card acts on its mail or company, and tells what was done', async () => {
  const { board, now, members } = await openBoard({ agentId: 21, initialFilter: {} });
  const { company_basic_id: id } = awaitingMember(members());
  const current = () => members().find(({ company_basic_id }) => company_basic_id === id)!;
  const press = async (act: (plan: OutreachPlanCard) => unknown) => {
    const plan = current().plan!;
    act(plan);
    // A double click counts once.
    act(plan);
    await vi.waitFor(() => expect(now().busyKey).toBe(''));
    return toastTexts().at(-1);
  };
  const stored = storedMember(service.world, { company_basic_id: id });
  const storedStep = (key: string) => stored.plan!.steps.find(({ step_key }) => step_key === key);

  const edits = { 'mail-1-1': { subject: 'Hi Ann' }, 'mail-2-1': { subject: 'Hi Bo' } };
  const approving = press((plan) => board.actions.onApproveStep(plan, 'mail-1-1', edits, true));
  // By this key, the card prevents edits that would be lost.
  expect(now().busyKey).toBe(busyKeys.approveStep(current().plan!, 'mail-1-1'));
  expect(await approving).toBe('已批准并触发立即发送');
  expect(storedStep('mail-1-1')).toMatchObject({ subject: 'Hi Ann', status: 'COMPLETED' });
  expect(await press((plan) => board.actions.onCancelStep(plan, 'mail-2-1'))).toBe('已取消该步骤');
  expect(storedStep('mail-2-1')).toMatchObject({ status: 'CANCELLED' });
  expect(await press((plan) => board.actions.onApproveStep(plan, 'mail-2-2', edits, false))).toBe(
    '已批准该步骤',
  );
  expect(storedStep('mail-2-2')).toMatchObject({ status: 'PENDING', send_now_since: null });
  const send = () => press((plan) => board.memberActions.sendStep(plan, 'mail-2-2'));
  expect(await send()).toBe('已进入立即发送队列');
  service.clock.advance(7 * DAY);
  expect(await send()).toBe('该邮件已完成发送');
  expect(await press((plan) => board.memberActions.sendCard(plan))).toBe('当前没有待立即发送的邮件');
  const member = current();
  expect(await press(() => board.actions.onPause({ ...member, pool_status: 'paused' }))).toBe('已启用触达');
  // A mistake can be corrected at once.
  expect(await press(() => board.actions.onPause(member))).toBe('已暂停触达');
  expect(stored.paused_at).toBeTruthy();
  // The next press of an impatient user hits "启用触达".
  board.actions.onPause({ ...member, pool_status: 'paused' });
  expect(now().busyKey).toBe('');
  // An approval would resume the company, so a dialog asks first.
  const paused = await reloadPlan({ company_basic_id: id });
  board.actions.onApproveStep(paused, 'mail-1-2', edits, true);
  expect(now().dialog).toMatchObject({ kind: 'approve', stepKey: 'mail-1-2', edits, sendImmediately: true });
  const how = { edit: undefined, resume: true, sendImmediately: false };
  expect(await board.memberActions.approveStep(paused, 'mail-1-2', how)).toBe(true);
  expect(stored.paused_at).toBeNull();
});

test('asks before approving or sending several mails, or moving a company out of the pool', async () => {
  const { board, now, members } = await openBoard({ agentId: 21 });
  const member = awaitingMember(members());
  const plan = member.plan!;
  const [step] = plan.steps!;
  const edits = { [step!.step_key!]: { subject: 'Hi Ann' } };
  const { actions } = board;
  const leaving = { members: [member], agentId: 21 };
  actions.onApproveAll(plan, edits, [step!.step_key!]);
  const approval = { edits, immediateStepKeys: [step!.step_key], sendImmediately: false };
  expect(now().dialog).toEqual({ kind: 'approve', card: plan, ...approval });
  actions.onSendStepNow(plan, step!);
  expect(now().dialog).toEqual({ kind: 'sendStep', card: plan, step });
  actions.onSendCardNow(plan);
  expect(now().dialog).toEqual({ kind: 'sendCard', card: plan });
  actions.onHumanTakeover(member);
  expect(now().dialog).toEqual({ kind: 'takeover', ...leaving });
  actions.onReturnToSea(member);
  expect(now()).toMatchObject({ busyKey: '', dialog: { kind: 'return', ...leaving } });
});

test.each([false, true])(
  'the edits of a cancelled mail are given up, but not those typed after the press: %s',
  async (isTyping) => {
    const { board, now, members } = await openBoard({ agentId: 21, initialFilter: {} });
    const plan = awaitingMember(members()).plan!;
    const [{ step_key: key = '' } = {}] = plan.steps!;
    const { change, discard } = PROPS.readDrafts();
    change(draftKeyOf(plan), key, { subject: 'Mine' });
    board.actions.onCancelStep(plan, key);
    if (isTyping) change(draftKeyOf(plan), key, { subject: 'Mine, and more' });
    await vi.waitFor(() => expect(now().busyKey).toBe(''));
    // Otherwise a notice tells the user that they were lost.
    const { isDecided = false } = PROPS.readDrafts().plans[draftKeyOf(plan)]![key]!;
    expect(isDecided).toBe(!isTyping);
    discard(draftKeyOf(plan), [key]);
  },
);

test('"全部批准" on a card with one mail sends it as ticked, without a dialog', async () => {
  const { board, now, members } = await openBoard({ agentId: 21 });
  const { company_basic_id: id } = awaitingMember(members());
  const stored = storedMember(service.world, { company_basic_id: id });
  const [mail, ...others] = stored.plan!.steps;
  for (const step of others) step.status = 'CANCELLED';
  const key = mail!.step_key;
  board.actions.onApproveAll(await reloadPlan({ company_basic_id: id }), { [key]: { subject: 'Hi Ann' } }, [
    key,
  ]);
  await vi.waitFor(() => expect(toastTexts()).toEqual(['已批准全部步骤']));
  await vi.waitFor(() => expect(now()).toMatchObject({ busyKey: '', dialog: null }));
  expect(mail).toMatchObject({ subject: 'Hi Ann', status: 'COMPLETED' });
});

test.each(['one mail', 'all'])(
  '"重试" approves %s as edited since, unless a text was emptied',
  async (what) => {
    const { board, members } = await openBoard({ agentId: 21 });
    const { plan } = awaitingMember(members());
    const [{ step_key: key = '' } = {}] = plan!.steps!;
    const path = `POST /mission/workflows/${plan!.workflow_id}/steps/${key}/approve`;
    const stopFailing = service.faults.add({ path: '/agents/21/outreach-pool/members/:id', status: 503 });
    const how = { resume: what === 'all', sendImmediately: false };
    await (what === 'all'
      ? board.memberActions.approveCard(plan!, { ...how, edits: {}, immediateStepKeys: [] })
      : board.memberActions.approveStep(plan!, key, { ...how, edit: undefined }));
    const { message } = Toast.getState();
    stopFailing();
    const { change, setPictureUploading } = PROPS.readDrafts();
    setPictureUploading(draftKeyOf(plan), key, true);
    message?.props?.action?.onPress();
    expect(toastTexts().at(-1)).toBe('邮件图片上传中，请稍候再批准');
    setPictureUploading(draftKeyOf(plan), key, false);
    change(draftKeyOf(plan), key, { subject: '' });
    message?.props?.action?.onPress();
    expect(toastTexts().at(-1)).toBe('邮件主题或正文是空的，请填写后再批准');
    // The assistant has rewritten the mail since the user started editing it.
    const over = { subject: 'Lamps', body: '<p>Former</p>' };
    change(draftKeyOf(plan), key, { subject: 'Mine', over, isImmediate: true });
    message?.props?.action?.onPress();
    await vi.waitFor(() => expect(toastTexts().at(-1)).toMatch(/^已批准/));
    const edited_params = { subject: 'Mine', body: over.body };
    const resume = how.resume ? { resume_if_paused: true } : {};
    expect(service.sent(path)).toEqual([{ edited_params, send_immediately: true, ...resume }]);
  },
);

test.each([false, true])(
  'mails approved with edits (all: %s) are not reported as lacking them if the service adds a signature',
  async (isAll) => {
    const { board, members } = await openBoard({ agentId: 21, initialFilter: {} });
    const { plan } = awaitingMember(members());
    const [{ step_key: key = '' } = {}] = plan?.steps ?? [];
    const edit = { body: '<p>Shall I call you?</p>' };
    PROPS.readDrafts().change(draftKeyOf(plan), key, edit);
    const how = { resume: false, sendImmediately: false };
    await (isAll
      ? board.memberActions.approveCard(plan!, { ...how, edits: { [key]: edit }, immediateStepKeys: [] })
      : board.memberActions.approveStep(plan!, key, { ...how, edit }));
    const approved = await reloadPlan(plan!);
    const all_steps = stepsOfPlan(approved).map((step) => ({
      ...step,
      full_text: `${step.full_text}<p>Ann</p>`,
    }));
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
    Toast.hide();
    await vi.advanceTimersByTimeAsync(1000);
    removeDecidedDrafts(PROPS.readDrafts(), { ...approved, all_steps });
    expect(PROPS.readDrafts().plans[draftKeyOf(plan)]).toEqual({});
    expect(toastTexts()).toEqual([isAll ? '已批准全部步骤' : '已批准该步骤']);
  },
);

test('resumes a paused company before confirming its plan, and reports a partial success', async () => {
  const { board, members } = await openBoard({ agentId: 21 });
  const member = members().find(({ plan }) => plan?.kind === 'plan')!;
  const resumed = `POST /agents/21/outreach-pool/members/${member.company_basic_id}/resume`;
  await board.memberActions.togglePause(member, 21);
  service.faults.add({ path: '/mission/*', body: { error: '任务已变化' }, status: 409 });
  await board.memberActions.approveCard(member.plan!, {
    edits: {},
    immediateStepKeys: [],
    sendImmediately: false,
    resume: true,
  });
  expect(toastTexts().at(-1)).toBe('已恢复触达，但没有批准：任务已变化');
  expect(service.sent(resumed)).toHaveLength(1);
});

test('offers to confirm the plan first when a mail is approved too early', async () => {
  const { board, members } = await openBoard({ agentId: 21 });
  const planned = () => members().find(({ company_basic_id: id }) => id === company)?.plan;
  const company = members().find(({ plan }) => plan?.kind === 'plan')?.company_basic_id;
  const approve = () => {
    const plan = planned();
    if (!plan) throw new Error('a company with a plan is needed');
    const [step] = plan.steps ?? [];
    return board.memberActions.approveStep(plan, step?.step_key ?? '', {
      edit: undefined,
      resume: false,
      sendImmediately: false,
    });
  };
  const details = { error: 'paused_mailbox' };
  service.faults.add({ path: '/mission/*', status: 409, body: { details }, times: 1 });
  expect(await approve()).toBe(false);
  expect(board.store.getState().dialog?.kind).toBe('mailbox');
  expect(await approve()).toBe(false);
  const { message } = Toast.getState();
  expect(message).toMatchObject({ type: 'warning', props: { action: { label: '确认计划' } } });
  message?.props?.action?.onPress();
  await vi.waitFor(() => expect(planned()?.kind).toBe('step'));
  await vi.waitFor(() => expect(board.store.getState().busyKey).toBe(''));
  expect(await approve()).toBe(true);
});

test('a reopened board waits for the action that is still running', async () => {
  const { board, members } = await openBoard({ agentId: 22 });
  const member = awaitingMember(members());
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'], shouldAdvanceTime: true });
  service.faults.add({ path: '/agents/:id/outreach-pool/*', method: 'POST', slow: 20_000 });
  const paused = board.memberActions.togglePause(member, 22);
  const again = await openBoard({ agentId: 22, batch: board.batch, initialFilter: {} });
  expect(await again.board.memberActions.takeOver(member, 22, [])).toBe(false);
  await vi.advanceTimersByTimeAsync(20_000);
  expect(await paused).toBe(true);
  await vi.waitFor(() => expect(again.now().busyKey).toBe(''));
  expect((await openBoard({ agentId: 22, batch: board.batch })).now().busyKey).toBe('');
  const current = again.members().find(({ company_basic_id: id }) => id === member.company_basic_id);
  expect(current?.pool_status).toBe('paused');
});
