import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { Toast } from '@/platform/toast';
import { mayLeave } from '@/testing/may-leave';
import type { OutreachPoolMember } from '../../model/member';
import { testService } from '../../../../../service/testing';
import { poolOf } from '../../../../../service/outreach/pool/members';
import { addReview, handoffReview } from '../../../../../service/outreach/pool/reviews';
import { memberSelectionKey } from '../model/member-key';
import { createBatchRun } from './batch-run';
import { createBoard } from './create-board';
import { HAND_AWAY } from './hold-still';
import type { BoardHost } from './state';

const service = testService({ as: 'complete' });
const LIST = '/outreach/workbench';
const said = vi.spyOn(Toast, 'show');
beforeEach(() => void said.mockClear());
afterEach(() => vi.useRealTimers());

type Start = Partial<Parameters<typeof createBoard>[0]>;
const HOST: BoardHost = { agents: [], onSelectAgentId: () => undefined, isReadOnly: () => false };
async function opened({ agentId = null, ...start }: Start = {}) {
  const board = createBoard({ agentId, batch: createBatchRun(), host: HOST, ...start });
  await board.load('full');
  const now = () => board.store.getState();
  const members = () => now().data?.members ?? [];
  return { board, now, members };
}
/** The company whose first mail waits; all its decisions are made on the card. */
const waiting = (members: readonly OutreachPoolMember[]) =>
  members.find(({ reviews, plan }) => !reviews?.length && plan?.kind === 'step') as OutreachPoolMember;
const texts = () => said.mock.calls.map(([{ text1 }]) => text1);

test('the first look goes to what waits, unless the user has chosen; an advice replaces that choice', async () => {
  const { board, now } = await opened();
  expect(now().query.filter.poolStatuses).toEqual(['pending_approval']);
  await board.showAdvice('handoff');
  expect(now().query.filter).toMatchObject({ poolStatuses: [], adviceStates: ['handoff'] });
  await board.showStatus(null);
  await board.load('background');
  expect(now().query.filter.poolStatuses).toEqual([]);
  const { query } = now();
  await board.showStatus(null);
  expect(now().query).toBe(query);

  const linked = await opened({ initialFilter: { adviceStates: ['handoff'], companyNameKeyword: ' casa ' } });
  expect(linked.now().query).toMatchObject({ search: 'casa', filter: { poolStatuses: [] } });
});

test('a company that is searched for is found in any state', async () => {
  const { board, now, members } = await opened();
  const running = (await opened({ initialFilter: { poolStatuses: ['in_progress'] } })).members()[0]!;
  board.search(String(running.display_name));
  await vi.waitFor(() => expect(now().load).toBeNull());
  expect(members().map(({ company_basic_id: id }) => id)).toContain(running.company_basic_id);

  // Nor does the board turn to what waits while the user is searching.
  const nobody = { data: { agents: [], items: [], total: 0 } };
  service.faults.add({ path: LIST, method: 'GET', body: nobody, times: 1 });
  const other = await opened();
  other.board.search(String(running.display_name));
  await vi.waitFor(() => expect(other.now().load).toBeNull());
  expect(other.now().query.filter.poolStatuses).toEqual([]);
});

test('what begins to wait later takes nobody away from companies that are chosen', async () => {
  const { members } = await opened({ initialFilter: {} });
  const nobody = { data: { agents: [], items: [], total: 0 } };
  service.faults.add({ path: LIST, method: 'GET', body: nobody, times: 1 });
  const { board, now } = await opened();
  board.actions.onToggleSelect(waiting(members()));
  await board.load('background');
  expect(now()).toMatchObject({ selected: { size: 1 }, query: { filter: { poolStatuses: [] } } });
  board.clearSelection();
  await board.load('background');
  expect(now().query.filter.poolStatuses).toEqual(['pending_approval']);
});

test('an answer that was asked for before a deed does not bring back what the deed has changed', async () => {
  const { board, members } = await opened({
    agentId: 21,
    initialFilter: { companyNameKeyword: 'Puertoluz Suministros' },
  });
  const member = members()[0] as OutreachPoolMember;
  const isPaused = () =>
    members().find(({ company_basic_id }) => company_basic_id === member.company_basic_id)?.pool_status;
  service.faults.add({ path: LIST, method: 'GET', slow: 80, times: 1 });
  const late = board.load('background');
  await board.deeds.togglePause(member, 21);
  expect(isPaused()).toBe('paused');
  await late;
  expect(isPaused()).toBe('paused');
  // Nor does a reading that fails leave the card as it was, to be pressed again.
  service.faults.add({ path: LIST, method: 'GET', status: 500, times: 1 });
  await board.deeds.togglePause(members()[0] as OutreachPoolMember, 21);
  expect(isPaused()).not.toBe('paused');
});

test('a paused company whose steps are to be approved one by one stays in view when it goes on', async () => {
  const { board, now, members } = await opened({ initialFilter: { poolStatuses: ['pending_approval'] } });
  const member = waiting(members());
  await board.deeds.togglePause(member, Number(member.agent_id));
  await board.showStatus('paused');
  await board.resumeCard(member.plan ?? {});
  expect(members().map(({ company_basic_id }) => company_basic_id)).toEqual([member.company_basic_id]);
  expect(now().query.search).toBe(member.display_name);
});

test("beside one assistant's board the others are brought up to date as well, once a minute", async () => {
  const known = await opened();
  const agents = (known.now().data?.agents ?? []) as unknown as BoardHost['agents'];
  const { board, now } = await opened({ agentId: 23, host: { ...HOST, agents } });
  const elsewhere = waiting(known.members());
  const id = Number(elsewhere.agent_id);
  const waits = () => now().data?.agents.find(({ agent_id }) => agent_id === id)?.pending_approval ?? 0;
  const before = waits();
  await known.board.deeds.togglePause(elsewhere, id);
  await board.load('background');
  expect(waits()).toBe(before);
  const clock = vi.spyOn(Date, 'now').mockReturnValue(Date.now() + 61_000);
  await board.load('background');
  clock.mockRestore();
  expect(waits()).toBe(before - 1);
});

test('companies that join while the board is first read keep nobody waiting', async () => {
  const board = createBoard({
    agentId: 21,
    batch: createBatchRun(),
    host: HOST,
    initialFilter: { companyNameKeyword: '' },
  });
  for (const slow of [20, 300]) service.faults.add({ path: LIST, method: 'GET', slow, times: 1 });
  const first = board.load('full');
  const later = board.refresh();
  await first;
  expect(board.store.getState()).toMatchObject({ load: null, data: { total: expect.any(Number) } });
  await later;
});

test('the last page that has companies is shown when those behind it are gone', async () => {
  const { board, now, members } = await opened({ agentId: 21 });
  await board.turnPage(9);
  expect(now().query.page).toBe(3);
  expect(members()).toHaveLength(5);
  const all = await opened();
  await all.board.turnGroup(21, 9);
  expect(all.now().pages[21]?.page).toBe(2);
  service.faults.add({ path: LIST, method: 'GET', status: 500 });
  await all.board.load('background');
  expect(all.now().pages[21]?.page).toBe(2);
});

test('all that fit are chosen, also from other pages, and whoever leaves the pool is chosen no longer', async () => {
  const { board, now, members } = await opened({ agentId: 21 });
  await board.selectAll();
  const { selected } = now();
  expect(selected.size).toBeGreaterThan(20);
  expect(JSON.stringify([...selected.values()])).not.toContain('full_text');
  const member = waiting(members());
  expect(selected.has(memberSelectionKey(member))).toBe(true);
  const stopFailing = service.faults.add({ path: LIST, method: 'GET', status: 500 });
  await board.deeds.takeOver(member, 21, []);
  expect(now().selected.has(memberSelectionKey(member))).toBe(false);
  stopFailing();
  await board.load('background');
  await board.selectAll();
  expect(now().selected.size).toBe(0);
  service.faults.add({ path: LIST, method: 'GET', status: 500 });
  await board.selectAll();
  expect(texts()).toContain('加载全部潜客失败，请稍后重试');
  expect(now().isSelectingAll).toBe(false);
});

test('who was approved on their card and has left the list is not in the next batch', async () => {
  const { board, now, members } = await opened({ agentId: 21 });
  const pending = () => members().filter(({ plan }) => plan?.kind === 'step');
  const approve = async (member: OutreachPoolMember) => {
    const how = { edits: {}, immediateStepKeys: [], sendImmediately: false, resume: false };
    expect(await board.deeds.approveCard(member.plan!, how)).toBe(true);
    expect(members().map(({ company_basic_id: id }) => id)).not.toContain(member.company_basic_id);
  };
  await board.showStatus('pending_approval');
  const [first, second, third] = pending() as [OutreachPoolMember, OutreachPoolMember, OutreachPoolMember];
  for (const member of [first, second, third]) board.actions.onToggleSelect(member);
  await approve(first);
  expect([...now().selected.keys()]).toEqual([second, third].map((member) => memberSelectionKey(member)));

  // Where there are further pages, one that has been pushed there stays chosen.
  const answerWith = (items: readonly OutreachPoolMember[], total: number) => {
    const body = { data: { agents: now().data?.agents, total, items } };
    service.faults.add({ path: LIST, method: 'GET', status: 200, times: 1, body });
    return board.load('background');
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

test('under the hand nothing moves: a company that leaves keeps its place, one that is written in its record', async () => {
  const { board, now, members } = await opened({ agentId: 21 });
  await board.showStatus('pending_approval');
  const [first, second] = members() as [OutreachPoolMember, OutreachPoolMember];
  const [key, other] = [memberSelectionKey(first), memberSelectionKey(second)];
  board.still.move({ isOnList: true, pointed: { key, height: 300 }, typing: other });
  service.faults.add({
    path: LIST,
    method: 'GET',
    status: 200,
    times: 1,
    body: { data: { agents: now().data?.agents, total: 18, items: members().slice(2).toReversed() } },
  });
  const order = members().map((member) => memberSelectionKey(member));
  await board.load('background');
  expect(now().left).toMatchObject({ agentId: 21, height: 300, place: 0 });
  expect(members()[0]).toBe(second);
  expect(members().map((member) => memberSelectionKey(member))).toEqual(order.slice(1));
  board.still.move(HAND_AWAY);
  await board.load('background');
  expect(now().left).toBeNull();
});

test('a list that could not be read is not an empty one', async () => {
  service.faults.add({ path: LIST, method: 'GET', status: 500, times: 1 });
  const { board, now } = await opened();
  expect(now()).toMatchObject({ data: null, load: null, failure: { status: 500 } });
  await board.load('background');
  expect(now().failure).toBeNull();
  expect(now().data?.members.length).toBeGreaterThan(0);
});

test("when another assistant's companies and figures cannot be read, the former one's do not stand for them", async () => {
  const { board, now, members } = await opened({ agentId: 21 });
  const stopFailing = [LIST, `${LIST}/today-plan`].map((path) =>
    service.faults.add({ path, method: 'GET', status: 503 }),
  );
  board.showAgent(22);
  await vi.waitFor(() => expect(now().load).toBeNull());
  expect(now()).toMatchObject({ todayPlan: null, data: { members: [], isMissing: true } });
  expect(now().data?.agents).not.toEqual([]);
  for (const stop of stopFailing) stop();
  await board.load('background');
  expect(now().data).not.toHaveProperty('isMissing');
  expect(new Set(members().map(({ agent_id }) => agent_id))).toEqual(new Set([22]));
  // An assistant's own companies stay when a later reading fails.
  service.faults.add({ path: LIST, method: 'GET', status: 503 });
  await board.load('full');
  expect(members()).not.toEqual([]);
});

test('a missing mailbox leads to the settings, before the service is asked and after it has refused', async () => {
  const { board, now, members } = await opened({ agentId: 23 });
  const { plan } = waiting(members());
  if (!plan) throw new Error('a company with a plan is needed');
  board.actions.onApproveAll(plan, {}, []);
  expect(now().dialog).toMatchObject({ kind: 'mailbox', agentId: 23 });
  board.store.setState({ dialog: null });
  const step = plan.steps?.[0]?.step_key ?? '';
  await board.deeds.approveStep(plan, step, { edit: undefined, resume: false, sendImmediately: true });
  expect(now()).toMatchObject({ dialog: { kind: 'mailbox', agentId: 23 }, busyKey: '' });
});

test('a missing mailbox that is reported late leaves the open dialog in place', async () => {
  const { board, now, members } = await opened({ agentId: 23 });
  const member = waiting(members());
  const step = member.plan?.steps?.[0]?.step_key ?? '';
  const approving = board.deeds.approveStep(member.plan!, step, {
    edit: undefined,
    resume: false,
    sendImmediately: false,
  });
  board.actions.onReturnToSea(member);
  await approving;
  expect(now().dialog?.kind).toBe('return');
  expect(texts()).toContain('尚未绑定可用发信邮箱，请先绑定发信邮箱');
});

test('a decision that was stopped because the newest state could not be read can be repeated from its notice', async () => {
  const { board, members } = await opened({ agentId: 21 });
  const member = waiting(members());
  const stopFailing = service.faults.add({ path: '/agents/21/outreach-pool/members/:id', status: 503 });
  expect(await board.deeds.returnToSea(member, 21, '没有需求', [])).toBe(false);
  const path = `POST /agents/21/outreach-pool/members/${member.company_basic_id}/return-to-sea`;
  expect(service.sent(path)).toEqual([]);
  const { message } = Toast.getState();
  expect(message).toMatchObject({
    text1: '没有读到最新情况，未作任何更改，请重试',
    props: { action: { label: '重试' } },
  });
  stopFailing();
  message?.props?.action?.onPress();
  await vi.waitFor(() => expect(texts()).toContain('已退回公海'));
  expect(service.sent(path)).toMatchObject([{ reason: '没有需求' }]);
});

test('after a refusal the board shows the rewritten mail, also under the pointer, and that one can be approved', async () => {
  const { board, members } = await opened({ agentId: 21 });
  const { company_basic_id: id } = waiting(members());
  board.still.move({ ...HAND_AWAY, isOnList: true });
  const stored = poolOf(service.world, 21).find((one) => one.company_basic_id === id)!.plan!.steps[0]!;
  stored.full_text = '<p>Shall I call you?</p>';
  const approve = () => {
    const plan = members().find(({ company_basic_id }) => company_basic_id === id)!.plan!;
    const how = { edit: undefined, resume: false, sendImmediately: false };
    return board.deeds.approveStep(plan, stored.step_key, how);
  };
  expect(await approve()).toBe(false);
  expect(texts().at(-1)).toContain('请看过新内容后再批准');
  expect(await approve()).toBe(true);
});

test('a customer who has replied since the card was drawn is not given back', async () => {
  const { board, members } = await opened({ agentId: 21 });
  const member = waiting(members());
  const id = member.company_basic_id;
  const stored = poolOf(service.world, 21).find((one) => one.company_basic_id === id)!;
  addReview(service.world, handoffReview(service.world, stored));
  expect(await board.deeds.returnToSea(member, 21, '', [])).toBe(false);
  expect(texts()).toEqual(['客户刚刚回复，请看过后再决定']);
  // The user has seen the reply by now.
  const answered = members().find(({ company_basic_id }) => company_basic_id === id)!;
  expect(await board.deeds.returnToSea(answered, 21, '', [])).toBe(true);
});

test.each([
  [{ sendImmediately: false, resume: false }, {}],
  [
    { sendImmediately: true, resume: true },
    { send_immediately: true, resume_if_paused: true },
  ],
])('all mails of a card are approved as the user has chosen: %o', async (chosen, sent) => {
  const { board, members } = await opened({ agentId: 21 });
  const { plan } = waiting(members());
  const [first] = plan?.steps ?? [];
  await board.deeds.approveCard(plan!, { edits: {}, immediateStepKeys: [], ...chosen });
  const path = `/mission/workflows/${plan?.workflow_id}/steps/${first?.step_key}/approve`;
  expect(service.sent(`POST ${path}`)).toEqual([sent]);
});

test('a paused company goes on before its plan is confirmed, and what was done by then is told', async () => {
  const { board, members } = await opened({ agentId: 21 });
  const member = members().find(({ plan }) => plan?.kind === 'plan')!;
  const resumed = `POST /agents/21/outreach-pool/members/${member.company_basic_id}/resume`;
  await board.deeds.togglePause(member, 21);
  service.faults.add({ path: '/mission/*', body: { error: '任务已变化' }, status: 409 });
  await board.deeds.approveCard(member.plan!, {
    edits: {},
    immediateStepKeys: [],
    sendImmediately: false,
    resume: true,
  });
  expect(texts().at(-1)).toBe('已恢复触达，但没有批准：任务已变化');
  expect(service.sent(resumed)).toHaveLength(1);
});

test('who approves a mail before its plan is offered to confirm that plan, and can then approve the mail', async () => {
  const { board, members } = await opened({ agentId: 21 });
  const planned = () => members().find(({ company_basic_id: id }) => id === company)?.plan;
  const company = members().find(({ plan }) => plan?.kind === 'plan')?.company_basic_id;
  const approve = () => {
    const plan = planned();
    if (!plan) throw new Error('a company with a plan is needed');
    const [step] = plan.steps ?? [];
    return board.deeds.approveStep(plan, step?.step_key ?? '', {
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

test('a board that is left while it is at work, and opened again, waits for the same', async () => {
  const { board, members } = await opened({ agentId: 22 });
  const member = waiting(members());
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'], shouldAdvanceTime: true });
  service.faults.add({ path: '/agents/:id/outreach-pool/*', method: 'POST', slow: 20_000 });
  const paused = board.deeds.togglePause(member, 22);
  const again = await opened({ agentId: 22, batch: board.batch, initialFilter: {} });
  expect(await again.board.deeds.takeOver(member, 22, [])).toBe(false);
  await vi.advanceTimersByTimeAsync(20_000);
  expect(await paused).toBe(true);
  await vi.waitFor(() => expect(again.now().busyKey).toBe(''));
  const now = again.members().find(({ company_basic_id: id }) => id === member.company_basic_id);
  expect(now?.pool_status).toBe('paused');
});

test('a batch that is cut short asks first, and says how many companies it has not reached', async () => {
  const { members } = await opened();
  const of = (id: number) => members().filter(({ agent_id }) => agent_id === id);
  const batch = createBatchRun();
  const run = batch
    .getState()
    .run([{ action: 'pause', label: '暂停触达', members: [...of(21).slice(0, 3), ...of(22).slice(0, 2)] }]);
  await vi.waitFor(() => expect(batch.getState().progress).toContain('暂停触达'));
  expect(mayLeave()).toBe(false);
  batch.getState().abort();
  await run;
  expect(mayLeave()).toBe(true);
  expect(texts()).toEqual(['批量操作已中断，还有 2 家未处理']);
  expect(batch.getState()).toMatchObject({ isRunning: false, busyKey: '', statuses: {} });
});

test('a batch that was stopped because the newest state could not be read can be repeated from its notice', async () => {
  const batch = createBatchRun();
  const { members } = await opened({ agentId: 21 });
  const [company] = members();
  const stillFits = vi.fn(() => Promise.resolve([company!.company_basic_id]));
  const path = '/agents/21/outreach-pool/batch';
  const stopFailing = service.faults.add({ path, method: 'GET', status: 503 });
  await batch.getState().run([{ action: 'pause', label: '暂停触达', members: [company!], stillFits }]);
  expect(service.sent(`POST ${path}`)).toEqual([]);
  const { message } = Toast.getState();
  expect(message?.text1).toContain('未作任何更改');
  stopFailing();
  // Another batch runs: the notice stays available until it has ended.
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
  // Time has passed since the companies were read for the first attempt.
  expect(stillFits).toHaveBeenCalledOnce();
  batch.getState().abort();
});

test('a batch that lists its failures alone leaves only those chosen', async () => {
  const batch = createBatchRun();
  const { members } = await opened({ agentId: 21 });
  const some = members().slice(0, 3);
  const items = [{ company_basic_id: some[1]!.company_basic_id, item_status: 'failed', ok: false }];
  const over = { batch_id: 'b', action: 'approve', status: 'completed', total: 3, succeeded: 2, items };
  service.faults.add({ path: '/agents/21/outreach-pool/batch', method: 'POST', body: { data: over } });
  await batch.getState().run([{ action: 'approve', label: '批准', members: some }]);
  expect(batch.getState().done).toEqual([some[0]!, some[2]!].map((member) => memberSelectionKey(member, 21)));
  expect(texts()).toEqual(['批准完成：成功 2，失败 1']);
});

test('a batch that the service works on when the client is closed is followed after the start, and not offered again', async () => {
  const { members } = await opened();
  const [first, second] = [createBatchRun(), createBatchRun()];
  const chosen = members().filter(({ agent_id }) => agent_id === 21);
  void first.getState().run([{ action: 'pause', label: '暂停触达', members: chosen.slice(0, 3) }]);
  await vi.waitFor(() => expect(first.getState().progress).toContain('暂停触达'));
  const { part } = first.getState();
  first.getState().abort();
  const following = second.getState().takeUp(part!);
  await vi.waitFor(() => expect(second.getState().progress).toBe('暂停触达（0/3）'));
  expect(Object.keys(second.getState().statuses)).toHaveLength(3);
  service.clock.advance(10_000);
  await following;
  expect(texts()).toEqual(['已暂停触达 3 家']);
  await second.getState().takeUp(part!);
  expect(texts()).toHaveLength(1);
  expect(service.sent('POST /agents/21/outreach-pool/batch')).toHaveLength(1);
});
