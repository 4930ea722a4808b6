import { beforeEach, expect, test, vi } from 'vitest';
import { Toast } from '@/platform/toast';
import type { OutreachPoolMember } from '../../model/member';
import { testService } from '../../../../../service/testing';
import { storedMember } from '../../approval/testing/find-plan';
import { isAwaiting } from '../../../../../service/outreach/pool/status';
import { draftOrigin } from '../drafts/edits';
import { draftKeyOf } from '../drafts/step-drafts';
import { memberSelectionKey } from '../model/member-key';
import { createBatchRun } from './batch-run';
import { createBoard } from './create-board';
import { visibleMembers } from './groups';
import { NO_INTERACTION } from './list-freeze';
import { toggleMember } from './selection';
import type { WorkbenchProps } from './state';
import { awaitingMember, openBoard, PROPS } from './testing/open-test-board';

const service = testService({ as: 'complete' });
const LIST = '/outreach/workbench';
const showToast = vi.spyOn(Toast, 'show');
beforeEach(() => void showToast.mockClear());
const toastTexts = () => showToast.mock.calls.map(([{ text1 }]) => text1);

/** Opens a board whose first response has no companies, so that the default filter is not applied yet. */
function openEmptyBoard() {
  const body = { data: { agents: [], items: [], total: 0 } };
  service.faults.add({ path: LIST, method: 'GET', body, times: 1 });
  return openBoard();
}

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
  await search('', () => board.store.setState({ selected: toggleMember(now().selected, member) }));
  expect(members().map(({ company_basic_id: id }) => id)).not.toContain(member.company_basic_id);
  expect(now().selected.size).toBe(0);
});

test('what is deselected while "select all" loads stays deselected', async () => {
  const { board, now, members } = await openBoard({ agentId: 21 });
  await board.showStatus(null);
  const [ticked, tickedMeanwhile] = members();
  const toggle = board.actions.onToggleSelect;
  toggle(ticked!);
  const selecting = board.toggleAll();
  toggle(ticked!);
  toggle(tickedMeanwhile!);
  toggle(tickedMeanwhile!);
  await selecting;
  expect(now().selected.size).toBeGreaterThan(members().length);
  for (const member of [ticked!, tickedMeanwhile!])
    expect(now().selected.has(memberSelectionKey(member))).toBe(false);

  const selectingRest = board.toggleAll();
  board.clearSelection();
  await selectingRest;
  expect(now()).toMatchObject({ selected: { size: 0 }, isSelectingAll: false });
});

test('a search finds only companies with the name that is set in the filter', async () => {
  const { board, now, members } = await openBoard({ agentId: 21 });
  await board.showStatus(null);
  const { display_name } = members().at(-1)!;
  await board.applyFilter({ companyNameKeyword: String(display_name) });
  // In the e-mail addresses of all contacts.
  board.search('.example');
  await vi.waitFor(() => expect(now().load).toBeNull());
  expect(members().map((member) => member.display_name)).toEqual([display_name]);
});

/** "去处理" sets the status that the board would have chosen itself. */
async function openPending() {
  const opened = await openEmptyBoard();
  await opened.board.showPending();
  return opened;
}
test.each([
  ['already', () => openBoard()],
  ['not yet', openEmptyBoard],
  ['by "去处理"', openPending],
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

test('a page that loads while the user retries a failed list does not block the next one', async () => {
  const { board, now } = await openBoard({ initialFilter: {} });
  service.faults.add({ path: LIST, method: 'GET', status: 500, times: 1 });
  await board.load();
  const opening = board.openGroupPage(21, 2);
  await board.showStatus(null);
  await opening;
  await board.openGroupPage(21, 2);
  expect(now().pages[21]?.page).toBe(2);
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

test.each([1, 2])(
  'a mail on page %i that is being edited shows that it was decided elsewhere, although its company has left the list',
  async (page) => {
    const { board, now } = await openBoard();
    await board.openGroupPage(21, page);
    const shown = () =>
      visibleMembers(now().data!, now().query, now().pages).filter(({ agent_id }) => agent_id === 21);
    const member = shown().find(({ plan }) => plan?.steps?.length)!;
    const findSteps = () =>
      shown().find(({ company_basic_id: id }) => id === member.company_basic_id)?.plan?.all_steps;
    board.freeze.setInteraction({ ...NO_INTERACTION, editedKey: memberSelectionKey(member) });
    const stored = storedMember(service.world, member);
    for (const step of stored.plan!.steps.filter(isAwaiting)) step.status = 'CANCELLED';
    stored.left = { at: service.world.time(), as: 'exited' };
    await board.poll();
    await vi.waitFor(() => expect(findSteps()?.map(({ status }) => status)).toContain('CANCELLED'));
  },
);

test('tells that an edited mail was decided elsewhere without the edits, although its company has left the list', async () => {
  const { board, members } = await openBoard({ agentId: 21 });
  const { company_basic_id, plan } = awaitingMember(members());
  const [step] = plan!.steps!;
  const edited = { ...draftOrigin(plan!, step!), subject: 'Mine' };
  PROPS.readDrafts().change(draftKeyOf(plan), step!.step_key!, edited);
  const stored = storedMember(service.world, { company_basic_id });
  for (const one of stored.plan!.steps.filter(isAwaiting)) one.status = 'CANCELLED';
  stored.left = { at: service.world.time(), as: 'exited' };
  await board.poll();
  await vi.waitFor(() => expect(toastTexts()).toEqual([expect.stringContaining('没有包含你最近的修改')]));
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
  expect(now()).toMatchObject({ todayPlan: null, data: { members: [], areCompaniesMissing: true } });
  expect(now().data?.agents).not.toEqual([]);
  for (const stop of stopFailing) stop();
  await board.poll();
  expect(now().data).not.toHaveProperty('areCompaniesMissing');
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
  expect(now()).toMatchObject({ failure: { status: 503 }, data: { members: [], areCompaniesMissing: true } });
  await board.toggleAll();
  expect(now().selected.size).toBe(0);
  stopFailing();
});
