import { beforeEach, expect, test, vi } from 'vitest';
import { Toast } from '@/platform/toast';
import { canClosePage } from '@/testing/can-close-page';
import type { OutreachPoolMember } from '../../model/member';
import { testService } from '../../../../../service/testing';
import { poolOf } from '../../../../../service/outreach/pool/members';
import { addReview, handoffReview } from '../../../../../service/outreach/pool/reviews';
import { memberSelectionKey } from '../model/member-key';
import { createStepDrafts } from '../drafts/step-drafts';
import { createBatchRun } from './batch-run';
import { createBoard } from './create-board';
import { NO_INTERACTION } from './list-freeze';
import { toggleMember } from './selection';
import type { WorkbenchProps } from './state';

const service = testService({ as: 'complete' });
const LIST = '/outreach/workbench';
const AGENT_WITHOUT_MAILBOX = 23;
const showToast = vi.spyOn(Toast, 'show');
beforeEach(() => void showToast.mockClear());

type Options = Partial<Parameters<typeof createBoard>[0]>;
const drafts = createStepDrafts();
const PROPS: WorkbenchProps = {
  agents: [],
  isReadOnly: () => false,
  readDrafts: drafts.getState,
  onOpenEmailRecords: () => {},
  onOpenProspectDetail: () => {},
  onAdjustPlan: () => {},
  onUnreadReplyCountChange: () => {},
};
async function openBoard({ agentId = null, ...options }: Options = {}) {
  const board = createBoard({ agentId, batch: createBatchRun(), props: PROPS, ...options });
  await board.load();
  const current = () => board.store.getState();
  const members = () => current().data?.members ?? [];
  return { board, now: current, members };
}
/** Opens a board whose first response has no companies, so that the default filter is not applied yet. */
function openEmptyBoard() {
  const body = { data: { agents: [], items: [], total: 0 } };
  service.faults.add({ path: LIST, method: 'GET', body, times: 1 });
  return openBoard();
}
/** The company whose first mail awaits approval; all its decisions are made on the card. */
const awaitingMember = (members: readonly OutreachPoolMember[]) =>
  members.find(({ reviews, plan }) => !reviews?.length && plan?.kind === 'step') as OutreachPoolMember;
const toastTexts = () => showToast.mock.calls.map(([{ text1 }]) => text1);

test('filters a new board by "pending approval" unless the user has chosen; an advice filter replaces the default', async () => {
  const { board, now } = await openBoard();
  expect(now().query.filter.poolStatuses).toEqual(['pending_approval']);
  await board.showAdvice('handoff');
  expect(now().query.filter).toMatchObject({ poolStatuses: [], adviceStates: ['handoff'] });
  await board.showStatus(null);
  await board.poll();
  expect(now().query.filter.poolStatuses).toEqual([]);
  const { query } = now();
  await board.showStatus(null);
  expect(now().query).toBe(query);

  const linked = await openBoard({
    initialFilter: { adviceStates: ['handoff'], companyNameKeyword: ' casa ' },
  });
  expect(linked.now().query).toMatchObject({ search: 'casa', filter: { poolStatuses: [] } });
});

test('a company ticked while another search loads is not left selected out of sight', async () => {
  const { board, now, members } = await openBoard({ agentId: 21 });
  await board.showStatus(null);
  await board.openPage(2);
  const member = members().at(-1)!;
  const search = async (text: string, whileLoading = () => {}) => {
    board.search(text);
    whileLoading();
    await vi.waitFor(() => expect(now().load).toBeNull());
  };
  await search(String(member.display_name));
  expect(members()).toHaveLength(1);
  await search('', () => board.store.setState({ selected: toggleMember(now().selected, member, 21) }));
  expect(members().map(({ company_basic_id: id }) => id)).not.toContain(member.company_basic_id);
  expect(now().selected.size).toBe(0);
});

test.each([
  ['already', () => openBoard()],
  ['not yet', openEmptyBoard],
])('a search ignores the default status filter, which is %s applied', async (_, open) => {
  const running = (await openBoard({ initialFilter: { poolStatuses: ['in_progress'] } })).members()[0]!;
  const { board, now, members } = await open();
  board.search(String(running.display_name));
  await vi.waitFor(() => expect(now().load).toBeNull());
  expect(members().map(({ company_basic_id: id }) => id)).toContain(running.company_basic_id);
  expect(now().query.filter.poolStatuses).toEqual([]);
});

test('does not apply the default filter while companies are selected', async () => {
  const { members } = await openBoard({ initialFilter: {} });
  const { board, now } = await openEmptyBoard();
  board.actions.onToggleSelect(awaitingMember(members()));
  await board.poll();
  expect(now()).toMatchObject({ selected: { size: 1 }, query: { filter: { poolStatuses: [] } } });
  board.clearSelection();
  await board.poll();
  expect(now().query.filter.poolStatuses).toEqual(['pending_approval']);
});

test('ignores a response to a request made before an action', async () => {
  const { board, members } = await openBoard({
    agentId: 21,
    initialFilter: { companyNameKeyword: 'Puertoluz Suministros' },
  });
  const member = members()[0] as OutreachPoolMember;
  const poolStatus = () =>
    members().find(({ company_basic_id }) => company_basic_id === member.company_basic_id)?.pool_status;
  service.faults.add({ path: LIST, method: 'GET', slow: 80, times: 1 });
  const staleLoad = board.poll();
  await board.memberActions.togglePause(member, 21);
  expect(poolStatus()).toBe('paused');
  await staleLoad;
  expect(poolStatus()).toBe('paused');
  // A failed reload does not leave the outdated card either, where the user would click it again.
  service.faults.add({ path: LIST, method: 'GET', status: 500, times: 1 });
  await board.memberActions.togglePause(members()[0] as OutreachPoolMember, 21);
  expect(poolStatus()).not.toBe('paused');
});

test('keeps a company visible that was resumed for step-by-step approval', async () => {
  const { board, now, members } = await openBoard({ initialFilter: { poolStatuses: ['pending_approval'] } });
  const member = awaitingMember(members());
  await board.memberActions.togglePause(member, Number(member.agent_id));
  await board.showStatus('paused');
  await board.resumeCard(member.plan ?? {});
  expect(members().map(({ company_basic_id }) => company_basic_id)).toEqual([member.company_basic_id]);
  expect(now().query.search).toBe(member.display_name);
});

test('refreshes the other assistants once a minute while one is selected', async () => {
  const allBoard = await openBoard();
  const agents = (allBoard.now().data?.agents ?? []) as unknown as WorkbenchProps['agents'];
  const { board, now } = await openBoard({ agentId: 23, props: { ...PROPS, agents } });
  const elsewhere = awaitingMember(allBoard.members());
  const id = Number(elsewhere.agent_id);
  const countPending = () =>
    now().data?.agents.find(({ agent_id }) => agent_id === id)?.pending_approval ?? 0;
  const before = countPending();
  await allBoard.board.memberActions.togglePause(elsewhere, id);
  await board.poll();
  expect(countPending()).toBe(before);
  const clock = vi.spyOn(Date, 'now').mockReturnValue(Date.now() + 61_000);
  await board.poll();
  clock.mockRestore();
  expect(countPending()).toBe(before - 1);
});

test('shows the first response even if a reload has started meanwhile', async () => {
  const board = createBoard({
    agentId: 21,
    batch: createBatchRun(),
    props: PROPS,
    initialFilter: {},
  });
  for (const slow of [20, 300]) service.faults.add({ path: LIST, method: 'GET', slow, times: 1 });
  const first = board.load();
  const later = board.refresh();
  await first;
  expect(board.store.getState()).toMatchObject({ load: null, data: { total: expect.any(Number) } });
  await later;
});

test('falls back to the last non-empty page', async () => {
  const { board, now, members } = await openBoard({ agentId: 21 });
  await board.openPage(9);
  expect(now().query.page).toBe(3);
  expect(members()).toHaveLength(5);
  const all = await openBoard();
  await all.board.openGroupPage(21, 9);
  expect(all.now().pages[21]?.page).toBe(2);
  service.faults.add({ path: LIST, method: 'GET', status: 500 });
  await all.board.poll();
  expect(all.now().pages[21]?.page).toBe(2);
});

test('selects matching companies on all pages and deselects those that leave the pool', async () => {
  const { board, now, members } = await openBoard({ agentId: 21 });
  await board.toggleAll();
  const { selected } = now();
  expect(selected.size).toBeGreaterThan(20);
  expect(JSON.stringify([...selected.values()])).not.toContain('full_text');
  const member = awaitingMember(members());
  expect(selected.has(memberSelectionKey(member))).toBe(true);
  const stopFailing = service.faults.add({ path: LIST, method: 'GET', status: 500 });
  await board.memberActions.takeOver(member, 21, []);
  expect(now().selected.has(memberSelectionKey(member))).toBe(false);
  stopFailing();
  await board.poll();
  await board.toggleAll();
  expect(now().selected.size).toBe(0);
  service.faults.add({ path: LIST, method: 'GET', status: 500 });
  await board.toggleAll();
  expect(toastTexts()).toContain('加载全部潜客失败，请稍后重试');
  expect(now().isSelectingAll).toBe(false);
});

test('deselects a company that disappears after its approval', async () => {
  const { board, now, members } = await openBoard({ agentId: 21 });
  const pending = () => members().filter(({ plan }) => plan?.kind === 'step');
  const approve = async (member: OutreachPoolMember) => {
    const how = { edits: {}, immediateStepKeys: [], sendImmediately: false, resume: false };
    expect(await board.memberActions.approveCard(member.plan!, how)).toBe(true);
    expect(members().map(({ company_basic_id: id }) => id)).not.toContain(member.company_basic_id);
  };
  await board.showStatus('pending_approval');
  const [first, second, third] = pending() as [OutreachPoolMember, OutreachPoolMember, OutreachPoolMember];
  for (const member of [first, second, third]) board.actions.onToggleSelect(member);
  await approve(first);
  expect([...now().selected.keys()]).toEqual([second, third].map((member) => memberSelectionKey(member)));

  // With several pages, a company that moved to another page stays selected.
  const answerWith = (items: readonly OutreachPoolMember[], total: number) => {
    const body = { data: { agents: now().data?.agents, total, items } };
    service.faults.add({ path: LIST, method: 'GET', status: 200, times: 1, body });
    return board.poll();
  };
  const shown = members();
  await answerWith(
    shown.filter((member) => member.company_basic_id !== second.company_basic_id),
    40,
  );
  expect(now().selected.size).toBe(2);
  await answerWith(
    shown.filter((member) => member.company_basic_id !== third.company_basic_id),
    39,
  );
  expect([...now().selected.keys()]).toEqual([memberSelectionKey(second)]);
});

test('a background update preserves the order, leaves a placeholder and does not touch the company being edited', async () => {
  const { board, now, members } = await openBoard({ agentId: 21 });
  await board.showStatus('pending_approval');
  const [first, second] = members() as [OutreachPoolMember, OutreachPoolMember];
  const [key, other] = [memberSelectionKey(first), memberSelectionKey(second)];
  board.freeze.setInteraction({ isOverList: true, hovered: { key, height: 300 }, editedKey: other });
  const body = { data: { agents: now().data?.agents, total: 18, items: members().slice(2).toReversed() } };
  const hideBoth = (times: number) =>
    service.faults.add({ path: LIST, method: 'GET', status: 200, times, body });
  hideBoth(1);
  const order = members().map((member) => memberSelectionKey(member));
  await board.poll();
  expect(now().removedMember).toMatchObject({ agentId: 21, height: 300, index: 0 });
  expect(members()[0]).toBe(second);
  expect(members().map((member) => memberSelectionKey(member))).toEqual(order.slice(1));

  // The company is back.
  await board.poll();
  expect(now().removedMember).toBeNull();
  hideBoth(2);
  await board.poll();
  expect(now().removedMember).not.toBeNull();
  board.freeze.setInteraction(NO_INTERACTION);
  await board.poll();
  expect(now().removedMember).toBeNull();
});

test('distinguishes a failed load from an empty list', async () => {
  service.faults.add({ path: LIST, method: 'GET', status: 500, times: 1 });
  const { board, now } = await openBoard();
  expect(now()).toMatchObject({ data: null, load: null, failure: { status: 500 } });
  await board.poll();
  expect(now().failure).toBeNull();
  expect(now().data?.members.length).toBeGreaterThan(0);
});

test("clears the previous assistant's data when the next one's cannot be loaded", async () => {
  const { board, now, members } = await openBoard({ agentId: 21 });
  const stopFailing = [LIST, `${LIST}/today-plan`].map((path) =>
    service.faults.add({ path, method: 'GET', status: 503 }),
  );
  board.showAgent(22);
  await vi.waitFor(() => expect(now().load).toBeNull());
  expect(now()).toMatchObject({ todayPlan: null, data: { members: [], isMissing: true } });
  expect(now().data?.agents).not.toEqual([]);
  for (const stop of stopFailing) stop();
  await board.poll();
  expect(now().data).not.toHaveProperty('isMissing');
  expect(new Set(members().map(({ agent_id }) => agent_id))).toEqual(new Set([22]));
  // A later failure keeps the companies already loaded for the same assistant.
  service.faults.add({ path: LIST, method: 'GET', status: 503 });
  await board.load();
  expect(members()).not.toEqual([]);
});

test('clears the list if the load after a filter change fails, even if a background refresh has started meanwhile', async () => {
  const { board, now, members } = await openBoard({ agentId: 21, initialFilter: {} });
  expect(members()).not.toEqual([]);
  const stopFailing = service.faults.add({ path: LIST, method: 'GET', status: 503 });
  vi.useFakeTimers({ toFake: ['setTimeout'] });
  const loads = [board.showStatus('paused'), board.refresh()];
  await vi.advanceTimersByTimeAsync(10_000);
  await Promise.all(loads);
  expect(now()).toMatchObject({ failure: { status: 503 }, data: { members: [], isMissing: true } });
  await board.toggleAll();
  expect(now().selected.size).toBe(0);
  stopFailing();
});

test('offers the mailbox settings, both before the request and after a refusal', async () => {
  const { board, now, members } = await openBoard({ agentId: AGENT_WITHOUT_MAILBOX });
  const { plan } = awaitingMember(members());
  if (!plan) throw new Error('a company with a plan is needed');
  board.actions.onApproveAll(plan, {}, []);
  expect(now().dialog).toMatchObject({ kind: 'mailbox', agentId: AGENT_WITHOUT_MAILBOX });
  board.store.setState({ dialog: null });
  const step = plan.steps?.[0]?.step_key ?? '';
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

test('offers a retry if the current state could not be read before an action', async () => {
  const { board, members } = await openBoard({ agentId: 21 });
  const member = awaitingMember(members());
  const stopFailing = service.faults.add({ path: '/agents/21/outreach-pool/members/:id', status: 503 });
  expect(await board.memberActions.returnToSea(member, 21, '没有需求', [])).toBe(false);
  const path = `POST /agents/21/outreach-pool/members/${member.company_basic_id}/return-to-sea`;
  expect(service.sent(path)).toEqual([]);
  const { message } = Toast.getState();
  expect(message).toMatchObject({
    text1: '没有读到最新情况，未作任何更改，请重试',
    props: { action: { label: '重试' } },
  });
  stopFailing();
  message?.props?.action?.onPress();
  await vi.waitFor(() => expect(toastTexts()).toContain('已退回公海'));
  expect(service.sent(path)).toMatchObject([{ reason: '没有需求' }]);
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
  const current = again.members().find(({ company_basic_id: id }) => id === member.company_basic_id);
  expect(current?.pool_status).toBe('paused');
});

test('asks before leaving during a batch and reports the companies not processed', async () => {
  const { members } = await openBoard();
  const of = (id: number) => members().filter(({ agent_id }) => agent_id === id);
  const batch = createBatchRun();
  const run = batch
    .getState()
    .run([{ action: 'pause', label: '暂停触达', members: [...of(21).slice(0, 3), ...of(22).slice(0, 2)] }]);
  await vi.waitFor(() => expect(batch.getState().progress).toContain('暂停触达'));
  expect(canClosePage()).toBe(false);
  batch.getState().abort();
  await run;
  expect(canClosePage()).toBe(true);
  expect(toastTexts()).toEqual(['批量操作已中断，还有 2 家未处理']);
  expect(batch.getState()).toMatchObject({ isRunning: false, busyKey: '', statuses: {} });
});

test('offers a retry if the current state could not be read before a batch', async () => {
  const batch = createBatchRun();
  const { members } = await openBoard({ agentId: 21 });
  const [company] = members();
  const filterUnchanged = vi.fn(() => Promise.resolve([company!.company_basic_id]));
  const path = '/agents/21/outreach-pool/batch';
  const stopFailing = service.faults.add({ path, method: 'GET', status: 503 });
  await batch.getState().run([{ action: 'pause', label: '暂停触达', members: [company!], filterUnchanged }]);
  expect(service.sent(`POST ${path}`)).toEqual([]);
  const { message } = Toast.getState();
  expect(message?.text1).toContain('未作任何更改');
  stopFailing();
  // The notice stays available while another batch is running.
  const other = batch
    .getState()
    .run([{ action: 'pause', label: '暂停触达', members: members().slice(1, 2) }]);
  message?.props?.action?.onPress();
  const notice = Toast.getState().message;
  expect(notice?.text1).toBe('正在处理另一批公司，请等它结束后再重试');
  batch.getState().abort();
  await other;
  const before = service.sent(`POST ${path}`).length;
  notice?.props?.action?.onPress();
  await vi.waitFor(() => expect(service.sent(`POST ${path}`)).toHaveLength(before + 1));
  // The retry re-reads the companies, since the first reading is outdated.
  expect(filterUnchanged).toHaveBeenCalledTimes(2);
  batch.getState().abort();
});

test('keeps only failed companies selected when the service lists only failures', async () => {
  const batch = createBatchRun();
  const { members } = await openBoard({ agentId: 21 });
  const some = members().slice(0, 3);
  const items = [{ company_basic_id: some[1]!.company_basic_id, item_status: 'failed', ok: false }];
  const batchData = { batch_id: 'b', action: 'approve', status: 'completed', total: 3, succeeded: 2, items };
  service.faults.add({ path: '/agents/21/outreach-pool/batch', method: 'POST', body: { data: batchData } });
  await batch.getState().run([{ action: 'approve', label: '批准', members: some }]);
  expect(batch.getState().done).toEqual([some[0]!, some[2]!].map((member) => memberSelectionKey(member, 21)));
  expect(toastTexts()).toEqual(['批准完成：成功 2，失败 1']);
});

test('follows a batch after a restart instead of sending it again', async () => {
  const { members } = await openBoard();
  const [first, second] = [createBatchRun(), createBatchRun()];
  const chosen = members().filter(({ agent_id }) => agent_id === 21);
  void first.getState().run([{ action: 'pause', label: '暂停触达', members: chosen.slice(0, 3) }]);
  await vi.waitFor(() => expect(first.getState().progress).toContain('暂停触达'));
  const { part } = first.getState();
  first.getState().abort();
  const following = second.getState().resume(part!);
  await vi.waitFor(() => expect(second.getState().progress).toBe('暂停触达（0/3）'));
  expect(Object.keys(second.getState().statuses)).toHaveLength(3);
  service.clock.advance(10_000);
  await following;
  expect(toastTexts()).toEqual(['已暂停触达 3 家']);
  await second.getState().resume(part!);
  expect(toastTexts()).toHaveLength(1);
  expect(service.sent('POST /agents/21/outreach-pool/batch')).toHaveLength(1);
});
