import { act, cleanup, renderHook, waitFor } from '@testing-library/react';
import { beforeEach, describe, expect, it, vi } from 'vitest';
import { accounts, ACCOUNTS } from '../../../service/account/seed';
import { messagesOf } from '../../../service/chat/message-store';
import { newChat } from '../../../service/chat/records';
import { chats } from '../../../service/chat/seed';
import { addReport, files } from '../../../service/files/seed';
import { systemNotices } from '../../../service/shell/seed';
import { putObject } from '../../../service/storage/seed';
import { testService } from '../../../service/testing';
import { AuthProvider } from '@/core/auth';
import { betweenSessions } from '@/core/session/current-session';
import { emitCrossPlatformEvent, subscribeCrossPlatformEvent } from '@/platform/events';
import { Toast } from '@/platform/toast';
import { navigation } from '@/routing/navigation';
import { startRouter } from '@/testing/start-router';
import { NavigationProvider, useNavigationContext, type NavigationContextValue } from './navigation-context';

const service = testService({ as: 'complete' });
const notice = vi.spyOn(Toast, 'show');
const lastNotice = () => notice.mock.lastCall?.[0];

beforeEach(() => {
  for (const level of ['error', 'info'] as const) vi.spyOn(console, level).mockReturnValue();
  notice.mockClear();
  startRouter('/chat');
});

const addChat = (id: number, name = `对话 ${id}`) =>
  service.world.get(chats).push(newChat(id, ACCOUNTS.complete.user_id, name, '2020-01-01T00:00:00Z'));

function mount<Selected = NavigationContextValue>(
  select?: (state: NavigationContextValue) => Selected,
): () => Selected {
  const { result } = renderHook(
    () => (select ? useNavigationContext(select) : useNavigationContext()) as Selected,
    {
      wrapper: ({ children }) => (
        <AuthProvider>
          <NavigationProvider>{children}</NavigationProvider>
        </AuthProvider>
      ),
    },
  );
  return () => result.current;
}
async function start() {
  const current = mount();
  await waitFor(() => expect(current()).toMatchObject({ chatListLoading: false, chatListLoaded: true }));
  return current;
}
const ids = (now: () => NavigationContextValue) => now().conversations.map((chat) => chat.id);

describe('the conversation list', () => {
  it("keeps a chat's new title while the service has not stored it yet", async () => {
    addChat(1000, '新对话');
    const current = await start();
    act(() => current().onConversationSelect({ id: 1000, name: '新对话' }));
    act(() => emitCrossPlatformEvent('chat:titleUpdated', { chatId: 1000, title: '德国买家' }));
    await new Promise((passed) => setTimeout(passed, 200));
    expect(current().conversations.find(({ id }) => id === 1000)?.name).toBe('德国买家');
    expect(current().selectedConversation?.name).toBe('德国买家');
  });

  it("keeps the user's name for a chat whose title arrives meanwhile", async () => {
    addChat(1000, '新对话');
    const current = await start();
    service.faults.add({ path: '/chats', slow: 100 });
    act(() => emitCrossPlatformEvent('chat:titleUpdated', { chatId: 1000, title: '德国买家' }));
    await act(() => current().renameConversation(1000, '灯具'));
    await waitFor(() => expect(current().chatListLoading).toBe(false));
    expect(current().conversations.find(({ id }) => id === 1000)?.name).toBe('灯具');
  });

  it('returns to the last open chat after the page was loaded on another screen', async () => {
    addChat(1000);
    const current = await start();
    act(() => current().onConversationSelect({ id: 1000 }));
    cleanup();
    startRouter('/customer');
    const reloaded = await start();
    expect(reloaded().selectedConversation).toMatchObject({ id: 1000, name: '对话 1000' });
    act(() => reloaded().handleNewChat());
    act(() => navigation.navigate('/chat'));
    expect(reloaded().selectedConversationId).toBe(-1);
  });

  it('contains all pages, with the new chat first', async () => {
    for (let id = 1000; id < 1090; id += 1) addChat(id);
    const current = await start();
    expect(current().conversations).toHaveLength(1 + 30 + 90);
    expect(current().conversations[0]).toMatchObject({ id: -1, name: '新对话' });
    expect(current().selectedConversation).toBe(current().conversations[0]);
  });

  it('converts or skips invalid records and keeps the others', async () => {
    const odd = [null, { id: 7, name: 2026 }, { id: '8', name: null, agent_name: {} }, { name: '无编号' }];
    service.faults.add({ path: '/chats', body: { data: [...odd, { id: 9, name: '正常' }] } });
    const current = await start();
    expect(current().conversations.slice(1)).toEqual([
      { id: 7, name: '2026' },
      { id: 8, name: null, agent_name: null },
      { id: 9, name: '正常' },
    ]);
  });

  it('keeps the old entries when a page fails, and retries automatically', async () => {
    for (let id = 1000; id < 1090; id += 1) addChat(id);
    const current = await start();
    const before = ids(current);
    const known = current().conversations[1]!;
    service.world.get(chats).find((chat) => chat.id === known.id)!.name = '新名称';
    const real = globalThis.fetch;
    const fetching = vi.spyOn(globalThis, 'fetch').mockImplementation((input, init) => {
      const isLaterPage = typeof input === 'string' && /\/chats\?page=[^1]/.test(input);
      return isLaterPage ? Promise.reject(new TypeError('offline')) : real(input, init);
    });
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
    await act(() => current().refreshConversations(false));
    expect(ids(current)).toEqual(before);
    expect(current()).toMatchObject({ chatListFailed: true, chatListLoading: false });
    expect(current().conversations[1]!.name).toBe('新名称');
    fetching.mockRestore();
    act(() => void vi.advanceTimersByTime(15_000));
    vi.useRealTimers();
    await waitFor(() => expect(current()).toMatchObject({ chatListFailed: false, chatListLoading: false }));
  });

  it('keeps the new chat of an agent', async () => {
    const current = await start();
    act(() => current().addNewChat('欧洲灯具买家', 7));
    expect(current().conversations[0]).toMatchObject({ name: '欧洲灯具买家', agent_name: '欧洲灯具买家' });
    await act(() => current().refreshConversations(false));
    await act(() => current().renameConversation(-1, '灯具'));
    expect(current().conversations[0]).toMatchObject({ id: -1, agent_id: 7, name: '灯具' });
    act(() => current().setSelectedOrgMemberUserId(ACCOUNTS.quota.user_id));
    expect(current().selectedConversation).toMatchObject({ agent_id: 7 });
    await act(() => current().refreshConversations());
    expect(current().conversations[0]).not.toHaveProperty('agent_id');
  });

  it('loads chats of other devices when the user returns to the window', async () => {
    const current = await start();
    addChat(1000);
    act(() => void window.dispatchEvent(new Event('focus')));
    expect(current().chatListLoading).toBe(false);
    const later = vi.spyOn(Date, 'now').mockReturnValue(Date.now() + 600_000);
    act(() => void window.dispatchEvent(new Event('focus')));
    later.mockRestore();
    await waitFor(() => expect(ids(current)).toContain(1000));
  });

  it('contains the chats of colleagues while the user is an administrator', async () => {
    const account = service.world.get(accounts).find(({ user_id }) => user_id === ACCOUNTS.complete.user_id)!;
    Object.assign(account, { org_id: 501, org_status: 'active', org_role: 'member' });
    const current = await start();
    await waitFor(() => expect(current().userInfo?.org_role).toBe('member'));
    const hasColleagues = () =>
      current().conversations.some(({ user_id }) => user_id === ACCOUNTS.quota.user_id);
    expect(hasColleagues()).toBe(false);
    account.org_role = 'super_admin';
    await act(() => current().refreshUserInfo());
    await waitFor(() => expect(hasColleagues()).toBe(true));
    act(() => current().setSelectedOrgMemberUserId(ACCOUNTS.quota.user_id));
    account.org_role = 'member';
    await act(() => current().refreshUserInfo());
    await waitFor(() => expect(hasColleagues()).toBe(false));
    expect(current().selectedOrgMemberUserId).toBeNull();
  });

  it('keeps a chat open that was created before the user record has loaded', async () => {
    service.faults.add({ path: '/user-info/:id', offline: true });
    const current = await start();
    expect(current().userInfo).toBeNull();
    act(() => current().onConversationSelect({ id: 101, user_id: ACCOUNTS.complete.user_id }));
    act(() => current().setSelectedOrgMemberUserId(null));
    expect(current().selectedConversationId).toBe(101);
  });

  it("sorts the chat used last to the top, even if the computer's clock is slow", async () => {
    const current = await start();
    const clock = vi.spyOn(Date, 'now').mockReturnValue(Date.parse('2020-01-01T00:00:00Z'));
    for (const chat of current().conversations.slice(3, 5))
      act(() => current().onRefreshConversationLastMessage(chat.id, '在吗'));
    clock.mockRestore();
    const [, ...times] = current().conversations.map((chat) =>
      Date.parse(chat.last_message_created_at ?? ''),
    );
    expect(times.toSorted((one, other) => other - one).slice(0, 2)).toEqual([times[3], times[2]]);
  });

  it('uses only the result of the latest load', async () => {
    const current = await start();
    service.faults.add({ path: '/chats', slow: 100, times: 1 });
    const first = current().refreshConversations(false);
    addChat(1000);
    await act(() => current().refreshConversations(false));
    await act(async () => expect(await first).toEqual([]));
    expect(ids(current)).toContain(1000);
    expect(current().chatListLoading).toBe(false);
  });

  it('keeps what was changed while it was being read', async () => {
    const current = await start();
    const { id } = current().conversations.at(-1)!;
    await act(async () => {
      const reading = current().refreshConversations(false);
      current().onRefreshConversationLastMessage(id, '在吗');
      await reading;
    });
    expect(current().conversations.find((chat) => chat.id === id)?.latest_message).toBe('在吗');
  });
});

describe('deleting, renaming and pinning', () => {
  it('restores and reopens a chat that could not be deleted', async () => {
    const current = await start();
    const chat = current().conversations[3]!;
    act(() => current().onConversationSelect(chat));
    const before = ids(current);
    service.faults.add({ path: '/*', offline: true });
    let deleting: Promise<boolean> | undefined;
    act(() => void (deleting = current().deleteConversation(chat.id)));
    expect(ids(current)).not.toContain(chat.id);
    expect(current().selectedConversationId).toBe(-1);
    await act(async () => expect(await deleting).toBe(false));
    expect(ids(current)).toEqual(before);
    expect(current().selectedConversationId).toBe(chat.id);
    expect(notice).toHaveBeenCalledWith(expect.objectContaining({ text1: '删除会话失败' }));
  });

  it('lists a chat once, and stays in the chat opened meanwhile, if its deletion fails late', async () => {
    const current = await start();
    const before = ids(current);
    act(() => current().handlerSelectConversationById(before[3]!));
    const finishDeleting = service.hold('DELETE /chats/:id');
    service.faults.add({ path: '/chats/:id', method: 'DELETE', status: 403 });
    let deleting: Promise<boolean> | undefined;
    act(() => void (deleting = current().deleteConversation(before[3]!)));
    act(() => current().handlerSelectConversationById(before[4]!));
    await act(() => current().refreshConversations(false));
    service.faults.add({ path: '/chats', status: 403 });
    finishDeleting();
    await act(async () => expect(await deleting).toBe(false));
    expect(ids(current)).toEqual(before);
    expect(current().selectedConversationId).toBe(before[4]);
  });

  it('stays in the new chat in which the user writes, if the deletion fails late', async () => {
    const current = await start();
    const chat = current().conversations[3]!;
    act(() => current().onConversationSelect(chat));
    const finishDeleting = service.hold('DELETE /chats/:id');
    service.faults.add({ path: '/chats/:id', method: 'DELETE', status: 403 });
    let deleting: Promise<boolean> | undefined;
    act(() => void (deleting = current().deleteConversation(chat.id)));
    act(() => current().setChatInput('写到一半'));
    finishDeleting();
    await act(async () => expect(await deleting).toBe(false));
    expect(current()).toMatchObject({ selectedConversationId: -1, chatInput: '写到一半' });
  });

  it('deletes a chat although the response was lost', async () => {
    const current = await start();
    const { id } = current().conversations[3]!;
    service.faults.add({ path: '/chats/:id', method: 'DELETE', cutAfter: 0, times: 1 });
    const deletedIds: number[] = [];
    const { remove } = subscribeCrossPlatformEvent('chat:deleted', ({ chatId }) => deletedIds.push(chatId));
    await act(async () => expect(await current().deleteConversation(id)).toBe(true));
    remove();
    expect(ids(current)).not.toContain(id);
    expect(deletedIds).toEqual([id]);
  });

  it('keeps the open chat when another one is deleted', async () => {
    const current = await start();
    const [, open, other] = current().conversations;
    act(() => {
      current().setChatInput('写到一半', other);
      current().onConversationSelect(open!);
    });
    await act(async () => expect(await current().deleteConversation(other!.id)).toBe(true));
    expect(current().selectedConversationId).toBe(open!.id);
    expect(current().drafts).toEqual({});
    expect(ids(current)).not.toContain(other!.id);
    // A second press finds it deleted already.
    act(() => current().setChatInput('给这个对话的'));
    await act(async () => expect(await current().deleteConversation(other!.id)).toBe(true));
    expect(current().chatInput).toBe('给这个对话的');

    act(() => current().addNewChat());
    service.faults.add({ path: '/chats/:id', method: 'DELETE', status: 403, times: 1 });
    await act(async () => expect(await current().deleteConversation(open!.id)).toBe(false));
    expect(current().selectedConversationId).toBe(-1);
  });

  it.each(['before', 'during'])(
    'does not restore a deleted chat from a list whose reading started %s the deletion',
    async (moment) => {
      for (let id = 1000; id < 1090; id += 1) addChat(id);
      const current = await start();
      const { id } = current().conversations[1]!;
      const finishDeleting = service.hold('DELETE /chats/:id');
      let deleting: Promise<boolean> | undefined;
      await act(async () => {
        const earlier = moment === 'before' && current().refreshConversations(false);
        deleting = current().deleteConversation(id);
        await (earlier || current().refreshConversations(false));
      });
      expect(ids(current)).not.toContain(id);
      finishDeleting();
      await act(async () => expect(await deleting).toBe(true));
      expect(ids(current)).not.toContain(id);
    },
  );

  it('reports whether a new name was saved', async () => {
    const current = await start();
    const { id, name } = current().conversations[1]!;
    service.faults.add({ path: '/chats/:id', status: 400, error: '名称含有敏感词', times: 1 });
    await act(async () => expect(await current().renameConversation(id, '坏名字')).toBe(false));
    expect(current().conversations[1]!.name).toBe(name);
    expect(lastNotice()?.text1).toBe('名称含有敏感词');
    await act(async () => expect(await current().renameConversation(id, '好名字')).toBe(true));
    expect(current().conversations[1]!.name).toBe('好名字');
    await act(() => current().renameConversation(-1, '只在这里'));
    expect(current().conversations[0]!.name).toBe('只在这里');
  });

  it('pins immediately, and reverts if the service fails', async () => {
    const current = await start();
    const { id } = current().conversations.at(-1)!;
    const isPinned = () => current().conversations.find((chat) => chat.id === id)?.is_pinned === true;
    const mend = service.faults.add({ path: '/*', status: 500 });
    let pinning: Promise<void> | undefined;
    act(() => void (pinning = current().pinConversation(id, true)));
    expect(isPinned()).toBe(true);
    await act(() => pinning!);
    expect(isPinned()).toBe(false);
    expect(lastNotice()?.type).toBe('error');
    mend();
    notice.mockClear();
    await act(() => current().pinConversation(id, true));
    expect(isPinned()).toBe(true);
    expect(notice).not.toHaveBeenCalled();
    // The last call wins, even if the previous one is slow.
    service.faults.add({ path: '/chats/:id/pin', slow: 100, times: 1 });
    await act(() => Promise.all([current().pinConversation(id, true), current().pinConversation(id, false)]));
    expect(isPinned()).toBe(false);
  });
});

describe('the address', () => {
  it.each([
    ['/chat/104', 104, '/chat/104'],
    ['/chat/999999', -1, '/chat'],
    ['/chat/abc', -1, '/chat'],
    ['/customer', -1, '/customer'],
  ])('%s opens %i and becomes %s', async (address, id, shown) => {
    startRouter(address);
    const current = await start();
    expect(current().selectedConversationId).toBe(id);
    expect(window.location.hash).toBe(`#${shown}`);
  });

  it('still opens its chat after the first load failed', async () => {
    startRouter('/chat/104');
    const removeFault = service.faults.add({ path: '/chats', status: 500 });
    const current = mount();
    await waitFor(() => expect(current().chatListFailed).toBe(true));
    expect(window.location.hash).toBe('#/chat/104');
    removeFault();
    act(() => void window.dispatchEvent(new Event('online')));
    await waitFor(() => expect(current().selectedConversation?.name).toBe('给 Marisol 的报价跟进邮件'));
  });

  it.each<[string, (now: NavigationContextValue) => void]>([
    ['by the user', ({ handleNewChat }) => handleNewChat()],
    ['for selected files', () => emitCrossPlatformEvent('chat:startNewConversation')],
  ])('is replaced when a new chat is opened %s before the list is loaded', async (_, openNewChat) => {
    startRouter('/chat/104');
    const current = mount();
    act(() => current().setMobileNavState({ currentView: 'list' }));
    act(() => openNewChat(current()));
    act(() => current().setChatInput('新问题'));
    await waitFor(() => expect(current().chatListLoaded).toBe(true));
    expect(current()).toMatchObject({
      selectedConversationId: -1,
      chatInput: '新问题',
      mobileNavState: { currentView: 'detail' },
    });
    expect(window.location.hash).toBe('#/chat');
  });

  it('changes with the open chat, and opens the chat of a link', async () => {
    const current = await start();
    act(() => current().handlerSelectConversationById(105));
    expect(window.location.hash).toBe('#/chat/105');
    act(() => navigation.navigate('/chat/106'));
    expect(current().selectedConversation).toMatchObject({ id: 106, name: 'Hartwell & Finch 海关数据' });
    act(() => navigation.navigate('/customer'));
    act(() => navigation.navigate('/chat'));
    expect(window.location.hash).toBe('#/chat/106');
  });

  it('loads the record of a chat that a notification opens', async () => {
    const current = await start();
    startRouter('/customer');
    addChat(2000, '刚刚完成');
    act(() => emitCrossPlatformEvent('chat:openConversation', { chatId: 2000 }));
    expect(current().selectedConversation).toEqual({ id: 2000 });
    await waitFor(() => expect(current().selectedConversation?.name).toBe('刚刚完成'));
    expect(window.location.hash).toBe('#/chat/2000');
  });
});

it('a response from before the reading of a notice does not mark it as unread', async () => {
  for (const { read_by } of service.world.get(systemNotices)) read_by.length = 0;
  const current = await start();
  await act(() => current().refreshNotification());
  expect(current().notification?.is_read).toBe(false);
  await act(async () => {
    const older = current().refreshNotification();
    await Promise.all([current().readCurrentNotification(), older]);
  });
  expect(current().notification?.is_read).toBe(true);
});

describe('the user record', () => {
  it.each([{ offline: true }, { status: 500 }, { status: 404 }])(
    'keeps session and last record after %j, shows the error and retries',
    async (fault) => {
      const current = await start();
      await waitFor(() => expect(current().userInfo?.nickname).toBe('林知远'));
      const removeFault = service.faults.add({ path: '/user-info/:id', ...fault });
      await act(() => current().refreshUserInfo());
      expect(current()).toMatchObject({ userInfoFailed: true, userInfo: { nickname: '林知远' } });
      expect(localStorage.getItem('sw.auth.access_token')).toBeTruthy();
      expect(lastNotice()?.props?.action?.label).toBe('重试');
      removeFault();
      const me = service.world.get(accounts).find(({ user_id }) => user_id === ACCOUNTS.complete.user_id)!;
      me.nickname = '林远';
      act(() => lastNotice()?.props?.action?.onPress());
      await waitFor(() => expect(current().userInfo?.nickname).toBe('林远'));
      expect(current().userInfoFailed).toBe(false);
    },
  );

  it('no longer counts as outdated once it could be read after the user has returned', async () => {
    const current = await start();
    await waitFor(() => expect(current().userInfo).not.toBeNull());
    service.faults.add({ path: '/user-info/:id', status: 500, times: 1 });
    await act(() => current().refreshUserInfo());
    expect(current().userInfoFailed).toBe(true);
    act(() => void window.dispatchEvent(new Event('focus')));
    await waitFor(() => expect(current().userInfoFailed).toBe(false));
  });

  it('says nothing if the user signs out while it is being read', async () => {
    const current = await start();
    await act(async () => {
      const reading = current().refreshUserInfo();
      await betweenSessions(async () => undefined);
      await reading;
    });
    expect(notice).not.toHaveBeenCalled();
  });

  it('keeps the page after a 401', async () => {
    const current = await start();
    act(() => current().handlerSelectConversationById(105));
    service.faults.add({ path: '/user-info/:id', status: 401, times: 1 });
    await act(() => current().refreshUserInfo());
    expect(lastNotice()?.text1).toBe('登录状态异常，请重新登录。');
    expect(localStorage.getItem('sw.auth.access_token')).toBeNull();
    expect(current()).toMatchObject({ selectedConversationId: 105, userInfo: { nickname: '林知远' } });
  });

  it('shows the picture, unless it is too large', async () => {
    const made = vi.spyOn(URL, 'createObjectURL').mockReturnValue('blob:one');
    const freed = vi.spyOn(URL, 'revokeObjectURL').mockReturnValue();
    const current = await start();
    await waitFor(() => expect(current().avatarBlobUrl).toBe('blob:one'));
    await act(() => current().refreshUserInfo());
    expect(made).toHaveBeenCalledOnce();
    const me = service.world.get(accounts).find((account) => account.user_id === ACCOUNTS.complete.user_id)!;
    me.avatar = 'users/u-complete/large.png';
    putObject(service.world, `avatars/${me.avatar}`, new Uint8Array(5 * 1024 * 1024 + 1), 'image/png');
    await act(() => current().refreshUserInfo());
    expect(current().avatarBlobUrl).toBe('blob:one');
    expect(console.error).toHaveBeenCalledWith('头像文件过大:', 5 * 1024 * 1024 + 1);
    me.avatar = null;
    await act(() => current().refreshUserInfo());
    expect(current().avatarBlobUrl).toBeNull();
    expect(freed).toHaveBeenCalledWith('blob:one');
  });
});

it('favourite mode shows its own files and groups, and restores the list afterwards', async () => {
  const chat = service.world.get(chats)[0]!;
  service.world.set(files, []);
  for (const name of ['报告', '名单']) addReport(service.world, chat, { key: name, name, markdown: '' });
  service.world.get(files)[0]!.favorite_item_id = 1;
  const current = await start();
  await waitFor(() => expect(current().files).toHaveLength(2));
  act(() => current().onConversationSelect(current().conversations[1]!));
  expect(current().relatedFiles).toHaveLength(2);
  act(() => {
    current().onFileSelect(current().files[0]!);
    current().setIsFavoriteMode(true);
  });
  expect(current()).toMatchObject({ files: [], selectedFile: null });
  await waitFor(() => expect(current()).toMatchObject({ fileLoading: false, favoriteGroupsLoading: false }));
  expect(current().files.map((file) => file.key)).toEqual(['报告']);
  expect(current().favoriteChatGroups.map((group) => group.id)).toEqual([51, 52]);
  act(() => current().setSelectedGroupId(51));
  service.faults.add({ path: '/favorite/group', method: 'DELETE', status: 500, times: 1 });
  await act(async () => expect(await current().handleDeleteGroup(51)).toBe(false));
  expect(lastNotice()?.type).toBe('error');
  expect(current()).toMatchObject({ selectedGroupId: 51, favoriteChatGroups: [{ id: 51 }, { id: 52 }] });
  // The list is being read, and its response still contains the group.
  const body = { groups: current().favoriteChatGroups };
  const release = service.hold('GET /favorite/group');
  service.faults.add({ path: '/favorite/group', method: 'GET', body, times: 1 });
  act(() => void current().refreshFavoriteGroups());
  await act(async () => expect(await current().handleDeleteGroup(51)).toBe(true));
  act(release);
  await waitFor(() => expect(current().favoriteGroupsLoading).toBe(false));
  expect(current()).toMatchObject({ selectedGroupId: null, favoriteChatGroups: [{ id: 52 }] });
  service.faults.add({ path: '/favorite/group', status: 500, times: 1 });
  await act(() => current().refreshFavoriteGroups());
  expect(current()).toMatchObject({ favoriteGroupsFailed: true, favoriteChatGroups: [{ id: 52 }] });
  act(() => current().setIsFavoriteMode(false));
  await waitFor(() => expect(current().files).toHaveLength(2));
});

it('keeps the files if they cannot be read again, and replaces them with the latest ones otherwise', async () => {
  const chat = service.world.get(chats)[0]!;
  service.world.set(files, []);
  for (const name of ['报告', '名单']) addReport(service.world, chat, { key: name, name, markdown: '' });
  const current = await start();
  const keys = () => current().files.map(({ key }) => key);
  await waitFor(() => expect(keys()).toHaveLength(2));
  service.faults.add({ path: '/files', status: 500, times: 1 });
  await act(() => current().refreshFiles());
  expect([keys().length, current().fileListFailed]).toEqual([2, true]);
  // An answer from before the deletion arrives last.
  service.faults.add({ path: '/files', body: { data: current().files }, slow: 100, times: 1 });
  const outdated = current().refreshFiles();
  service.world.get(files).splice(0, 1);
  await act(() => current().refreshFiles());
  await act(() => outdated);
  expect([keys(), current().fileListFailed]).toEqual([['名单'], false]);
});

it('a file disappears once it is deleted, but not if the service refuses', async () => {
  const chat = service.world.get(chats)[0]!;
  service.world.set(files, []);
  for (const name of ['报告', '名单']) addReport(service.world, chat, { key: name, name, markdown: '' });
  const current = await start();
  await waitFor(() => expect(current().files).toHaveLength(2));
  const [open, other] = current().files;
  act(() => current().onFileSelect(open!));
  service.faults.add({ path: '/files/:id', method: 'DELETE', status: 403, times: 1 });
  await act(async () => expect(await current().deleteFile(open!.id)).toBe(false));
  expect(current()).toMatchObject({ files: [open, other], selectedFile: open });
  expect(lastNotice()).toMatchObject({ type: 'error' });
  // The list cannot be read again.
  service.faults.add({ path: '/files', status: 500 });
  await act(async () => expect(await current().deleteFile(other!.id)).toBe(true));
  expect(current()).toMatchObject({ files: [open], selectedFile: open });
  await act(async () => expect(await current().deleteFile(open!.id)).toBe(true));
  expect(current()).toMatchObject({ files: [], selectedFile: null });
});

it('typing re-renders only components that use the text', async () => {
  let draws = 0;
  let type: NavigationContextValue['setChatInput'];
  mount((state) => {
    type = state.setChatInput;
    return state.chatListLoaded;
  });
  const names = mount((state) => {
    draws += 1;
    return state.conversations;
  });
  await waitFor(() => expect(names()).toHaveLength(31));
  draws = 0;
  const before = names();
  act(() => type('找德国买家'));
  expect(names()).toBe(before);
  expect(draws).toBe(0);
});

it('saves a favourite once although the response was lost', async () => {
  const current = await start();
  const [first, second] = messagesOf(service.world, 101).map(({ id }) => id);
  const save = (...messages: (number | undefined)[]) =>
    act(() => current().createMessageFavorite(101, messages.map(Number), '名单'));
  expect(await save(first)).toBe(true);
  service.faults.add({ path: '/favorite/messages', status: 500, times: 1 });
  expect(await save(first, second)).toBe(false);
  expect(lastNotice()?.type).toBe('error');
  service.faults.add({ path: '/favorite/messages', cutAfter: 0, times: 1 });
  expect(await save(first, second)).toBe(true);
});
