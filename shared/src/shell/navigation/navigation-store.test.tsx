/*
 * Runs the real navigation provider against a test service and checks the first load of the chat
 * list. Each test starts on the chat route with a fresh router; start mounts the provider and
 * waits for the list, then hands back a reader for the current state. Chats must be added before
 * start, because the load begins on mounting.
 */
import { act, renderHook, waitFor } from '@testing-library/react';
import { beforeEach, describe, expect, it, vi } from 'vitest';
import { ACCOUNTS } from '../../../../service/account/seed';
import { chats, newChat } from '../../../../service/chat/seed';
import { testService } from '../../../../service/testing';
import { AuthProvider } from '@/core/auth';
import { emitCrossPlatformEvent } from '@/platform/events';
import { createSimpleRouter } from '@/routing/router';
import { createSimpleDesktopAdapter } from '@/routing/web-adapter';
import { NavigationProvider, useNavigationContext } from './navigation-store';

const service = testService({ as: 'complete' });
const MANY = 120;

beforeEach(() => {
  // Keeps expected log output out of the test report.
  for (const level of ['error', 'info'] as const) vi.spyOn(console, level).mockReturnValue();
  const Screen = () => null;
  const route = { name: 'Chat', path: '/chat/:chatId?', component: Screen, requiresAuth: false, title: '' };
  const other = { ...route, name: 'Customer', path: '/customer' };
  createSimpleRouter({ routes: [route, other] }).setAdapter(createSimpleDesktopAdapter());
  window.location.hash = '#/chat';
});

/** More chats than one page holds: numbers 1000 and up. */
const addChats = () => {
  // Ids run from 1000 to 1119.
  for (let id = 1000; id < 1000 + MANY; id += 1)
    service.world
      .get(chats)
      .push(newChat({ id, user_id: ACCOUNTS.complete.user_id, name: `对话 ${id}` }, '2020-01-01'));
};

function mount() {
  const { result } = renderHook(() => useNavigationContext(), {
    wrapper: ({ children }) => (
      <AuthProvider>
        <NavigationProvider>{children}</NavigationProvider>
      </AuthProvider>
    ),
  });
  // A function instead of the value: result.current is replaced on each render, so a stored copy
  // would go stale.
  return () => result.current;
}
async function start() {
  const now = mount();
  // Both flags have to hold in the same state, so assertions do not run against a list that is
  // still being read.
  await waitFor(() => expect(now()).toMatchObject({ chatListLoading: false, chatListLoaded: true }));
  return now;
}

describe('conversations', () => {
  it('reads every page and puts the unsaved chat first', async () => {
    addChats();
    const now = await start();
    // 151 in all: the 120 added here, the unsaved chat and 30 others.
    expect(now().conversations).toHaveLength(MANY + 31);
    expect(now().conversations[0]).toMatchObject({ id: -1, name: '新对话' });
    expect(now().userInfo?.nickname).toBe('林知远');
  });
});
