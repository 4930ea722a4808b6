import { act, fireEvent, renderHook, waitFor } from '@testing-library/react';
import { beforeEach, expect, it, vi } from 'vitest';
import { testService } from '../service/testing';
import { ChatProvider } from '@/conversation/chat-store';
import { AuthProvider, convertSessionToAuthData, loginWithOtp, useAuthContext } from '@/core/auth';
import { apiCall } from '@/core/http';
import { useCreditContext } from '@/credit/store';
import { useOpenMembershipCenter } from '@/credit/use-open-membership-center';
import { useOutreachContext } from '@/outreach/store';
import { emitCrossPlatformEvent } from '@/platform/events';
import { SimpleAuthGuard } from '@/routing/auth-guard';
import { closeLoginGate, declineLogin, openLoginGate, useLoginGate } from '@/routing/login-gate';
import { useNavigationUIContext } from '@/routing/navigation-ui';
import { useOrgContext } from '@/team/store';
import { useNavigationContext } from '@/navigation/navigation-context';
import { startRouter } from '@/testing/start-router';
import { BusinessAppProviders } from './BusinessAppProviders';
import { registerSessionLossHandler } from '@/shell/frame/session-loss';
import { useSignOut } from '@/navigation/sign-out';

const service = testService();
registerSessionLossHandler();

beforeEach(() => {
  for (const level of ['error', 'info', 'warn'] as const) vi.spyOn(console, level).mockReturnValue();
  startRouter('/chat');
});

function useEverything() {
  return {
    auth: useAuthContext(),
    gateOpen: useLoginGate((gate) => gate.isOpen),
    redirectTo: useLoginGate((gate) => gate.redirectTo),
    shell: useNavigationContext(),
    credit: useCreditContext(),
    org: useOrgContext(),
    outreach: useOutreachContext(),
    signOut: useSignOut(),
    openMembership: useOpenMembershipCenter(),
    interface: useNavigationUIContext(),
  };
}
async function start() {
  const { result } = renderHook(useEverything, {
    wrapper: ({ children }) => (
      <AuthProvider>
        <ChatProvider>
          <SimpleAuthGuard requireAuth={false}>
            <BusinessAppProviders>{children}</BusinessAppProviders>
          </SimpleAuthGuard>
        </ChatProvider>
      </AuthProvider>
    ),
  });
  await waitFor(() => expect(result.current.auth.loading).toBe(false));
  return () => result.current;
}
type Now = Awaited<ReturnType<typeof start>>;

async function signIn(now: Now, phone: string) {
  const login = await loginWithOtp({ type: 'phone', phone: `+86${phone}`, token: '123456' });
  const data = convertSessionToAuthData(login.error === undefined ? login.data : null);
  await act(() => now().auth.setAuthData(data!));
  await waitFor(() => expect(now().shell).toMatchObject({ chatListLoaded: true, chatListLoading: false }));
}

it("a guest's text is kept after signing in; the next user sees no data of the previous one", async () => {
  const now = await start();
  expect(service.requests).toEqual([]);
  act(() => now().shell.setChatInput('帮我找德国买家'));
  await signIn(now, '13800000001');
  expect(now().shell).toMatchObject({ chatInput: '帮我找德国买家', userInfo: { nickname: '林知远' } });
  const firstUsers = now().shell.conversations.filter((chat) => chat.id !== -1);
  act(() => now().shell.handlerSelectConversationById(105));

  await signIn(now, '13800000006');
  expect(now().shell).toMatchObject({ chatInput: '', selectedConversationId: -1 });
  expect(now().shell.conversations.map((chat) => chat.name)).toContain('团队本周线索汇总');
  for (const chat of firstUsers) expect(now().shell.conversations).not.toContainEqual(chat);
});

it('a lost session only opens the sign-in dialog; the same user continues where they left off', async () => {
  const now = await start();
  await signIn(now, '13800000001');
  act(() => {
    now().shell.handlerSelectConversationById(105);
    now().shell.setChatInput('还没写完');
  });
  service.faults.add({ path: '/users/:id/points', status: 401, times: 1 });
  await act(() => now().credit.refreshCredit());
  expect(now()).toMatchObject({ gateOpen: true, auth: { isAuthenticated: false } });
  expect(now().shell).toMatchObject({ selectedConversationId: 105, chatInput: '还没写完' });
  await signIn(now, '13800000001');
  expect(now().shell).toMatchObject({ selectedConversationId: 105, chatInput: '还没写完' });
});

it('a dismissed sign-in dialog is not reopened by background requests until the next user input', async () => {
  const now = await start();
  await signIn(now, '13800000001');
  service.faults.add({ path: '/chats', status: 401, times: 1 });
  await act(() => apiCall('/chats'));
  expect(now().gateOpen).toBe(true);
  act(declineLogin);
  await act(() => apiCall('/chats'));
  expect(now().gateOpen).toBe(false);
  fireEvent.click(document.body);
  await act(() => apiCall('/chats'));
  expect(now().gateOpen).toBe(true);
});

it('a session lost right after signing in opens the dialog without further input', async () => {
  const now = await start();
  act(() => openLoginGate());
  await signIn(now, '13800000001');
  act(closeLoginGate);
  service.faults.add({ path: '/chats', status: 401, times: 1 });
  await act(() => apiCall('/chats'));
  expect(now().gateOpen).toBe(true);
});

it.each(['/sharing', '/terms'])(
  'a session lost on the public page %s does not open the sign-in dialog',
  async (address) => {
    service.signIn('complete');
    startRouter(address);
    const now = await start();
    service.faults.add({ path: '/chats', status: 401 });
    await act(() => apiCall('/chats'));
    expect(now()).toMatchObject({ gateOpen: false, auth: { isAuthenticated: false } });
    expect(localStorage.getItem('sw.auth.access_token')).toBeNull();
  },
);

it('signing out sends the event first, clears all stores and opens the chat', async () => {
  service.signIn('complete');
  startRouter('/customer');
  const now = await start();
  await waitFor(() => expect(now().shell.conversations).toHaveLength(31));
  let tokenAtLogout: string | null = null;
  window.addEventListener('UzoLogout', () => (tokenAtLogout = localStorage.getItem('sw.auth.access_token')), {
    once: true,
  });
  const entries = window.history.length;
  await act(() => now().signOut());
  expect(tokenAtLogout).toBeTruthy();
  expect(now().auth.authData).toBeNull();
  expect(now().shell).toMatchObject({ userInfo: null, selectedConversationId: -1 });
  expect(now().shell.conversations).toHaveLength(1);
  expect(now().credit).toMatchObject({ account: null, notifyMessages: [] });
  expect([window.location.hash, window.history.length]).toEqual(['#/chat', entries]);
  expect(now().redirectTo).toBeUndefined();
});

it('reads points, members and assistants, and keeps them when a reload fails', async () => {
  service.signIn('admin');
  const now = await start();
  await waitFor(() => expect(now().org.members.length).toBeGreaterThan(2));
  await waitFor(() => expect(now().outreach.agents.map((agent) => agent.name)).toEqual(['Iris', 'Nico']));
  await waitFor(() => expect(now().credit).toMatchObject({ credit: 6000, memberType: 'premium' }));
  const members = now().org.members;
  const removeFault = service.faults.add({ path: '/*', offline: true });
  await act(async () => {
    emitCrossPlatformEvent('credit_done');
    await Promise.all([now().org.refreshMembers(), now().outreach.refreshAgents()]);
  });
  expect(now().org).toMatchObject({ members, membersFailed: true });
  expect(now()).toMatchObject({
    credit: { credit: 6000 },
    outreach: { agents: [{ name: 'Iris' }, { name: 'Nico' }] },
  });
  removeFault();
});

it('a points notice is shown until the service has deleted it', async () => {
  service.signIn('newcomer');
  const now = await start();
  await waitFor(() => expect(now().credit.notifyMessages).toHaveLength(1));
  const [message] = now().credit.notifyMessages;
  service.faults.add({ path: '/notify-messages/:id', status: 500, times: 1 });
  await act(async () => expect(await now().credit.readNotifyMessage(message!.id)).toBe(false));
  expect(now().credit.notifyMessages).toHaveLength(1);
  await act(async () => expect(await now().credit.readNotifyMessage(message!.id)).toBe(true));
  expect(now().credit.notifyMessages).toHaveLength(0);
});

it.each([
  ['admin', '/team/points'],
  ['quota', '/credit-detail'],
] as const)('%s opens the points of the organisation at %s', async (account, route) => {
  service.signIn(account);
  const now = await start();
  await waitFor(() => expect(now().shell.userInfo).not.toBeNull());
  act(() => now().openMembership());
  expect(window.location.hash).toBe(`#${route}`);
});

it("the desktop shows the web site's membership page with the current session", async () => {
  vi.spyOn(navigator, 'userAgent', 'get').mockReturnValue('Electron/45.0');
  service.signIn('complete');
  const now = await start();
  await waitFor(() => expect(now().shell.userInfo).not.toBeNull());
  act(() => now().openMembership());
  await waitFor(() => expect(now().interface.membershipWebPreviewUrl).toContain('/login#auth_data='));
  service.faults.add({ path: '/chats', status: 401, times: 1 });
  await act(() => apiCall('/chats'));
  act(() => now().interface.setMembershipWebPreviewUrl(null));
  await act(async () => now().openMembership());
  expect(now().interface.membershipWebPreviewUrl).toBeNull();
});
