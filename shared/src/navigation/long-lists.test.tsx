import { act, renderHook, waitFor } from '@testing-library/react';
import { beforeEach, expect, it, vi } from 'vitest';
import { ACCOUNTS } from '../../../service/account/seed';
import { newChat } from '../../../service/chat/records';
import { chats } from '../../../service/chat/seed';
import { files } from '../../../service/files/seed';
import { testService } from '../../../service/testing';
import { AuthProvider } from '@/core/auth';
import { openStoredFile } from '@/design/markdown/open-stored-file';
import { navigation } from '@/routing/navigation';
import { refreshAfterChat } from '@/shell/frame/refresh-after-chat';
import { startRouter } from '@/testing/start-router';
import { navigationContext, NavigationProvider, useNavigationContext } from './navigation-context';

const service = testService({ as: 'complete' });
const user_id = ACCOUNTS.complete.user_id;

beforeEach(() => {
  for (const level of ['error', 'info'] as const) vi.spyOn(console, level).mockReturnValue();
  for (let id = 1000; id < 1400; id += 1)
    service.world.get(chats).push(newChat(id, user_id, `对话 ${id}`, '2020-01-01T00:00:00Z'));
});
const addFile = (id: number, created_at: string) =>
  service.world.get(files).push({
    id,
    user_id,
    key: `r/x/${id}.md`,
    source: 'report',
    chat_id: 101,
    chat_name: 'x',
    favorite_item_id: null,
    meta: { file_name: `${id}.md`, mime_type: 'text/markdown', size: 1 },
    created_at,
  });

function mount() {
  const { result } = renderHook(
    () => ({ ...useNavigationContext(), store: navigationContext.useStoreApi() }),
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
const loaded = (current: ReturnType<typeof mount>) =>
  waitFor(() =>
    expect(current()).toMatchObject({ chatListLoaded: true, chatListLoading: false, fileLoading: false }),
  );

it('shows the chat of the address and the latest chats while the rest of the list is read', async () => {
  service.faults.add({ path: '/chats', slow: 100 });
  startRouter('/chat/1200');
  const current = mount();
  await waitFor(() => expect(current().selectedConversation?.name).toBe('对话 1200'));
  await waitFor(() => expect(current().conversations.length).toBeGreaterThan(40));
  expect(current().chatListLoaded).toBe(false);
  await loaded(current);
  expect(current().conversations).toHaveLength(1 + 30 + 400);
  expect(window.location.hash).toBe('#/chat/1200');
});

it('reads the whole list for one changed chat if it was not read before, or is being read', async () => {
  service.faults.add({ path: '/chats', status: 500, times: 1 });
  startRouter('/chat');
  const current = mount();
  await waitFor(() => expect(current().chatListFailed).toBe(true));
  await act(() => current().refreshConversations(false, 101));
  expect(current().conversations).toHaveLength(1 + 30 + 400);
  service.world.get(chats).find(({ id }) => id === 1399)!.name = '在手机上改名';
  await act(async () => {
    void current().refreshConversations(false);
    await current().refreshConversations(false, 101);
  });
  expect(current().conversations.map(({ name }) => name)).toContain('在手机上改名');
});

it('closes a chat that the list does not contain', async () => {
  service.faults.add({ path: '/chats', slow: 100 });
  service.world.get(chats).find(({ id }) => id === 1200)!.revises = { agent_id: 21 } as never;
  startRouter('/chat/1200');
  const current = mount();
  await waitFor(() => expect(current().selectedConversationId).toBe(1200));
  await loaded(current);
  await waitFor(() => expect(current().selectedConversationId).toBe(-1));
  expect(window.location.hash).toBe('#/chat');
});

it('opens a new file before the rest of the list is read', async () => {
  for (let id = 1; id <= 300; id += 1) addFile(100_000 + id, new Date(Date.now() - 1e9 + id).toISOString());
  startRouter('/chat');
  const current = mount();
  await loaded(current);
  addFile(200_000, new Date().toISOString());
  service.faults.add({ path: '/files', slow: 100 });
  await act(() => openStoredFile('r/x/200000.md', 'normal'));
  expect(navigation.getCurrentRoute()).not.toBe('/chat');
  expect(current().fileLoading).toBe(true);
  await loaded(current);
  expect(current().files).toHaveLength(new Set(current().files.map(({ id }) => id)).size);
});

it('after several returns from a chat, shows new chats at once and reads the whole list once', async () => {
  startRouter('/chat');
  const current = mount();
  await loaded(current);
  const pagesRead = () => service.requests.filter(({ path }) => path.endsWith('/chats')).length;
  const before = pagesRead();
  service.world.get(chats).push(newChat(2000, user_id, '新的', new Date().toISOString()));
  service.world.get(chats).find(({ id }) => id === 1399)!.name = '在手机上改名';
  for (let time = 0; time < 3; time += 1) void refreshAfterChat(current().store);
  const names = () => current().conversations.map(({ name }) => name);
  await waitFor(() => expect(names()).toContain('新的'));
  expect(names()).not.toContain('在手机上改名');
  await waitFor(() => expect(names()).toContain('在手机上改名'));
  const PAGES = 9;
  expect(pagesRead() - before).toBe(3 + PAGES);
});
