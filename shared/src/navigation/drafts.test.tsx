import { act, cleanup, renderHook, waitFor } from '@testing-library/react';
import { expect, it } from 'vitest';
import { ACCOUNTS } from '../../../service/account/seed';
import { testService } from '../../../service/testing';
import { AuthProvider } from '@/core/auth';
import { emitCrossPlatformEvent } from '@/platform/events';
import { startRouter } from '@/testing/start-router';
import { navigation } from '@/routing/navigation';
import { NavigationProvider, useNavigationContext } from './navigation-context';

const service = testService({ as: 'complete' });

async function start() {
  const { result } = renderHook(() => useNavigationContext(), {
    wrapper: ({ children }) => (
      <AuthProvider>
        <NavigationProvider>{children}</NavigationProvider>
      </AuthProvider>
    ),
  });
  await waitFor(() => expect(result.current.chatListLoaded).toBe(true));
  return () => result.current;
}
const KEY = `sw.draft.${ACCOUNTS.complete.user_id}_new`;
const type = (now: Awaited<ReturnType<typeof start>>, text: string) => act(() => now().setChatInput(text));

/** Simulates sending the first question of a new chat in another window. */
const sendElsewhere = (oldValue: string) =>
  act(() => {
    window.dispatchEvent(new StorageEvent('storage', { key: KEY, oldValue, newValue: null }));
  });

it('each chat keeps its own draft, also after a restart', async () => {
  startRouter('/chat');
  let current = await start();
  type(current, '新对话里的草稿');
  await waitFor(() => expect(localStorage.getItem(KEY)).toBe('新对话里的草稿'));
  act(() => navigation.navigate('/chat/101'));
  expect(current()).toMatchObject({ selectedConversationId: 101, chatInput: '' });
  type(current, '给 101 的草稿');
  act(() => current().addNewChat('开发信', 12));
  expect(current().chatInput).toBe('');
  act(() => current().handleNewChat());
  expect(current().chatInput).toBe('新对话里的草稿');
  act(() => current().handlerSelectConversationById(101));
  act(() => emitCrossPlatformEvent('chat:startNewConversation'));
  expect(current().chatInput).toBe('新对话里的草稿');
  type(current, ''); // sent

  cleanup();
  current = await start();
  expect(current().chatInput).toBe('');
  act(() => current().handlerSelectConversationById(101));
  await waitFor(() => expect(current().chatInput).toBe('给 101 的草稿'));

  cleanup();
  service.signIn('newcomer');
  current = await start();
  act(() => current().handlerSelectConversationById(101));
  expect(current().chatInput).toBe('');
});

/** Both stores belong to the same user, like two windows. */
it('merges the drafts that two windows write in a new chat, until each is sent', async () => {
  startRouter('/chat');
  const [one, other] = [await start(), await start()];
  type(one, '波兰的灯具买家');
  await waitFor(() => expect(localStorage.getItem(KEY)).toBe('波兰的灯具买家'));
  type(other, '写一封开发信');
  await waitFor(() => expect(localStorage.getItem(KEY)).toBe('波兰的灯具买家\n写一封开发信'));
  expect(one().chatInput).toBe('波兰的灯具买家');

  const restarted = await start();
  await waitFor(() => expect(restarted().chatInput).toBe('波兰的灯具买家\n写一封开发信'));
  type(one, '');
  await waitFor(() => expect(localStorage.getItem(KEY)).toBe('写一封开发信'));
  expect(restarted().chatInput).toBe('写一封开发信');
  expect(other().chatInput).toBe('写一封开发信');
});

it('removes a draft that another window has sent, unless it was edited here', async () => {
  startRouter('/chat');
  const current = await start();
  type(current, '很长的问题，还有一句');
  sendElsewhere('很长的问题');
  expect(current().chatInput).toBe('很长的问题，还有一句');
  act(() => current().handlerSelectConversationById(101));
  type(current, '给 101 的草稿');
  sendElsewhere('很长的问题，还有一句');
  expect(current().chatInput).toBe('给 101 的草稿');
  act(() => current().handleNewChat());
  expect(current().chatInput).toBe('');
});
