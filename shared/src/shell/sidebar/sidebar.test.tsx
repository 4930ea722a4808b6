import { act, fireEvent, render, screen, waitFor, within } from '@testing-library/react';
import { beforeEach, describe, expect, it, vi } from 'vitest';
import { accountOf, ACCOUNTS, ORGANIZATION, type AccountName } from '../../../../service/account/seed';
import { chats } from '../../../../service/chat/seed';
import { MINUTE } from '../../../../service/core/clock';
import { spendPoints } from '../../../../service/credit/ledger';
import { pointsNotices, systemNotices } from '../../../../service/shell/seed';
import { testService } from '../../../../service/testing';
import '@/credit/fill-slots';
import { closeLoginGate, isLoginGateOpen } from '@/routing/login-gate';
import { Toast } from '@/platform/toast';
import { navigation } from '@/routing/navigation';
import { ProfileModalProvider } from '@/navigation/profile-modal';
import { useRoomForPanel } from '@/navigation/use-room-for-panel';
import { ClientStores } from '@/testing/client-stores';
import { startRouter } from '@/testing/start-router';
import { UnifiedSidebar } from './UnifiedSidebar';
import { mainSidebarVisibility, MainSidebarVisibilityStore } from './visibility';

const service = testService();
/** A direct child of the sidebar, so it renders whenever the sidebar does. */
const rendered = vi.hoisted(() => vi.fn(() => null));
vi.mock('../inbox/InboxWatch', () => ({ InboxWatch: rendered }));

beforeEach(() => {
  for (const level of ['error', 'info', 'log'] as const) vi.spyOn(console, level).mockReturnValue();
  mainSidebarVisibility.setVisible(true);
});

function open(address: string, as?: AccountName) {
  if (as) service.signIn(as);
  startRouter(address);
  return render(
    <ProfileModalProvider>
      <UnifiedSidebar onNewChat={() => {}} />
    </ProfileModalProvider>,
    { wrapper: ClientStores },
  );
}
const rows = () => [...document.querySelectorAll('[data-chat]')].map((row) => row.getAttribute('data-chat'));
const entry = (name: string) => screen.getByRole('button', { name });
const readNotices = () => {
  for (const notice of service.world.get(systemNotices)) notice.read_by.push(ACCOUNTS.newcomer.user_id);
};

it('shows guests all areas, and asks them to sign in for those that need an account', async () => {
  open('/chat');
  await screen.findByText('登录/注册');
  await waitFor(() => expect(isLoginGateOpen()).toBe(true));
  act(closeLoginGate);
  fireEvent.click(entry('企业档案'));
  expect(navigation.getCurrentRoute()).toBe('/knowledge-base');
  expect(entry('企业档案').getAttribute('aria-current')).toBe('page');
  expect(isLoginGateOpen()).toBe(false);
  fireEvent.click(entry('客户'));
  expect(navigation.getCurrentRoute()).toBe('/knowledge-base');
  expect(isLoginGateOpen()).toBe(true);
});

it('is docked by a page that needs it, even if the user has collapsed it', async () => {
  localStorage.setItem('sw.app.SHOW_SIDEBAR', JSON.stringify({ value: false, createdAt: 1 }));
  const started = new MainSidebarVisibilityStore();
  started.subscribe(() => undefined);
  started.setVisibleTemporarily(true);
  await act(() => new Promise((resolve) => setTimeout(resolve, 50)));
  expect(started.getSnapshot()).toBe(true);
  started.endTemporaryChange();
  expect(started.getSnapshot()).toBe(false);
});

const Panel = () => {
  useRoomForPanel(true);
  return null;
};
const resize = (width: number) =>
  act(() => {
    vi.stubGlobal('innerWidth', width);
    window.dispatchEvent(new Event('resize'));
  });
it('collapses for a panel beside the page when the window gets narrower', () => {
  vi.stubGlobal('innerWidth', 1700);
  open('/bgcheck', 'complete');
  render(<Panel />);
  resize(1650);
  expect(mainSidebarVisibility.getSnapshot()).toBe(true);
  resize(900);
  expect(mainSidebarVisibility.getSnapshot()).toBe(false);
  vi.unstubAllGlobals();
});

it('restores the sidebar at the sign-in after it was collapsed by signing out', async () => {
  act(() => mainSidebarVisibility.setVisibleTemporarily(false));
  open('/chat', 'complete');
  await screen.findByRole('button', { name: '收起侧边栏' });
});

it('finds files by a chat name that was changed after startup', async () => {
  open('/knowledge-base/files', 'complete');
  const field = await screen.findByPlaceholderText('搜索文件...');
  await waitFor(() => expect(service.requests.some(({ path }) => path === '/files')).toBe(true));
  for (const chat of service.world.get(chats)) if (chat.id === 101) chat.name = '慕尼黑灯具';
  fireEvent.change(field, { target: { value: '慕尼黑' } });
  expect((await screen.findAllByText('慕尼黑灯具')).length).toBeGreaterThan(1);
});

it('opens a found file in the library if its chat has been deleted', async () => {
  open('/knowledge-base/files', 'complete');
  fireEvent.change(await screen.findByPlaceholderText('搜索文件...'), { target: { value: '汉堡市场周报' } });
  fireEvent.click(await screen.findByRole('button', { name: /汉堡市场周报 01/ }));
  await waitFor(() => expect(navigation.getCurrentRoute()).toBe('/file'));
  expect(sessionStorage.getItem('vostrel:file-focus')).toContain('汉堡市场周报 01.md');
});

describe('with chats', () => {
  it('a search re-renders the list but not the sidebar', async () => {
    open('/chat', 'complete');
    await screen.findByText('Bluefjord AS 采购负责人');
    await screen.findByText('8,295');
    rendered.mockClear();
    fireEvent.change(screen.getByPlaceholderText('搜索对话...'), { target: { value: 'bluef' } });
    await waitFor(() => expect(screen.queryByText('竞争对手价格对比')).toBeNull());
    expect(screen.getByText('Bluefjord AS 采购负责人')).toBeTruthy();
    expect(rendered).not.toHaveBeenCalled();
  });

  it('a chat started on another device moves no row while the pointer is over the list', async () => {
    open('/chat', 'complete');
    await screen.findByText('竞争对手价格对比');
    const before = rows();
    const list = screen.getByRole('group', { name: '对话' });
    fireEvent.pointerEnter(list);
    const added = { ...service.world.get(chats)[0]!, id: 999, name: '新的询盘', is_pinned: false };
    service.world.get(chats).push({ ...added, last_message_created_at: service.world.time() });
    vi.spyOn(Date, 'now').mockReturnValue(Date.now() + 6 * MINUTE);
    fireEvent.focus(window);
    await screen.findByText('新的询盘');
    expect(rows()).toEqual([...before, '999']);
    fireEvent.pointerLeave(list);
    expect(rows().indexOf('999')).toBeLessThan(before.length - 1);
  });

  it('keeps a rejected name in the dialog until the service accepts it', async () => {
    open('/chat', 'complete');
    fireEvent.contextMenu(await screen.findByText('竞争对手价格对比'));
    fireEvent.click(await screen.findByRole('menuitem', { name: '编辑名称' }));
    const field = await screen.findByLabelText<HTMLInputElement>('对话名称');
    expect(field.value).toBe('竞争对手价格对比');
    fireEvent.change(field, { target: { value: '价格表' } });
    service.faults.add({
      path: '/chats/:id',
      method: 'PATCH',
      status: 400,
      error: '名称含有敏感词',
      times: 1,
    });
    const save = within(screen.getByRole('dialog')).getByRole('button', { name: '保存' });
    fireEvent.click(save);
    await waitFor(() => expect(save.getAttribute('aria-disabled')).toBe('true'));
    await waitFor(() => expect(save.getAttribute('aria-disabled')).toBeNull());
    expect(screen.getByLabelText<HTMLInputElement>('对话名称').value).toBe('价格表');
    fireEvent.click(save);
    await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull());
    expect(await screen.findByText('价格表')).toBeTruthy();
  });

  it('another chat can be deleted while a slow deletion is running', async () => {
    open('/chat', 'complete');
    const finish = service.hold('DELETE /chats/:id');
    for (const name of ['竞争对手价格对比', 'Bluefjord AS 采购负责人']) {
      fireEvent.contextMenu(await screen.findByText(name));
      fireEvent.click(await screen.findByRole('menuitem', { name: '删除' }));
      const dialog = within(await screen.findByRole('dialog', { name: '永久删除对话' }));
      for (const button of ['确认', '确认', '取消'])
        fireEvent.click(dialog.getByRole('button', { name: button }));
      expect(screen.queryByRole('dialog')).toBeNull();
    }
    finish();
    const deletions = () => service.requests.filter(({ method }) => method === 'DELETE');
    await waitFor(() => expect(deletions()).toHaveLength(2));
  });

  it.each([{ status: 500 }, { body: { data: {} } }])(
    'shows an error with a retry button after %j',
    async (fault) => {
      const removeFault = service.faults.add({ path: '/chats', ...fault });
      // An invalid response must not break the client either.
      service.faults.add({ path: '/notify-messages', ...fault });
      open('/chat', 'complete');
      await screen.findByText('对话列表加载失败');
      removeFault();
      fireEvent.click(screen.getByRole('button', { name: '重试' }));
      expect(screen.getByRole('button', { name: '重试' }).getAttribute('aria-busy')).toBe('true');
      await screen.findByText('竞争对手价格对比');
      expect(screen.queryByText('对话列表加载失败')).toBeNull();
    },
  );

  it('favourites open their chats and close when the user opens another area', async () => {
    open('/customer', 'complete');
    fireEvent.click(await screen.findByRole('button', { name: '林知远，账号菜单' }));
    fireEvent.click(await screen.findByRole('menuitem', { name: '收藏夹' }));
    fireEvent.click(await screen.findByRole('button', { name: 'Nordwind Leuchten 背景调查' }));
    expect(navigation.getCurrentRoute()).toBe('/chat/102');
    act(() => navigation.navigate('/customer'));
    expect(navigation.getCurrentRoute()).toBe('/customer');
    expect(entry('客户').getAttribute('aria-current')).toBe('page');
  });
});

it("shows administrators one member's chats at a time", async () => {
  open('/chat', 'admin');
  await screen.findByText('团队本周线索汇总');
  const members = await screen.findByRole('combobox', { name: '查看其他成员对话' });
  const { org_id, org_status } = accountOf(service.world, ACCOUNTS.quota.user_id);
  Object.assign(accountOf(service.world, ACCOUNTS.complete.user_id), { org_id, org_status });
  fireEvent.click(members);
  await screen.findByRole('option', { name: '林知远' }); // joined after startup
  fireEvent.click(screen.getByRole('option', { name: '许安然' }));
  await waitFor(() => expect(screen.queryByText('团队本周线索汇总')).toBeNull());
  expect(screen.queryByText('新对话', { selector: '[role=button]' })).toBeNull();
  // Other members' chats are read-only.
  expect(screen.queryByRole('button', { name: '更多操作' })).toBeNull();
  fireEvent.click(screen.getByRole('button', { name: '退出' }));
  await screen.findByText('团队本周线索汇总');
  expect(screen.getAllByRole('button', { name: '更多操作' }).length).toBeGreaterThan(0);
});

it('shows administrators only their own chats while their user record is missing', async () => {
  service.faults.add({ path: '/user-info/:id', status: 500 });
  open('/chat', 'admin');
  await screen.findByText('团队本周线索汇总');
  expect(screen.queryByText('法国园艺工具进口商')).toBeNull();
});

it("shows administrators their own chats after they leave another member's customers", async () => {
  open('/chat', 'admin');
  fireEvent.click(await screen.findByRole('combobox', { name: '查看其他成员对话' }));
  fireEvent.click(await screen.findByRole('option', { name: '许安然' }));
  fireEvent.click(await screen.findByRole('button', { name: /法国园艺工具进口商/ }));
  await waitFor(() => expect(navigation.getCurrentRoute()).toMatch(/^\/chat\/\d/));
  fireEvent.click(entry('客户'));
  fireEvent.click(await screen.findByRole('button', { name: '退出' }));
  fireEvent.click(entry('聊天'));
  expect(navigation.getCurrentRoute()).toBe('/chat');
});

describe('automatic dialogs', () => {
  it('the service’s notice opens once and is marked as read', async () => {
    open('/chat', 'newcomer');
    const dialog = await screen.findByRole('dialog', { name: '数字员工上线了' });
    await waitFor(() => expect(service.sent('POST /notification/31/read')).toHaveLength(1));
    fireEvent.click(within(dialog).getByRole('button', { name: '关闭' }));
    await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull());
  });

  it('the notice does not open over a dialog that is still loading', async () => {
    // Automatic dialogs wait while the user types here.
    const writing = render(<input defaultValue="德国" />);
    screen.getByDisplayValue('德国').focus();
    open('/chat', 'newcomer');
    fireEvent.click(await screen.findByRole('button', { name: /，账号菜单$/ }));
    const entryOfMenu = await screen.findByText('企业版');
    writing.unmount();
    fireEvent.click(entryOfMenu);
    const requested = await screen.findByRole('dialog', { name: '开通企业版' });
    expect(screen.queryByRole('dialog', { name: '数字员工上线了' })).toBeNull();
    fireEvent.click(within(requested).getByRole('button', { name: '取消' }));
    await screen.findByRole('dialog', { name: '数字员工上线了' });
  });

  it('the membership centre opens from the address and is removed from it when closed', async () => {
    readNotices();
    open('?modal=credit#/chat?modal=credit', 'newcomer');
    const dialog = await screen.findByRole('dialog', { name: '会员中心' });
    fireEvent.click(await within(dialog).findByRole('button', { name: '关闭会员中心' }));
    await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull());
    expect(window.location.href).not.toContain('modal');
  });

  it('the membership centre opens on a press, even while notices and its own code load', async () => {
    service.faults.add({ path: '/notification', slow: 60_000 });
    open('/chat', 'complete');
    fireEvent.click(await screen.findByText('8,295'));
    const dialog = await screen.findByRole('dialog', { name: '会员中心' });
    expect(window.location.search).toBe('?modal=credit');
    fireEvent.click(await within(dialog).findByRole('button', { name: '关闭会员中心' }));
  });
});

it('shows changed points and a new role when the user returns to the window', async () => {
  open('/chat', 'complete');
  await screen.findByText('8,295');
  const team = { org_id: ORGANIZATION.id, org_role: 'admin', org_status: 'active' } as const;
  Object.assign(accountOf(service.world, ACCOUNTS.complete.user_id), team);
  spendPoints(service.world, { user_id: ACCOUNTS.complete.user_id, operation: '客户挖掘', points: 295 });
  fireEvent.focus(window);
  await screen.findByText('8,000');
  await screen.findByRole('button', { name: '团队管理' });
});

it('clearing the points notices removes only those that the service has deleted', async () => {
  readNotices();
  const [first] = service.world.get(pointsNotices);
  service.world.get(pointsNotices).push({ ...first!, id: 42, type: 'inviter' });
  service.faults.add({ path: '/notify-messages/42', method: 'DELETE', status: 500 });
  open('/chat', 'newcomer');
  fireEvent.click(await screen.findByRole('button', { name: '清除全部通知' }));
  await waitFor(() => expect(screen.queryByText(/每日赠送/)).toBeNull());
  expect(screen.getByText(/成功邀请好友/)).toBeTruthy();
});

it.each([
  [
    'after a lost response',
    () => service.faults.add({ path: '/organization/join-by-invite', cutAfter: 0, times: 1 }),
  ],
  [
    'after joining in another window',
    () =>
      Object.assign(accountOf(service.world, ACCOUNTS.newcomer.user_id), {
        org_id: ORGANIZATION.id,
        org_status: 'active',
      }),
  ],
])('reports that the user has joined a team %s', async (_, happens) => {
  readNotices();
  open('/chat', 'newcomer');
  fireEvent.click(await screen.findByRole('button', { name: /，账号菜单$/ }));
  fireEvent.click(await screen.findByText('企业版'));
  const dialog = within(await screen.findByRole('dialog', { name: '开通企业版' }));
  const join = (code: string) => {
    fireEvent.change(dialog.getByRole('textbox'), { target: { value: code } });
    fireEvent.click(dialog.getByRole('button', { name: '开通' }));
  };
  join('LANCE7');
  await waitFor(() => expect(Toast.getState().message?.text1).toBe('邀请码不存在或已过期'));
  happens();
  join('LANCE8');
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull());
  expect(navigation.getCurrentRoute()).toBe('/team');
});
