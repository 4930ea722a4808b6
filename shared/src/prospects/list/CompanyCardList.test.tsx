import { act, render, renderHook, screen, waitFor, within } from '@testing-library/react';
import { Activity, useState } from 'react';
import { beforeEach, expect, it, vi } from 'vitest';
import { ChatContext } from '@/conversation/chat-context';
import { IDLE_STREAM_STATE } from '@/conversation/stream-state';
import { Toast } from '@/platform/toast';
import { ClientStores } from '@/testing/client-stores';
import { press, user } from '@/testing/user';
import { MEMBER_TYPES, periods } from '../../../../service/credit/membership';
import { poolOf } from '../../../../service/outreach/pool/members';
import { testService } from '../../../../service/testing';
import { addProspectSeaGroupMembers } from '../data/calls/sea-groups';
import type { ProspectCompany } from '../data/company';
import { EMPTY_PROSPECT_ADVANCED_FILTER } from '../filter/model';
import { sortCompaniesByMode } from '../rules/sort';
import { CustomerProvider, useCustomerStore } from '../store/store';
import { FilterChips } from './head/FilterChips';
import { changeLifecycle } from './selection/change-lifecycle';
import { CompanyCardList } from './CompanyCardList';
import type { CompanyCardListProps } from './props';

const service = testService({ as: 'complete' });
beforeEach(() => void vi.spyOn(console, 'error').mockReturnValue());

/** Returns the signed-in user's store after loading, and a function to render lists. */
async function signedIn() {
  const { result } = renderHook(() => useCustomerStore(), { wrapper: ClientStores });
  const store = result.current;
  await waitFor(() => expect(store.getState().companies.length).toBeGreaterThan(0));
  await waitFor(() => expect(store.getState().companiesLoadingMore).toBe(false));
  const screenOf = (lists: Partial<CompanyCardListProps>[]) => (
    <CustomerProvider store={store}>
      {lists.map((list, index) => (
        // The order never changes.
        <section key={index} aria-label={`list ${index}`}>
          <CompanyCardList companies={store.getState().companies} {...list} />
        </section>
      ))}
    </CustomerProvider>
  );
  const show = (...lists: Partial<CompanyCardListProps>[]) => {
    const shown = render(screenOf(lists), { wrapper: ClientStores });
    return { ...shown, change: (...next: typeof lists) => shown.rerender(screenOf(next)) };
  };
  return { store, show, selectedIds: () => store.getState().selectedCompanyIds };
}
const place = () => screen.getByRole('navigation', { name: '分页' }).textContent;
const rows = () => screen.getAllByRole('article');
const blocked = () => screen.getAllByRole<HTMLInputElement>('checkbox').filter(({ disabled }) => disabled);
const pressInBar = (name: string) =>
  user.click(within(screen.getByRole('toolbar', { name: '批量操作' })).getByRole('button', { name }));

it('selecting a company renders one row, also in a list of thousands', async () => {
  const { store, show } = await signedIn();
  const rendered: number[] = [];
  const companies = Array.from({ length: 5000 }, (_, index) =>
    Object.defineProperty<ProspectCompany>({ id: index + 1, display_name: `No. ${index + 1}` }, 'is_read', {
      get: () => rendered.push(index + 1) > 0,
    }),
  );
  show({
    companies,
    pickerMode: true,
    lockSelectionMode: true,
    maxSelection: 9,
    selectionBlockReason: () => undefined,
  });
  expect(rendered.length).toBeGreaterThan(5);
  expect(rendered.length).toBeLessThan(200);
  rendered.length = 0;
  act(() => store.getState().toggleCompanySelected(3));
  expect(new Set(rendered)).toEqual(new Set([3]));
});

it('shows a notice when a search hides the whole latest round', async () => {
  const { show } = await signedIn();
  const earlier = { id: 1, display_name: 'No. 1', is_latest_acquisition_round: false };
  const list = show({ companies: [earlier], inChatCard: true, searchQuery: 'No. 1' });
  expect(screen.getByText(/^未找到匹配的潜客/)).toBeTruthy();
  list.change({
    companies: [earlier, { id: 2, display_name: 'No. 12' }],
    inChatCard: true,
    searchQuery: 'No. 1',
  });
  expect(screen.queryByText(/^未找到匹配的潜客/)).toBeNull();
});

it('shows "no results" for a search even while an answer is running', async () => {
  const { result: chat } = renderHook(() => ChatContext.useStoreApi(), { wrapper: ClientStores });
  chat.current.setState({ getSSEStreamState: () => ({ ...IDLE_STREAM_STATE, isGenerating: true }) });
  const lists = (searchQuery: string) => (
    <ChatContext.Provider store={chat.current}>
      <CompanyCardList companies={[]} searchQuery={searchQuery} />
    </ChatContext.Provider>
  );
  const { rerender } = render(lists(''), { wrapper: ClientStores });
  expect(screen.getByLabelText('正在发现更多客户')).toBeTruthy();
  rerender(lists('xyz'));
  expect(screen.queryByLabelText('正在发现更多客户')).toBeNull();
});

it('does not show "no results" while the list is loading', async () => {
  const { store, show } = await signedIn();
  show({ companies: [], searchQuery: 'No. 1' });
  expect(screen.getByText(/^未找到匹配的潜客/)).toBeTruthy();
  act(() => store.setState({ companiesLoadingMore: true, companiesComplete: false }));
  expect(screen.queryByText(/^未找到匹配的潜客/)).toBeNull();
  expect(screen.getByText('潜客加载中...')).toBeTruthy();
});

it("does not call a chat's list outdated if only a part of it could be loaded", async () => {
  const { store, show } = await signedIn();
  const { companies, refreshCompanies } = store.getState();
  const load = () => act(() => refreshCompanies({ chat_card_id: 103 }));
  const path = '/prospect/companies';
  service.faults.add({ path, body: { data: companies.slice(0, 1), total: 99 }, times: 1 });
  service.faults.add({ path });
  await load();
  show({ inChatCard: true });
  screen.getByText('只读到一部分潜客');
  service.faults.clear();
  await load();
  expect(screen.queryByRole('alert')).toBeNull();
  service.faults.add({ path });
  await load();
  screen.getByText(/^未能更新/);
});

function NarrowChips() {
  const [filter, setFilter] = useState({ ...EMPTY_PROSPECT_ADVANCED_FILTER, contactChannels: ['email'] });
  const none = { sources: {}, leading: null, onOpenDialog: () => {} };
  return <FilterChips {...none} isDense filter={filter} onChange={setFilter} />;
}
it('a condition stays open in a narrow list while its value is replaced', async () => {
  render(<NarrowChips />, { wrapper: ClientStores });
  await press('联系方式邮箱');
  await user.click(await screen.findByRole('option', { name: '邮箱' }));
  await user.click(screen.getByRole('option', { name: 'facebook' }));
  expect(screen.getByRole('button', { name: '联系方式facebook' })).toBeTruthy();
});

const names = () => screen.getAllByRole('article').map((row) => /No\. \d/.exec(row.textContent)?.[0]);
it('a new company does not move the row under the pointer', async () => {
  const { show } = await signedIn();
  const [first, second, third] = [1, 2, 3].map((id): ProspectCompany => {
    return { id, display_name: `No. ${id}`, created_at: `2026-01-0${id}T00:00:00Z` };
  }) as [ProspectCompany, ProspectCompany, ProspectCompany];
  const list = show({ companies: [first, second] });
  await user.hover(screen.getAllByRole('article')[0]!);
  list.change({ companies: [first, second, third] });
  expect(names()).toEqual(['No. 2', 'No. 1', 'No. 3']);
  await user.hover(document.body);
  expect(names()).toEqual(['No. 3', 'No. 2', 'No. 1']);
});

it('restores the page of the prospect page only; a new search or order starts at page one', async () => {
  const { store, show } = await signedIn();
  const first = show({ listFilterKey: 'a' });
  await press('下一页');
  await press('下一页');
  first.unmount();
  const picker = show({ lockSelectionMode: true });
  expect(place()).toMatch(/^1 /);
  picker.unmount();
  const again = show({ listFilterKey: 'a' });
  expect(place()).toMatch(/^3 /);
  again.change({ listFilterKey: 'b' });
  expect(place()).toMatch(/^1 /);
  await press('下一页');
  act(() => store.getState().setCompanyListSortMode('discover_asc'));
  expect(place()).toMatch(/^1 /);
});

it('a closed list keeps the selection of another one; ending selection clears its own', async () => {
  const { store, show, selectedIds } = await signedIn();
  const [one, other] = store.getState().companies as [ProspectCompany, ProspectCompany];
  const earlier = show({ lockSelectionMode: true });
  show({ pickerMode: true, lockSelectionMode: true });
  act(() => store.getState().setSelectedCompanyIds([one.id, other.id]));
  earlier.unmount();
  show({ inChatCard: true }).unmount();
  expect(selectedIds()).toEqual([one.id, other.id]);
  const page = show({});
  await user.click(within(page.container).getByRole('button', { name: '批量操作' }));
  await user.click(within(page.container).getByRole('checkbox', { name: `选择 ${one.display_name}` }));
  await user.keyboard('{Escape}');
  expect(within(page.container).queryByRole('checkbox')).toBeNull();
  expect(selectedIds()).toEqual([]);

  await user.click(within(page.container).getByRole('button', { name: '批量操作' }));
  await user.click(within(page.container).getByRole('checkbox', { name: '全选当前页' }));
  const chosen = selectedIds();
  await user.keyboard('{Escape}');
  expect(selectedIds()).toEqual([]);
  // Another device deletes a company meanwhile.
  act(() => store.getState().setCompanies((all) => all.filter(({ id }) => id !== chosen[0])));
  act(() => Toast.getState().message?.props?.action?.onPress());
  expect([chosen.length, selectedIds()]).toEqual([20, chosen.slice(1)]);
  expect(within(page.container).getAllByRole('checkbox', { checked: true })).toHaveLength(19);
});

it('renders visible rows first and the rest later; keeps mounted rows when others are inserted', async () => {
  const { show } = await signedIn();
  const companies = Array.from({ length: 50 }, (_, index) => ({
    id: index + 1,
    display_name: `No. ${index + 1}`,
  }));
  const list = { pickerMode: true, lockSelectionMode: true };
  const { change } = show({ ...list, companies: companies.slice(20) });
  expect(rows().length).toBeLessThan(20);
  await waitFor(() => expect(rows()).toHaveLength(30));
  const last = rows().at(-1);
  change({ ...list, companies });
  expect(last?.isConnected).toBe(true);
  await waitFor(() => expect(rows()).toHaveLength(50));
});

it('selects up to the limit, explains blocked rows and deselects companies that become blocked', async () => {
  const { store, show, selectedIds } = await signedIn();
  const onSelectionLimitExceeded = vi.fn<(limit: number) => void>();
  const list = {
    lockSelectionMode: true,
    preserveSelectionOnUnmount: true,
    maxSelection: 2,
    onSelectionLimitExceeded,
  };
  const shown = show(list);
  await user.click(screen.getByRole('checkbox', { name: '全选当前页' }));
  expect(selectedIds()).toHaveLength(2);
  expect(onSelectionLimitExceeded).toHaveBeenCalledExactlyOnceWith(2);
  await waitFor(() => expect(blocked()).toHaveLength(18));
  const [first] = selectedIds();
  // A dialog keeps the selection while a notice replaces its list.
  shown.unmount();
  expect(selectedIds()).toHaveLength(2);
  act(() => store.getState().setSelectedCompanyIds([first as number, -1]));
  // Also one that is not in the list.
  const companies = store.getState().companies.filter(({ id }) => id !== first);
  const selectionBlockReason = ({ id }: ProspectCompany) => (id === first ? '已在触达池中' : undefined);
  show({ ...list, companies, selectionBlockReason });
  expect(selectedIds()).toEqual([-1]);
  expect(screen.getByText(/^当前已选择/).textContent).toBe('当前已选择 1 家（1 家不在当前列表中）');
  expect(Toast.getState().message?.text1).toBe('部分已选潜客不满足入池条件，已取消选中');
});

const trash = async (answer: string) => {
  await press('移入回收站');
  const dialog = within(screen.getByRole('dialog'));
  expect(dialog.getByText('确认将选中的 1 条潜客移入回收站吗？之后可在回收站中恢复。')).toBeTruthy();
  await user.click(dialog.getByRole('button', { name: answer }));
};
it('confirms before moving companies to the recycle bin; keeps the selection if none was moved', async () => {
  const { store, show, selectedIds } = await signedIn();
  const onTrashCompanies = vi.fn<(ids: readonly number[]) => Promise<boolean>>().mockResolvedValue(false);
  const companies = store.getState().companies.slice(0, 3);
  const { id } = companies[0] as ProspectCompany;
  show({ companies, onTrashCompanies });
  await press('批量操作');
  act(() => store.getState().toggleCompanySelected(id));
  await trash('取消');
  expect(onTrashCompanies).not.toHaveBeenCalled();
  await trash('移入回收站');
  expect(onTrashCompanies).toHaveBeenCalledExactlyOnceWith([id]);
  expect(selectedIds()).toEqual([id]);
  onTrashCompanies.mockImplementation(async (ids) => Boolean(await changeLifecycle(store, 'trash', ids)));
  await trash('移入回收站');
  await waitFor(() => expect(selectedIds()).toEqual([]));
});

const moveToTrash = async () => {
  await press('移入回收站');
  await press('移入回收站', within(screen.getByRole('dialog')));
};
it.each([
  ['a desktop', false],
  ['a phone', true],
])('on %s, keeps companies selected that could not be moved to the recycle bin', async (_, matches) => {
  vi.stubGlobal('matchMedia', () => ({ matches, addEventListener() {}, removeEventListener() {} }));
  const { store, show, selectedIds } = await signedIn();
  const writtenTo = poolOf(service.world, 21).find((member) => member.started_at && !member.paused_at)!;
  const free = store.getState().companies.find((company) => !company.outreach_agent)!;
  show({ onTrashCompanies: async (ids) => Boolean(await changeLifecycle(store, 'trash', ids)) });
  await press('批量操作');
  act(() => store.getState().setSelectedCompanyIds([free.id, writtenTo.company_basic_id]));
  service.faults.add({ path: '/prospect/companies/batch/trash', status: 500, times: 1 });
  await moveToTrash();
  await waitFor(() => expect(Toast.getState().message?.type).toBe('error'));
  expect(selectedIds()).toHaveLength(2);
  await moveToTrash();
  await waitFor(() => expect(selectedIds()).toEqual([writtenTo.company_basic_id]));
  expect(Toast.getState().message?.text1).toBe('已移入 1 条，1 条未处理');
  const listed = store.getState().companies.map(({ id }) => id);
  expect(listed).toContain(writtenTo.company_basic_id);
  expect(listed).not.toContain(free.id);
});

const labelsOf = ({ tags, sea_groups, outreach_agent }: ProspectCompany) =>
  [tags, sea_groups, outreach_agent].flat().map((one) => one?.name);
it.each([
  ['标记', '展会认识', '确认添加', '/prospect/companies/batch/tags'],
  ['加入公海', '明年再联系', '确认加入', '/prospect/sea-groups/4/members'],
  ['加入触达池', 'Luna', '确认加入', '/mission/workflows/batch'],
])('"%s" changes the selected companies and ends the selection', async (action, label, confirm, path) => {
  const { store, show, selectedIds } = await signedIn();
  const { companies } = store.getState();
  const free = companies.filter((company) => !company.outreach_agent && company.email_addresses?.length);
  const [deleted, ...chosen] = free.slice(0, 3).map(({ id }) => id);
  show({});
  await press('批量操作');
  act(() => store.getState().setSelectedCompanyIds([deleted!, ...chosen]));
  await pressInBar(action);
  const dialog = within(await screen.findByRole('dialog'));
  // On another device.
  act(() => store.getState().setCompanies((all) => all.filter(({ id }) => id !== deleted)));
  await user.click(await dialog.findByLabelText(label));
  await user.click(dialog.getByText(confirm));
  await waitFor(() => expect(screen.queryByRole('checkbox')).toBeNull());
  expect(selectedIds()).toEqual([]);
  expect(service.sent(`POST ${path}`)).toMatchObject([{ company_basic_ids: chosen }]);
  const changed = store.getState().companies.filter(({ id }) => chosen.includes(id));
  expect(changed.map(labelsOf)).toEqual([expect.arrayContaining([label]), expect.arrayContaining([label])]);
});

/** The user may press again before the response. */
const twice = (change: () => Promise<unknown>) => Promise.all([change(), change()]);
it('a restored company is listed immediately and counted by its chat', async () => {
  const { store } = await signedIn();
  const free = store
    .getState()
    .companies.find((company) => !company.outreach_agent && company.chat_card_ids?.length)!;
  const card = free.chat_card_ids![0]!;
  await store.getState().refreshCompanies({ chat_card_id: card, lifecycle: 'all' });
  const inCard = () => store.getState().cardCounts[card]!;
  const before = inCard();
  const found = () => store.getState().companies.filter(({ id }) => id === free.id);
  await twice(() => changeLifecycle(store, 'trash', [free.id]));
  expect(Toast.getState().message?.text1).toBe('已将 1 条潜客移入回收站');
  expect(found()).toEqual([]);
  expect(inCard()).toBe(before - 1);
  await twice(() => changeLifecycle(store, 'restore', [free.id], [{ ...free, is_deleted: true }]));
  expect(found()).toMatchObject([{ is_deleted: false }]);
  expect(inCard()).toBe(before);
});

it('removes companies from their groups; keeps the selection if a group fails', async () => {
  const { store, show, selectedIds } = await signedIn();
  const inGroup = (id: number) =>
    store.getState().companies.find(({ sea_groups }) => sea_groups?.[0]?.id === id);
  const [stays, leaves] = [inGroup(1), inGroup(2)] as [ProspectCompany, ProspectCompany];
  const mend = service.faults.add({ path: '/prospect/sea-groups/1/members/remove', status: 500 });
  const { change } = show({});
  await press('批量操作');
  act(() => store.getState().setSelectedCompanyIds([stays.id, leaves.id]));
  // A search that hides them does not deselect them.
  change({ companies: [] });
  await pressInBar('退出公海');
  const groupsOf = ({ id }: ProspectCompany) =>
    store.getState().companies.find((company) => company.id === id)?.sea_groups;
  await waitFor(() => expect(groupsOf(leaves)).toEqual([]));
  expect(service.sent('POST /prospect/sea-groups/2/members/remove')).toEqual([
    { company_basic_ids: [leaves.id] },
  ]);
  expect(groupsOf(stays)).toEqual(stays.sea_groups);
  expect(Toast.getState().message).toMatchObject({
    type: 'error',
    text1: '已退出公海 1 家，其余未退出：服务暂时不可用，请稍后重试',
  });
  expect(selectedIds()).toHaveLength(2);
  mend();
  await pressInBar('退出公海');
  await waitFor(() => expect(selectedIds()).toEqual([]));
  expect(Toast.getState().message?.text1).toBe('已退出公海：1 家');
});

it('quotes selected companies hidden by a search before the main list is loaded', async () => {
  const { store, show } = await signedIn();
  const [first, second] = store.getState().companies as [ProspectCompany, ProspectCompany];
  const quote = vi.fn<(companies: readonly ProspectCompany[]) => void>();
  show({ companies: [second], onBatchQuoteFollowUp: quote });
  await press('批量操作');
  act(() => store.getState().setSelectedCompanyIds([first.id, second.id]));
  act(() => store.setState({ companies: [], companiesComplete: false }));
  service.faults.add({ path: '/prospect/companies', status: 400, times: 1 });
  await pressInBar('追问');
  await waitFor(() => expect(Toast.getState().message?.type).toBe('error'));
  expect(quote).not.toHaveBeenCalled();
  await pressInBar('追问');
  await waitFor(() => expect(quote).toHaveBeenCalledOnce());
  expect(quote.mock.calls[0]![0].map(({ id }) => id)).toEqual([second.id, first.id]);

  // A company deselected before they are loaded is not quoted.
  await press('批量操作');
  act(() => store.getState().setSelectedCompanyIds([first.id, second.id]));
  const release = service.hold('GET /prospect/companies');
  await pressInBar('追问');
  act(() => store.getState().toggleCompanySelected(second.id));
  release();
  await waitFor(() => expect(quote).toHaveBeenCalledTimes(2));
  expect(quote.mock.calls[1]![0].map(({ id }) => id)).toEqual([first.id]);
});

it('restores the selection with its tab and clears it when selection ends', async () => {
  const { store, selectedIds } = await signedIn();
  const { companies } = store.getState();
  const tab = (mode: 'visible' | 'hidden') => (
    <CustomerProvider store={store}>
      <Activity mode={mode}>
        <CompanyCardList companies={companies} />
      </Activity>
    </CustomerProvider>
  );
  const { rerender } = render(tab('visible'), { wrapper: ClientStores });
  await press('批量操作');
  act(() => store.getState().setSelectedCompanyIds([companies[0]!.id]));
  rerender(tab('hidden'));
  expect(selectedIds()).toEqual([]);
  rerender(tab('visible'));
  expect(selectedIds()).toEqual([companies[0]!.id]);
  await press('退出批量');
  expect(selectedIds()).toEqual([]);
  await press('批量操作');
  expect(selectedIds()).toEqual([]);
});

it('deselects a company that another device has removed', async () => {
  const { store, show, selectedIds } = await signedIn();
  const [removed, ...others] = store.getState().companies as [ProspectCompany, ProspectCompany];
  show({});
  await press('批量操作');
  act(() => store.getState().setSelectedCompanyIds([removed.id, others[0].id]));
  act(() => store.setState({ companies: others }));
  expect(selectedIds()).toEqual([others[0].id]);
});

it('keeps a company in the group to which another device moved it', async () => {
  const { store, show, selectedIds } = await signedIn();
  const company = store.getState().companies.find(({ sea_groups }) => sea_groups?.[0]?.id === 1)!;
  const { change } = show({});
  await press('批量操作');
  act(() => store.getState().setSelectedCompanyIds([company.id]));
  await addProspectSeaGroupMembers(2, [company.id]);
  service.faults.add({ path: '/prospect/sea-groups/1/members/remove', status: 500, times: 1 });
  await pressInBar('退出公海');
  await waitFor(() => expect(Toast.getState().message?.type).toBe('error'));
  await pressInBar('退出公海');
  await waitFor(() =>
    expect(Toast.getState().message).toMatchObject({
      text1: '已退出公海 0 家，1 家已在别处移至其他分组，没有退出',
    }),
  );
  const current = store.getState().companies.find(({ id }) => id === company.id);
  expect(current?.sea_groups).toMatchObject([{ id: 2 }]);
  expect(selectedIds()).toEqual([company.id]);

  // A failure in another group is reported first.
  change({});
  await addProspectSeaGroupMembers(1, [company.id]);
  const stays = store.getState().companies.find(({ sea_groups }) => sea_groups?.[0]?.id === 1)!;
  act(() => store.getState().setSelectedCompanyIds([company.id, stays.id]));
  service.faults.add({ path: '/prospect/sea-groups/1/members/remove', status: 500 });
  await pressInBar('退出公海');
  await waitFor(() => expect(Toast.getState().message?.type).toBe('error'));
});

it('runs one export at a time in list order; reports a failure and keeps the selection', async () => {
  const { store, show, selectedIds } = await signedIn();
  service.faults.add({ path: '/prospect/companies/export', status: 500 });
  const release = service.hold('GET /prospect/companies/export');
  const { companies, setCompanyListSortMode } = store.getState();
  const [first, second] = sortCompaniesByMode(companies, 'discover_asc').map(({ id }) => id);
  act(() => setCompanyListSortMode('discover_asc'));
  show({});
  await press('批量操作');
  // One of them is hidden by a search.
  act(() => store.getState().setSelectedCompanyIds([9_999_999, second!, first!]));
  const bar = within(await screen.findByRole('toolbar', { name: '批量操作' }));
  await user.dblClick(bar.getByRole('button', { name: '导出' }));
  release();
  await waitFor(() => expect(Toast.getState().message?.type).toBe('error'));
  const asked = service.requests.filter(({ path }) => path.endsWith('/export'));
  expect(asked.map(({ query }) => decodeURIComponent(query))).toEqual([
    `company_basic_ids=${first},${second},9999999`,
  ]);
  expect(selectedIds()).toHaveLength(3);
});

it('does not export if the membership, read late, does not include it', async () => {
  const mend = service.faults.add({ path: '/users/:id/points', status: 503 });
  const { store, show } = await signedIn();
  show({});
  await press('批量操作');
  act(() => store.getState().toggleCompanySelected(store.getState().companies[0]!.id));
  const bar = within(await screen.findByRole('toolbar', { name: '批量操作' }));
  await bar.findByRole('button', { name: '导出' });
  mend();
  for (const period of service.world.get(periods)) period.member_type = MEMBER_TYPES.standard;
  await press('导出', bar);
  await waitFor(() => expect(Toast.getState().message?.text1).toBe('当前会员权益不包含导出'));
  expect(service.requests.filter(({ path }) => path.endsWith('/export'))).toEqual([]);
});

it.each([
  ['导出', 'GET /prospect/companies/export'],
  ['移入回收站', 'POST /prospect/companies/batch/trash'],
])('keeps companies selected that were added while an action is running: %s', async (action, request) => {
  const { store, show, selectedIds } = await signedIn();
  const release = service.hold(request);
  URL.createObjectURL = () => 'blob:1';
  URL.revokeObjectURL = () => {};
  const [first, second] = store.getState().companies as [ProspectCompany, ProspectCompany];
  show({ onTrashCompanies: async (ids) => Boolean(await changeLifecycle(store, 'trash', ids)) });
  await press('批量操作');
  act(() => store.getState().toggleCompanySelected(first.id));
  const bar = within(await screen.findByRole('toolbar', { name: '批量操作' }));
  await user.click(bar.getByRole('button', { name: action }));
  const confirm = screen.queryByRole('dialog');
  if (confirm) await user.click(within(confirm).getByRole('button', { name: action }));
  act(() => store.getState().toggleCompanySelected(second.id));
  release();
  await waitFor(() => expect(selectedIds()).toEqual([second.id]));
  expect(screen.getByRole('toolbar', { name: '批量操作' })).toBeTruthy();
});

it('does not show a list that failed to load as empty', async () => {
  const { store, show } = await signedIn();
  act(() => store.setState({ companiesFailed: true }));
  show({ companies: [] }, { companies: [], externalList: true, emptyText: '这个受众里还没有公司' });
  const [own, others] = screen.getAllByRole('region') as [HTMLElement, HTMLElement];
  expect(within(others).getByText('这个受众里还没有公司')).toBeTruthy();
  expect(within(own).getByRole('alert')).toBeTruthy();
  await user.click(within(own).getByRole('button', { name: '重试' }));
  await waitFor(() => expect(store.getState().companiesFailed).toBe(false));
});
