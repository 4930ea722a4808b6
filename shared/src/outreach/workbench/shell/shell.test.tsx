import { render, renderHook, screen, waitFor, within } from '@testing-library/react';
import { act } from 'react';
import { expect, it, test, vi } from 'vitest';
import { getGlobalAuthTokenStorage } from '@/core/session';
import { emitCrossPlatformEvent } from '@/platform/events';
import { pause } from '@/platform/pause';
import { navigation } from '@/routing/navigation';
import { ClientStores } from '@/testing/client-stores';
import { startRouter } from '@/testing/start-router';
import { press, user } from '@/testing/user';
import { ACCOUNTS } from '../../../../../service/account/seed';
import type { AgentRecord } from '../../../../../service/agents/records';
import { agents } from '../../../../../service/agents/seed';
import { DAY } from '../../../../../service/core/clock';
import { packageOf } from '../../../../../service/credit/packages';
import { grantMembership } from '../../../../../service/credit/purchase';
import { testService } from '../../../../../service/testing';
import { companies } from '../../../../../service/prospects/seed';
import { removeFromPool, poolOf } from '../../../../../service/outreach/pool/members';
import { OUTREACH_POOL_REFRESH_EVENT } from '../../events';
import { useOutreachContext, useOutreachStore } from '../../store';
import { OutreachNav } from '../../navigation/OutreachNav';
import OutreachPage from './OutreachPage';
import { openOutreach, reopen } from './testing/open-outreach';
import { readUrlState } from './url-state';
import { useWorkbenchLocation } from './use-location';
import { useSidePanels } from './use-panels';

const service = testService({ as: 'complete' });
/** The requests for the companies on the board. Those for counts only have a page size of 1. */
const listRequests = () =>
  service.requests.filter(
    ({ path, query }) => path === '/outreach/workbench' && !query.includes('page_size=1&'),
  );

const returnToWindow = () => act(() => void window.dispatchEvent(new Event('focus')));
/** Adds an assistant like Luna, as if it were created on another device. */
function addAssistantElsewhere(changes: Partial<AgentRecord>) {
  const stored = service.world.get(agents);
  const luna = stored.find(({ id }) => id === 21)!;
  stored.push({ ...luna, id: 99, ...changes });
}
const findNameField = () => screen.findByRole<HTMLInputElement>('textbox', { name: '助手名称' });
const expectHandoffFilter = () => expect(listRequests().at(-1)?.query).toContain('advice_states=handoff');

test.each([
  ['/outreach', 'workbench', null, null],
  ['/outreach?agentId=abc&tab=dashboard', 'dashboard', null, null],
  ['/outreach/detail?agentId=7', 'workbench', 7, 7],
  ['/outreach/detail?agentId=7&tab=prospect_pool', 'workbench', 7, null],
  ['/outreach/detail?agentId=7&tab=dashboard&focus=schedule', 'dashboard', 7, 7],
  ['/outreach/detail?agentId=7x', 'workbench', null, null],
])('%s opens %s of %s with the settings of %s', (address, tab, agentId, configOf) => {
  startRouter(address);
  expect(readUrlState(navigation.getCurrentRoute())).toMatchObject({ tab, agentId, configOf });
});

it('asks about unsaved settings before a chat replaces them', async () => {
  openOutreach('/outreach/detail?agentId=21');
  await user.type(await findNameField(), ' 2');
  await press('问小助手');
  const question = await screen.findByRole('dialog', { name: '有未保存的修改' });
  await user.click(within(question).getByRole('button', { name: '继续编辑' }));
  expect((await findNameField()).value).toBe('Luna 2');
  await press('问小助手');
  const again = await screen.findByRole('dialog', { name: '有未保存的修改' });
  await user.click(within(again).getByRole('button', { name: '放弃修改' }));
  expect(await screen.findByRole('tab', { name: /Luna/ })).toBeTruthy();
});

it("does not ask about another assistant's unsaved settings while those that open are loading", async () => {
  const { result } = renderHook(() => ({ panels: useSidePanels(1000), store: useOutreachStore() }), {
    wrapper: ClientStores,
  });
  const { loadAgentForEdit, updateForm } = result.current.store.getState();
  await act(() => loadAgentForEdit(21));
  act(() => updateForm({ name: 'Luna 2' }));
  act(() => result.current.panels.openConfig(22));
  const openChat = vi.fn();
  act(() => result.current.panels.confirmUnsaved(openChat));
  expect(openChat).toHaveBeenCalledOnce();
});

it('keeps the workbench mounted while the user signs in again', async () => {
  openOutreach('/outreach/detail?agentId=21');
  const field = await findNameField();
  await user.type(field, ' 2');
  const session = getGlobalAuthTokenStorage();
  const token = await session.getAccessToken();
  await act(() => session.endLostSession(token));
  expect(field.isConnected).toBe(true);
});

it('raises the pool limit after an upgrade during the setup of the first assistant', async () => {
  service.signIn('nopoints');
  const tiers: (number | undefined)[] = [];
  const Tier = () => void tiers.push(useOutreachContext((state) => state.poolTier?.limit));
  startRouter('/outreach/new');
  render([<OutreachPage key="page" />, <Tier key="tier" />], { wrapper: ClientStores });
  await waitFor(() => expect(tiers.at(-1)).toBe(20));
  grantMembership(service.world, 'u-nopoints', packageOf('standard_monthly')!);
  emitCrossPlatformEvent('credit_done');
  await waitFor(() => expect(tiers.at(-1)).toBe(50));
});

it('offers countries that the current filter hides', async () => {
  openOutreach('/outreach');
  await user.click(await screen.findByRole('tab', { name: /^暂停/ }));
  await waitFor(() => expect(listRequests().at(-1)?.query).toContain('paused'));
  await press(/^筛选/);
  await user.click(await screen.findByText('选择国家/地区，可多选'));
  expect((await screen.findAllByRole('option')).length).toBeGreaterThan(5);
});

it('applies the filter of a link each time it is opened, but not when the user returns to the page', async () => {
  const link = '/outreach/detail?agentId=21&tab=prospect_pool&advice_states=handoff';
  const page = openOutreach(link);
  await waitFor(expectHandoffFilter);
  await user.click(await screen.findByRole('tab', { name: /^暂停/ }));
  await waitFor(() => expect(listRequests().at(-1)?.query).toContain('pool_status=paused'));
  const { length } = listRequests();
  reopen(page);
  await waitFor(() => expect(listRequests().length).toBeGreaterThan(length));
  expect(listRequests().at(-1)?.query).toContain('pool_status=paused');
  act(() => navigation.navigate(link));
  await waitFor(() => expect(listRequests().at(-1)?.query).not.toContain('pool_status'));
  expectHandoffFilter();
});

it.each(['the board', 'another page'])(
  'a message about all customers ends a search, from %s',
  async (from) => {
    const page = openOutreach('/outreach?agentId=21');
    await user.type(await screen.findByPlaceholderText(/^搜索公司/), 'Casa');
    await waitFor(() => expect(listRequests().at(-1)?.query).toContain('Casa'));
    if (from === 'another page') page.rerender(<i />);
    act(() => navigation.navigate('/outreach/detail?agentId=21&tab=prospect_pool'));
    page.rerender(<OutreachPage />);
    await waitFor(() => expect(listRequests().at(-1)?.query).not.toContain('Casa'));
  },
);

it('opens the detail panel for a link to a company that has left its pool', async () => {
  const [member] = poolOf(service.world, 21);
  const { display_name } = service.world.get(companies).find(({ id }) => id === member!.company_basic_id)!;
  removeFromPool(service.world, member!, 'awaiting_human');
  openOutreach(
    `/outreach/detail?agentId=21&tab=prospect_pool&company_name=${encodeURIComponent(display_name)}`,
  );
  expect(await screen.findByRole('tab', { name: new RegExp(display_name) })).toBeTruthy();
});

it("closes a company's panel to show its mails", async () => {
  openOutreach('/outreach?agentId=21');
  await user.click((await screen.findAllByText(/S\.L\.$/))[0]!);
  await press(/^查看发信记录/);
  expect(await screen.findByRole('region', { name: '发信记录' })).toBeTruthy();
  await waitFor(() => expect(screen.queryByRole('tab', { name: '触达概览' })).toBeNull());
});

test("a second click on a company's mails applies the filter again", () => {
  startRouter('/outreach?agentId=21');
  const { result } = renderHook(() => useWorkbenchLocation(() => {}), { wrapper: ClientStores });
  const goThere = () =>
    act(() => result.current.navigateTo({ tab: 'email_records', agentId: 21, companyBasicId: 7 }));
  goThere();
  const { records } = result.current.location;
  goThere();
  expect(result.current.location.records).toEqual(records);
  expect(result.current.location.records).not.toBe(records);
});

it.each(['window', 'page'])(
  'removes an assistant that was deleted elsewhere on return to the %s',
  async (to) => {
    const page = openOutreach('/outreach?agentId=21');
    await screen.findByRole('tab', { name: /^暂停/ });
    const stored = service.world.get(agents);
    stored.splice(
      stored.findIndex(({ id }) => id === 21),
      1,
    );
    if (to === 'page') reopen(page);
    else returnToWindow();
    await waitFor(() => expect(location.href).not.toContain('agentId'));
  },
);

it('opens a link to an assistant created elsewhere since the list was loaded', async () => {
  openOutreach('/outreach');
  await screen.findByRole('tab', { name: /^暂停/ });
  addAssistantElsewhere({ name: '手机上建的' });
  act(() => navigation.navigate('/outreach?agentId=99'));
  expect(await screen.findAllByText('手机上建的')).toBeTruthy();
  expect(location.href).toContain('agentId=99');
});

it('keeps a link to an assistant while the list cannot be reloaded, and looks for it on return', async () => {
  openOutreach('/outreach');
  await screen.findByRole('tab', { name: /^暂停/ });
  const endFault = service.faults.add({ path: '/agents', method: 'GET', status: 500 });
  const countLists = () => service.requests.filter(({ path }) => path === '/agents').length;
  const before = countLists();
  act(() => navigation.navigate('/outreach?agentId=99'));
  await waitFor(() => expect(countLists()).toBeGreaterThan(before));
  await act(() => pause(50));
  expect(location.href).toContain('agentId=99');
  endFault();
  returnToWindow();
  await waitFor(() => expect(location.href).not.toContain('agentId'));
});

it.each([false, true])(
  'shows a first assistant created elsewhere on return, unless one is being set up here: %s',
  async (isWriting) => {
    service.signIn('newcomer');
    openOutreach('/outreach');
    const manual = await screen.findByRole('button', { name: /手动填写栏/ });
    if (isWriting) await user.click(manual);
    addAssistantElsewhere({ user_id: ACCOUNTS.newcomer.user_id });
    returnToWindow();
    if (isWriting) await act(() => pause(500));
    else await screen.findByRole('button', { name: '新建触达助手' });
    expect(screen.queryAllByRole('button', { name: '新建触达助手' })).toHaveLength(isWriting ? 0 : 1);
  },
);

it("removes an assistant's mark in the sidebar when nothing awaits approval any more", async () => {
  openOutreach('/outreach?agentId=22').rerender(
    <>
      <OutreachNav />
      <OutreachPage />
    </>,
  );
  const entry = within(await screen.findByRole('group', { name: '触达助手' }));
  const marks = () => entry.queryAllByText('待审批').length;
  await waitFor(() => expect(marks()).toBeGreaterThan(1));
  const before = marks();
  await screen.findByRole('tab', { name: /^待审批/ });
  for (const member of poolOf(service.world, 22))
    member.paused_at = new Date(service.clock.now()).toISOString();
  act(() => emitCrossPlatformEvent(OUTREACH_POOL_REFRESH_EVENT, {}));
  await waitFor(() => expect(marks()).toBe(before - 1));
});

it('a figure that opens the sent mails moves the focus to them, not to a button above', async () => {
  openOutreach('/outreach?tab=dashboard');
  await press('第 2 封的全部发信记录');
  const mails = await screen.findByRole('region', { name: '发信记录' });
  expect(document.activeElement).not.toBe(document.body);
  expect(document.activeElement?.contains(mails)).toBe(true);
});

const unreadReplies = async () =>
  Number(/\d+/.exec((await screen.findByRole('button', { name: /^发信记录.*\d/ })).textContent));
it('updates the count of unread replies on a tab left open overnight', async () => {
  openOutreach('/outreach?tab=dashboard');
  const before = await unreadReplies();
  service.clock.advance(6 * DAY);
  act(() => void window.dispatchEvent(new Event('online')));
  await waitFor(async () => expect(await unreadReplies()).toBeGreaterThan(before));
});

it('closes the open settings of a deleted assistant', async () => {
  openOutreach('/outreach/detail?agentId=21');
  await user.type(await findNameField(), ' 2');
  await press('Luna的更多操作');
  await user.click(await screen.findByRole('menuitem', { name: '删除' }));
  await press('确认删除');
  await waitFor(() => expect(screen.queryByRole('textbox', { name: '助手名称' })).toBeNull());
  expect(service.sent('DELETE /agents/21')).toHaveLength(1);
});

it('selects the first assistant in the workbench after its creation', async () => {
  service.signIn('newcomer');
  openOutreach('/outreach');
  await press(/手动填写栏/);
  await user.type(await screen.findByRole('textbox', { name: '触达目标画像' }), '批发商');
  await press('生成触达计划');
  await waitFor(() => expect(service.sent('POST /outreach/agents/quick-start')).toHaveLength(1));
  service.clock.advance(20_000);
  await waitFor(() => expect(location.href).toMatch(/agentId=\d+/));
});

test("an administrator can pause and resume a colleague's assistant and add companies, but not configure it", async () => {
  service.signIn('admin');
  openOutreach('/outreach?agentId=32');
  await press('暂停工作');
  await press('恢复工作');
  await press('确认恢复');
  // Only the owner can configure it, and companies found by a search would belong to the administrator.
  expect(screen.queryByRole('button', { name: /去配置邮箱|修改排班|获客/ })).toBeNull();
  await press('手动补池');
  const dialog = within(await screen.findByRole('dialog'));
  await user.click(await dialog.findByLabelText('全选当前页'));
  await user.click(dialog.getByRole('button', { name: /确认加入并启动（/ }));
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull());
});
