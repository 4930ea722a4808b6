import { act, render, screen, waitFor, within } from '@testing-library/react';
import { useEffect } from 'react';
import { beforeEach, expect, it, vi } from 'vitest';
import type { StoreApi } from 'zustand';
import { navigationContext, type NavigationContextValue } from '@/navigation/navigation-context';
import { emitCrossPlatformEvent } from '@/platform/events';
import { Toast } from '@/platform/toast';
import '@/shell/fill-slots';
import { ClientStores } from '@/testing/client-stores';
import { press, user } from '@/testing/user';
import { ACCOUNTS, accounts } from '../../../../service/account/seed';
import { companies, companiesOf, prospectTags } from '../../../../service/prospects/seed';
import { testService } from '../../../../service/testing';
import CustomerPage from './CustomerPage';
import { ProspectNav } from './nav/ProspectNav';

const service = testService({ as: 'complete' });
beforeEach(() => {
  vi.spyOn(console, 'error').mockReturnValue();
});

const shell = {} as { store: StoreApi<NavigationContextValue> };
function Shell() {
  const store = navigationContext.useStoreApi();
  useEffect(() => void Object.assign(shell, { store }), [store]);
  return <ProspectNav />;
}
async function open() {
  render(
    <>
      <Shell />
      <CustomerPage />
    </>,
    { wrapper: ClientStores },
  );
  await screen.findAllByRole('article');
}
const nav = () => within(screen.getByRole('region', { name: '潜客分组' }));
const group = (name: RegExp) => nav().findByRole('button', { name });
const countOf = async (name: RegExp) => Number((await group(name)).textContent?.match(/\d+$/)?.[0]);
const rows = () => screen.queryAllByRole('article');

it('a group shows its companies; trashing removes one immediately, restoring brings it back', async () => {
  await open();
  const all = await countOf(/欧洲照明/);
  await user.click(await group(/欧洲照明/));
  await waitFor(() => expect(rows()).toHaveLength(all));
  const name = within(rows()[0]!).getAllByRole('button')[0]!.getAttribute('aria-label')!;
  await user.click(within(rows()[0]!).getByRole('button', { name: '更多操作' }));
  await user.click(await screen.findByRole('menuitem', { name: '移进回收站' }));
  await press('移入回收站');
  await waitFor(() => expect(rows()).toHaveLength(all - 1));
  expect(screen.queryByRole('button', { name })).toBeNull();
  await waitFor(async () => expect(await countOf(/欧洲照明/)).toBe(all - 1));

  await press('回收站');
  const trashed = (await screen.findByRole('button', { name })).closest('article')!;
  await press('批量操作');
  await user.click(within(trashed).getByRole('checkbox'));
  await press('恢复', within(screen.getByRole('toolbar', { name: '批量操作' })));
  await user.click(within(await screen.findByRole('dialog')).getByRole('button', { name: '恢复' }));
  await waitFor(() => expect(screen.queryByRole('button', { name })).toBeNull());
  await user.keyboard('{Escape}');
  await waitFor(() => expect(rows()).toHaveLength(all));

  await press('回收站');
  await screen.findByRole('heading', { name: '回收站' });
  const others = await countOf(/默认分组/);
  await user.click(await group(/默认分组/));
  await waitFor(() => expect(rows()).toHaveLength(others));
  expect(screen.queryByRole('heading', { name: '回收站' })).toBeNull();
});

it('a group shows changes to its companies and members before it has been read again', async () => {
  await open();
  await user.click(await group(/欧洲照明/));
  const all = await countOf(/欧洲照明/);
  await waitFor(() => expect(rows()).toHaveLength(all));
  service.faults.add({ path: '/prospect/companies', slow: 60_000 });
  const one = service.world.get(companies).find(({ sea_group_id }) => sea_group_id === 2)!;
  one.display_name = 'Umbenannt GmbH';
  act(() => emitCrossPlatformEvent('customer:refreshCompanyBasic', { id: one.id }));
  await screen.findByRole('button', { name: 'Umbenannt GmbH' });
  await press('批量操作');
  await user.click(screen.getByRole('checkbox', { name: '全选当前页' }));
  const bar = within(screen.getByRole('toolbar', { name: '批量操作' }));
  await user.click(bar.getByRole('button', { name: '退出公海' }));
  await waitFor(() => expect(rows()).toHaveLength(0));
});

it('a group that failed to load is not shown as empty and can be loaded again', async () => {
  await open();
  const all = await countOf(/北美渠道/);
  const stopFailing = service.faults.add({ path: '/prospect/companies' });
  act(() => emitCrossPlatformEvent('customer:refreshCompanies', {}));
  await screen.findByText('未能更新，显示的是上次的内容');
  await user.click(await group(/北美渠道/));
  await screen.findByText('分组潜客加载失败');
  expect(Toast.getState().message?.type).toBe('error');
  stopFailing();
  await press('重试');
  await waitFor(() => expect(rows()).toHaveLength(all));
});

it('shows companies found and grouped while the user was away', async () => {
  await open();
  const before = await countOf(/欧洲照明/);
  const known = service.world.get(companies);
  const one = known.find(({ sea_group_id: id }) => id === 2)!;
  known.push({ ...one, id: 990_001, display_name: 'Nachtfund GmbH', created_at: service.world.time() });
  const later = vi.spyOn(Date, 'now').mockReturnValue(Date.now() + 600_000);
  act(() => void window.dispatchEvent(new Event('focus')));
  later.mockRestore();
  await screen.findByRole('button', { name: /Nachtfund/ });
  await waitFor(async () => expect(await countOf(/欧洲照明/)).toBe(before + 1));
});

it('a recycle bin that could not be updated still tells that a search has no results', async () => {
  await open();
  await press('回收站');
  await screen.findByRole('heading', { name: '回收站' });
  await waitFor(() => expect(rows().length).toBeGreaterThan(0));
  service.faults.add({ path: '/prospect/companies' });
  const later = vi.spyOn(Date, 'now').mockReturnValue(Date.now() + 600_000);
  act(() => void window.dispatchEvent(new Event('focus')));
  later.mockRestore();
  await waitFor(() => expect(Toast.getState().message?.type).toBe('error'));
  await user.type(screen.getByRole('textbox', { name: '搜索公司' }), 'xyz');
  expect(await screen.findByText(/^未找到匹配的潜客/)).toBeTruthy();
});

it('deselects a company that another device moved to the recycle bin', async () => {
  await open();
  await press('批量操作');
  const boxes = screen.getAllByRole('checkbox', { name: /^选择 / });
  for (const box of boxes.slice(0, 2)) await user.click(box);
  const name = boxes[0]!.getAttribute('aria-label') ?? boxes[0]!.closest('label')!.textContent;
  const one = service.world.get(companies).find(({ display_name }) => name === `选择 ${display_name}`)!;
  one.deleted_at = service.world.time();
  act(() => emitCrossPlatformEvent('customer:refreshCompanies', {}));
  await waitFor(() => expect(screen.queryByRole('checkbox', { name })).toBeNull());
  await screen.findByText((_, element) => element?.textContent === '当前已选择 1 家');
});

it('groups that failed to load are not shown as empty and can be loaded again from the sidebar', async () => {
  service.faults.add({ path: '/prospect/sea-groups', status: 500, times: 1 });
  await open();
  await nav().findByText('公海分组加载失败');
  expect(nav().queryByText('暂无公海分组')).toBeNull();
  await user.click(nav().getByRole('button', { name: '重试' }));
  await group(/欧洲照明/);
});

it('does not show a count of 0 for companies that failed to load', async () => {
  service.faults.add({ path: '/prospect/companies', status: 500 });
  render(
    <>
      <Shell />
      <CustomerPage />
    </>,
    { wrapper: ClientStores },
  );
  await screen.findByText('潜客列表加载失败');
  expect((await group(/全部潜客/)).textContent).toBe('全部潜客');
});

it('an administrator sees the companies of one member, without groups, recycle bin, import or selection', async () => {
  service.signIn('admin');
  await open();
  await screen.findByRole('button', { name: '回收站' });
  await press('批量操作');
  await user.click(screen.getByRole('checkbox', { name: '全选当前页' }));
  expect(screen.getByRole('toolbar', { name: '批量操作' })).toBeTruthy();
  act(() => shell.store.setState({ selectedOrgMemberUserId: ACCOUNTS.quota.user_id }));
  await nav().findByText('暂无公海分组');
  for (const name of ['回收站', '导入', '管理公海分组', '添加公海分组', '管理标签/分组'])
    expect(screen.queryByRole('button', { name })).toBeNull();
  expect(screen.queryByRole('toolbar', { name: '批量操作' })).toBeNull();
});

it('a saved filter of which no condition is known matches no company instead of all', async () => {
  const saved = service.world.get(prospectTags).find(({ name }) => name === '德国重点客户')!;
  saved.filter_criteria = { deal_stages: ['won'] };
  await open();
  await press(/^德国重点客户/);
  expect(await screen.findByText(/「德国重点客户」的筛选条件无法识别/)).toBeTruthy();
  expect(rows()).toEqual([]);
});

/** Shows a colleague's companies, filtered by the colleague's saved filter; by default with a system tag, which is not offered. */
async function openFilterOfColleague(tagId = 2) {
  const { user_id } = ACCOUNTS.quota;
  const tags = service.world.get(prospectTags);
  const saved = tags.find(({ name }) => name === '德国重点客户')!;
  tags.push({ ...saved, id: 90, user_id, name: '寄过', filter_criteria: { tag_ids: [tagId] } });
  service.signIn('admin');
  await open();
  act(() => shell.store.setState({ selectedOrgMemberUserId: user_id }));
  await press(/^寄过/);
}

it("does not call the system tag of a colleague's saved filter deleted", async () => {
  await openFilterOfColleague();
  expect(await screen.findByText(/^未找到匹配的潜客/)).toBeTruthy();
});

it.each([
  ['the recycle bin', () => press('回收站')],
  [
    "a colleague's list",
    async () => act(() => shell.store.setState({ selectedOrgMemberUserId: ACCOUNTS.quota.user_id })),
  ],
])('a selection that Escape has ended cannot be restored in %s', async (_, openOtherList) => {
  service.signIn('admin');
  await open();
  await press('批量操作');
  await user.click(screen.getByRole('checkbox', { name: '全选当前页' }));
  await user.keyboard('{Escape}');
  const undo = Toast.getState().message?.props?.action;
  expect(undo?.label).toBe('撤销');
  await openOtherList();
  act(() => undo?.onPress());
  expect(Toast.getState().message?.text1).toBe('列表已切换，没有恢复选择');
  expect(screen.queryByText(/^当前已选择/)).toBeNull();
});

it("does not ask an administrator to change a colleague's saved filter, which is not possible", async () => {
  await openFilterOfColleague(999);
  expect(await screen.findByText('「寄过」所用的标签或分组已删除。')).toBeTruthy();
});

it("keeps the system tag of a colleague's saved filter when another condition is added", async () => {
  companiesOf(service.world, ACCOUNTS.quota.user_id)[0]!.tag_ids = [2];
  await openFilterOfColleague();
  await waitFor(() => expect(rows()).toHaveLength(1));
  await press('1 个筛选条件');
  const dialog = within(await screen.findByRole('dialog'));
  expect(dialog.queryByRole('button', { name: '确定' })).toBeNull();
  await user.click(dialog.getByRole('button', { name: '未退回' }));
  await user.click(dialog.getByRole('button', { name: '确定' }));
  await screen.findByRole('button', { name: '2 个筛选条件' });
  expect(rows()).toHaveLength(1);
});

it.each([
  ['group', '默认分组'],
  ['tag', '已寄样'],
])("a filter by the administrator's own %s does not hide a colleague's companies", async (_, choice) => {
  service.signIn('admin');
  await open();
  await press('更多条件');
  const dialog = within(await screen.findByRole('dialog'));
  await user.click(await dialog.findByText(choice));
  await user.click(dialog.getByRole('button', { name: '确定' }));
  await waitFor(() => expect(rows()).toEqual([]));
  act(() => shell.store.setState({ selectedOrgMemberUserId: ACCOUNTS.quota.user_id }));
  expect((await screen.findAllByRole('article')).length).toBeGreaterThan(0);
});

it("shows the first page of a colleague's companies, not the page of the administrator's own list", async () => {
  const [admin, member] = [ACCOUNTS.admin, ACCOUNTS.complete].map(({ user_id }) =>
    service.world.get(accounts).find((account) => account.user_id === user_id)!,
  );
  Object.assign(member!, { org_id: admin!.org_id, org_role: 'member', org_status: 'active' });
  service.signIn('admin');
  await open();
  await user.click(await screen.findByRole('button', { name: '下一页' }));
  await screen.findByText(/2 \/ 2/);
  act(() => shell.store.setState({ selectedOrgMemberUserId: member!.user_id }));
  await screen.findByText(/1 \/ \d/);
});

it("removes the members' companies when the user is no longer an administrator", async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'], shouldAdvanceTime: true });
  service.signIn('admin');
  await open();
  const own = await countOf(/全部潜客/);
  // The page reads them again three seconds later.
  await act(() => vi.advanceTimersByTimeAsync(3500));
  for (const account of service.world.get(accounts))
    if (account.user_id === ACCOUNTS.admin.user_id) account.org_role = 'member';
  await act(() => shell.store.getState().refreshUserInfo());
  await waitFor(async () => expect(await countOf(/全部潜客/)).toBe(own));
});

it("hides the members' companies until the administrator's user record is loaded", async () => {
  service.signIn('admin');
  service.faults.add({ path: '/user-info/:id', status: 500 });
  await open();
  const mine = service.world.get(companies).filter(({ user_id }) => user_id === ACCOUNTS.admin.user_id);
  await waitFor(async () => expect(await countOf(/全部潜客/)).toBe(mine.length));
});

it('on a phone an administrator selects the member above the list', async () => {
  const isPhone = { matches: true, addEventListener() {}, removeEventListener() {} };
  vi.stubGlobal('matchMedia', () => isPhone);
  service.signIn('admin');
  render(<CustomerPage />, { wrapper: ClientStores });
  await user.click(await screen.findByRole('combobox', { name: '查看其他成员潜客' }));
  await user.click((await screen.findAllByRole('option'))[0]!);
  await waitFor(() => expect(screen.queryByRole('button', { name: '管理标签/分组' })).toBeNull());
  await press('退出');
  await screen.findByRole('button', { name: '管理标签/分组' });
});

it('loads the list immediately on return if the page was left before its first page loaded', async () => {
  service.faults.add({ path: '/prospect/companies', slow: 10_000, times: 1 });
  const { rerender } = render(<Shell />, { wrapper: ClientStores });
  await waitFor(() => expect(service.faults.list).toEqual([]));
  await act(async () => emitCrossPlatformEvent('customer:cancelCompaniesRefresh', {}));
  rerender(<CustomerPage />);
  await screen.findByText('潜客加载中...');
  await screen.findAllByRole('article');
});
