import { act, fireEvent, render, renderHook, screen, waitFor, within } from '@testing-library/react';
import { beforeEach, expect, it, vi } from 'vitest';
import { ToastComponent } from '@/platform/toast';
import { ClientStores } from '@/testing/client-stores';
import { startRouter } from '@/testing/start-router';
import { press, user } from '@/testing/user';
import { accounts } from '../../../../service/account/seed';
import { spendPoints } from '../../../../service/credit/ledger';
import { quotas } from '../../../../service/team/seed';
import { testService } from '../../../../service/testing';
import { useOrgContext } from '../store';
import { readQuota } from './read-quota';
import TeamManagementPage from './TeamManagementPage';

const service = testService({ as: 'admin' });
const MEMBER = '/organization/:org/user/:user';
const row = (name: string) => screen.findByRole('row', { name: new RegExp(name) });

const team = (
  <>
    <TeamManagementPage />
    <ToastComponent />
  </>
);
let page: ReturnType<typeof render>;
beforeEach(() => {
  vi.spyOn(console, 'error').mockReturnValue();
  startRouter('/team');
  page = render(team, { wrapper: ClientStores });
});

it.each([
  ['', null],
  ['  ', null],
  [' 150 ', 150],
  ['１，２００', 1200],
  ['0', undefined],
  ['-5', undefined],
  ['1.5', undefined],
  ['99999999999999999999', undefined],
  ['many', undefined],
])('reads a quota of "%s" as %s', (text, points) => expect(readQuota(text)).toBe(points));

it('keeps a typed quota after a refresh, and does not save an invalid one', async () => {
  await row('顾清和');
  service.faults.add({ path: MEMBER, method: 'GET', slow: 300, times: 1 });
  await press('编辑顾清和');
  const dialog = await screen.findByRole('dialog');
  const field = within(dialog).getByRole('textbox', { name: /月度积分配额/ });
  await user.clear(field);
  await user.type(field, '0');
  await press('保存修改');
  within(dialog).getByText('请输入大于 0 的配额点数');
  await user.clear(field);
  await user.type(field, '1900');
  await waitFor(() => expect(service.requests.filter(({ path }) => /\/user\//.test(path))).toHaveLength(1));
  await press('保存修改');
  await screen.findByText('配额已更新');
  expect(service.sent('PATCH /organization/501/user/u-colleague-1/quota')).toEqual([
    { quota_enabled: true, quota_points: 1900 },
  ]);
  expect((await row('顾清和')).textContent).toContain('950 / 1,900');
});

it('refreshes used points when the page opens or the user returns to the window', async () => {
  expect((await row('许安然')).textContent).toContain('260 / 800');
  page.rerender(<i />);
  spendPoints(service.world, { user_id: 'u-quota', operation: '客户挖掘', points: 40 });
  page.rerender(team);
  await waitFor(async () => expect((await row('许安然')).textContent).toContain('300 / 800'));
  spendPoints(service.world, { user_id: 'u-quota', operation: '客户挖掘', points: 40 });
  fireEvent.focus(window);
  await waitFor(async () => expect((await row('许安然')).textContent).toContain('340 / 800'));
  service.faults.add({ path: '/organization/:org/users', status: 500 });
  fireEvent.focus(window);
  await screen.findByText('未能更新，显示的是上次的内容');
  await row('许安然');
});

it("shows another administrator's change in an open dialog, so that saving does not overwrite it", async () => {
  await press('编辑许安然');
  const field = await screen.findByRole('textbox', { name: /月度积分配额/ });
  await waitFor(() => expect(field).toHaveProperty('value', '800'));
  service.world.get(quotas)['u-quota'] = { quota_enabled: true, quota_points: 3000 };
  fireEvent.focus(window);
  await waitFor(() => expect(field).toHaveProperty('value', '3000'));
  // The next change cannot be read.
  service.world.get(quotas)['u-quota'] = { quota_enabled: true, quota_points: 4000 };
  service.faults.add({ path: MEMBER, method: 'GET', status: 500 });
  // What was typed and taken back is no change either.
  fireEvent.change(field, { target: { value: '30005' } });
  fireEvent.change(field, { target: { value: '3000' } });
  await press('保存修改');
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull());
  expect(service.world.get(quotas)['u-quota']).toMatchObject({ quota_points: 4000 });
});

it('enables a disabled quota with the points it had', async () => {
  service.world.get(quotas)['u-quota'] = { quota_enabled: false, quota_points: 900 };
  await press('编辑许安然');
  const field = await screen.findByRole('textbox', { name: /月度积分配额/ });
  await waitFor(() => expect(field).toHaveProperty('value', '900'));
  await press('保存修改');
  await screen.findByText('配额已更新');
  expect(service.world.get(quotas)['u-quota']).toMatchObject({ quota_enabled: true, quota_points: 900 });
});

it('lists all members of a large team, and all search results', async () => {
  await row('许安然');
  page.rerender(<i />);
  const known = service.world.get(accounts);
  const one = known.find(({ user_id }) => user_id === 'u-quota')!;
  for (let n = 1; n <= 120; n += 1) known.push({ ...one, user_id: `u-new-${n}`, nickname: `新同事${n}号` });
  page.rerender(team);
  await screen.findByText('新同事120号');
  await user.type(screen.getByPlaceholderText('搜索成员姓名'), '新同事1');
  await waitFor(() => {
    expect(screen.queryByText('许安然')).toBeNull();
    // 1, 10 to 19, 100 to 120.
    expect(screen.getAllByText(/^新同事1/)).toHaveLength(32);
  });
});

it('invites several members; after a rejection shows the reason and keeps the text', async () => {
  // On a busy machine the second press of a double press may come seconds later.
  vi.useFakeTimers({ shouldAdvanceTime: true, toFake: ['setTimeout', 'clearTimeout'] });
  await press('邀请成员');
  const [mail, phone] = ['邮箱地址', '手机号码'].map((name) => screen.getByRole('textbox', { name }));
  await user.type(mail!, 'quota@lance.example');
  // The response is lost.
  service.faults.add({ path: '/organization/501/user', method: 'POST', cutAfter: 0, times: 1 });
  await user.type(phone!, '+86 138-0000-0002{Enter}');
  await screen.findByText('邀请已发送');
  // The second press of a double press.
  await user.type(phone!, '{Enter}');
  expect(screen.queryByText('请输入手机号码')).toBeNull();
  expect(service.sent('POST /organization/501/user')).toEqual([
    { phone: '8613800000002', user_role: 'member' },
  ]);
  expect([mail, phone].map((field) => (field as HTMLInputElement).value)).toEqual([
    'quota@lance.example',
    '',
  ]);
  await user.type(mail!, '{Enter}');
  await screen.findByText('该成员已在团队中');
  expect((mail as HTMLInputElement).value).toBe('quota@lance.example');
  await row('新用户0002');
  screen.getByText('23');
});

it('retries a failed removal, completes one with a lost response, and leaves no rights after a transfer of administration', async () => {
  await press('移除宋以宁');
  service.faults.add({ path: MEMBER, method: 'DELETE', status: 500, times: 1 });
  await press('移除');
  await screen.findByText('服务暂时不可用，请稍后重试');
  service.faults.add({ path: '/organization/501/users', method: 'GET', status: 500, times: 1 });
  await press('移除');
  await waitFor(() => expect(screen.queryByRole('row', { name: /宋以宁/ })).toBeNull());
  await press('移除陶然');
  service.faults.add({ path: MEMBER, method: 'DELETE', cutAfter: 0, times: 1 });
  await press('移除');
  await waitFor(() => expect(screen.queryByRole('row', { name: /陶然/ })).toBeNull());
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull());

  // Pending members cannot become administrator.
  await press('编辑叶听澜');
  await screen.findByText('移除成员');
  expect(screen.queryByText('移交管理员权限')).toBeNull();
  await press('取消');
  await press('编辑程砚');
  await press(/移交管理员权限/);
  service.faults.add({ path: '/organization/:org/transfer-super-admin', cutAfter: 0, times: 1 });
  await press('确认移交');
  await screen.findByText('管理员权限已移交');
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull());
  await press('编辑顾清和');
  await screen.findByRole('dialog');
  expect(screen.queryByText('移除成员')).toBeNull();
});

it('finds members, and shows a failed search differently from an empty one', async () => {
  const search = await screen.findByRole('textbox', { name: '搜索成员姓名' });
  await user.type(search, '清和');
  await waitFor(() => expect(screen.getAllByRole('row')).toHaveLength(2));
  await user.clear(search);
  await waitFor(() => expect(screen.getAllByRole('row')).toHaveLength(25));
  service.faults.add({ path: '/organization/:org/users', status: 500, times: 1 });
  await user.type(search, '没有');
  await press('重试');
  await screen.findByText('暂无团队成员');
});

it('a saved quota stays when an older list of members arrives', async () => {
  page.unmount();
  const { result } = renderHook(() => useOrgContext(), { wrapper: ClientStores });
  const quota = () =>
    result.current.members.find(({ user_id }) => user_id === 'u-colleague-1')?.quota?.quota_points;
  await waitFor(() => expect(quota()).toBeGreaterThan(0));
  const reach = globalThis.fetch;
  const arrival = {} as { deliver: () => void };
  const isDelivered = new Promise<void>((resolve) => (arrival.deliver = resolve));
  globalThis.fetch = async (...request) => {
    globalThis.fetch = reach;
    const response = await reach(...request);
    await isDelivered;
    return response;
  };
  const refreshed = result.current.refreshMembers();
  await waitFor(() => expect(globalThis.fetch).toBe(reach));
  await act(() => result.current.updateOrganizationUserQuota('u-colleague-1', 1900));
  const seen: unknown[] = [];
  const stop = setInterval(() => seen.push(quota()), 1);
  arrival.deliver();
  await act(() => refreshed);
  clearInterval(stop);
  expect([...seen, quota()].every((points) => points === 1900)).toBe(true);
});

it('asks a guest to sign in', async () => {
  page.unmount();
  localStorage.clear();
  render(team, { wrapper: ClientStores });
  await screen.findByText('登录后查看你的团队信息');
});
