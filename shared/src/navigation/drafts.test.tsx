import { act, cleanup, renderHook, waitFor } from '@testing-library/react';
import { expect, it } from 'vitest';
import { ACCOUNTS } from '../../../service/account/seed';
import { testService } from '../../../service/testing';
import { AuthProvider } from '@/core/auth';
import { getGlobalStorageManager } from '@/core/storage';
import { emitCrossPlatformEvent } from '@/platform/events';
import { STORAGE_NAMESPACES } from '@/platform/storage-keys';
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
const type = (now: Awaited<ReturnType<typeof start>>, text: string) => act(() => now().setChatInput(text));

/** The first question of a new chat, in another window. */
const sendElsewhere = (oldValue: string) =>
  act(() => {
    const key = `sw.draft.${ACCOUNTS.complete.user_id}_new`;
    window.dispatchEvent(new StorageEvent('storage', { key, oldValue, newValue: null }));
  });

it('a draft waits in its own chat, however another one is opened, and after a restart', async () => {
  startRouter('/chat');
  let now = await start();
  type(now, '新对话里的草稿');
  act(() => navigation.navigate('/chat/101'));
  expect(now()).toMatchObject({ selectedConversationId: 101, chatInput: '' });
  type(now, '给 101 的草稿');
  act(() => now().addNewChat('开发信', 12));
  expect(now().chatInput).toBe('');
  act(() => now().handleNewChat());
  expect(now().chatInput).toBe('新对话里的草稿');
  act(() => now().handlerSelectConversationById(101));
  act(() => emitCrossPlatformEvent('chat:startNewConversation'));
  expect(now().chatInput).toBe('新对话里的草稿');
  type(now, ''); // sent

  cleanup();
  now = await start();
  expect(now().chatInput).toBe('');
  act(() => now().handlerSelectConversationById(101));
  expect(now().chatInput).toBe('给 101 的草稿');

  cleanup();
  service.signIn('newcomer');
  now = await start();
  act(() => now().handlerSelectConversationById(101));
  expect(now().chatInput).toBe('');
});

it.each([
  ['emptied', '', '很长的问题'],
  ['written over', '另一个问题', '另一个问题\n很长的问题'],
])('a draft whose box was %s in another window is there after a restart', async (_, other, expected) => {
  startRouter('/chat');
  let now = await start();
  type(now, '很长的问题');
  const key = `${ACCOUNTS.complete.user_id}_new`;
  const storage = getGlobalStorageManager();
  const place = { namespace: STORAGE_NAMESPACES.DRAFT, type: 'local' } as const;
  await waitFor(async () => expect(await storage.get(key, place)).toBe('很长的问题'));
  await (other ? storage.set(key, other, place) : storage.remove(key, place));
  window.dispatchEvent(new Event('pagehide'));
  await waitFor(async () => expect(await storage.get(key, place)).toBe(expected));
  cleanup();
  now = await start();
  expect(now().chatInput).toBe(expected);
});

it('a draft that another window has sent leaves this one, unless it was written on here', async () => {
  startRouter('/chat');
  const now = await start();
  type(now, '很长的问题，还有一句');
  sendElsewhere('很长的问题');
  expect(now().chatInput).toBe('很长的问题，还有一句');
  act(() => now().handlerSelectConversationById(101));
  type(now, '给 101 的草稿');
  sendElsewhere('很长的问题，还有一句');
  expect(now().chatInput).toBe('给 101 的草稿');
  act(() => now().handleNewChat());
  expect(now().chatInput).toBe('');
});
