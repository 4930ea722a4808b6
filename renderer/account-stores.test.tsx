/*
 * Runs the account stores together against a test service, through sign-in, session loss, sign-out
 * and failed reloads. Each test calls start, which renders one hook that reads all the contexts
 * under test, and then acts on the stores through its results. Sessions come either from signIn,
 * which goes through the login calls while the client is running, or from service.signIn before
 * rendering. Faults added to the service make chosen requests fail.
 */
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
  // Tests that need another address call startRouter again before start.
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
  // ChatProvider is outside BusinessAppProviders, as in the client, so it is not recreated with
  // the account stores when the user changes.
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
  // Returns a function because each render replaces result.current; a stored value would show the
  // state of an old render.
  return () => result.current;
}
type Now = Awaited<ReturnType<typeof start>>;

async function signIn(now: Now, phone: string) {
  const login = await loginWithOtp({ type: 'phone', phone: `+86${phone}`, token: '123456' });
  const data = convertSessionToAuthData(login.error === undefined ? login.data : null);
  await act(() => now().auth.setAuthData(data!));
  // Waits for both flags, so that a test does not compare conversations while the list is still
  // being read.
  await waitFor(() => expect(now().shell).toMatchObject({ chatListLoaded: true, chatListLoading: false }));
}

it("a guest's text is kept after signing in; the next user sees no data of the previous one", async () => {
  const current = await start();
  // A guest causes no requests while the stores start.
  expect(service.requests).toEqual([]);
  act(() => current().shell.setChatInput('帮我找德国买家'));
  await signIn(current, '13800000001');
  expect(current().shell).toMatchObject({ chatInput: '帮我找德国买家', userInfo: { nickname: '林知远' } });
  // The entry with id -1 is left out of the comparison; the selection also falls back to this id
  // when the user changes.
  const firstUsers = current().shell.conversations.filter((chat) => chat.id !== -1);
  // Selects a conversation of the first user, so that the return to -1 below shows a real reset.
  act(() => current().shell.handlerSelectConversationById(105));

  await signIn(current, '13800000006');
  expect(current().shell).toMatchObject({ chatInput: '', selectedConversationId: -1 });
  expect(current().shell.conversations.map((chat) => chat.name)).toContain('团队本周线索汇总');
  for (const chat of firstUsers) expect(current().shell.conversations).not.toContainEqual(chat);
});

it('a lost session only opens the sign-in dialog; the same user continues where they left off', async () => {
  const current = await start();
  await signIn(current, '13800000001');
  act(() => {
    current().shell.handlerSelectConversationById(105);
    current().shell.setChatInput('还没写完');
  });
  // The fault answers one request with 401, so it cannot disturb the later sign-in.
  service.faults.add({ path: '/users/:id/points', status: 401, times: 1 });
  await act(() => current().credit.refreshCredit());
  expect(current()).toMatchObject({ gateOpen: true, auth: { isAuthenticated: false } });
  expect(current().shell).toMatchObject({ selectedConversationId: 105, chatInput: '还没写完' });
  // The number is the same as before, so selection 105 and the unfinished text remain. In the test
  // above, a different number resets both.
  await signIn(current, '13800000001');
  expect(current().shell).toMatchObject({ selectedConversationId: 105, chatInput: '还没写完' });
});

it('a dismissed sign-in dialog is not reopened by background requests until the next user input', async () => {
  const current = await start();
  await signIn(current, '13800000001');
  // Only the first call meets this fault; the two later calls run after the session has been lost.
  service.faults.add({ path: '/chats', status: 401, times: 1 });
  await act(() => apiCall('/chats'));
  expect(current().gateOpen).toBe(true);
  // Declining keeps the dialog closed during the next call. The click on the body below counts as
  // user input and lifts that block.
  act(declineLogin);
  await act(() => apiCall('/chats'));
  expect(current().gateOpen).toBe(false);
  fireEvent.click(document.body);
  await act(() => apiCall('/chats'));
  expect(current().gateOpen).toBe(true);
});

it('a session lost right after signing in opens the dialog without further input', async () => {
  const current = await start();
  act(() => openLoginGate());
  await signIn(current, '13800000001');
  // Closing the dialog after a successful sign-in is not declining it, so the next 401 opens it
  // again without a click in between.
  act(closeLoginGate);
  service.faults.add({ path: '/chats', status: 401, times: 1 });
  await act(() => apiCall('/chats'));
  expect(current().gateOpen).toBe(true);
});

it.each(['/sharing', '/terms'])(
  'a session lost on the public page %s does not open the sign-in dialog',
  async (address) => {
    // The session must be in place before start, so that the client begins signed in and has one
    // to lose.
    service.signIn('complete');
    startRouter(address);
    const current = await start();
    service.faults.add({ path: '/chats', status: 401 });
    await act(() => apiCall('/chats'));
    expect(current()).toMatchObject({ gateOpen: false, auth: { isAuthenticated: false } });
    // The dialog stays closed, but the session is still discarded: its token is gone from storage.
    expect(localStorage.getItem('sw.auth.access_token')).toBeNull();
  },
);

it('signing out sends the event first, clears all stores and opens the chat', async () => {
  service.signIn('complete');
  startRouter('/customer');
  const current = await start();
  // Waits for all 31 entries, so that the single one left after signing out shows that the list
  // was cleared.
  await waitFor(() => expect(current().shell.conversations).toHaveLength(31));
  let tokenAtLogout: string | null = null;
  // Reads the token at the moment of the event. A value here means that listeners can still use
  // the session, because storage is cleared only afterwards.
  window.addEventListener('UzoLogout', () => (tokenAtLogout = localStorage.getItem('sw.auth.access_token')), {
    once: true,
  });
  const entries = window.history.length;
  await act(() => current().signOut());
  expect(tokenAtLogout).toBeTruthy();
  expect(current().auth.authData).toBeNull();
  expect(current().shell).toMatchObject({ userInfo: null, selectedConversationId: -1 });
  expect(current().shell.conversations).toHaveLength(1);
  expect(current().credit).toMatchObject({ account: null, notifyMessages: [] });
  // An unchanged history length shows that "#/chat" replaced the address of the customer page
  // instead of adding an entry.
  expect([window.location.hash, window.history.length]).toEqual(['#/chat', entries]);
  // No return address is left behind that could lead the next sign-in back to the customer page.
  expect(current().redirectTo).toBeUndefined();
});

it('reads points, members and assistants, and keeps them when a reload fails', async () => {
  service.signIn('admin');
  const current = await start();
  await waitFor(() => expect(current().org.members.length).toBeGreaterThan(2));
  await waitFor(() => expect(current().outreach.agents.map((agent) => agent.name)).toEqual(['Iris', 'Nico']));
  await waitFor(() => expect(current().credit).toMatchObject({ credit: 6000, memberType: 'premium' }));
  const members = current().org.members;
  // The fault starts only after the first values have arrived, so there is something to keep when
  // the reloads fail.
  const removeFault = service.faults.add({ path: '/*', offline: true });
  await act(async () => {
    // Credit is prompted by an event here, while members and assistants are reloaded by direct
    // calls.
    emitCrossPlatformEvent('credit_done');
    await Promise.all([current().org.refreshMembers(), current().outreach.refreshAgents()]);
  });
  // The old members stay beside the failure flag, so a failed reload can be told from an empty
  // team.
  expect(current().org).toMatchObject({ members, membersFailed: true });
  expect(current()).toMatchObject({
    credit: { credit: 6000 },
    outreach: { agents: [{ name: 'Iris' }, { name: 'Nico' }] },
  });
  removeFault();
});

it('a points notice is shown until the service has deleted it', async () => {
  service.signIn('newcomer');
  const current = await start();
  await waitFor(() => expect(current().credit.notifyMessages).toHaveLength(1));
  const [message] = current().credit.notifyMessages;
  // Only the first deletion fails: it returns false and leaves one message. The second returns
  // true and leaves none.
  service.faults.add({ path: '/notify-messages/:id', status: 500, times: 1 });
  await act(async () => expect(await current().credit.readNotifyMessage(message!.id)).toBe(false));
  expect(current().credit.notifyMessages).toHaveLength(1);
  await act(async () => expect(await current().credit.readNotifyMessage(message!.id)).toBe(true));
  expect(current().credit.notifyMessages).toHaveLength(0);
});

it.each([
  ['admin', '/team/points'],
  ['quota', '/credit-detail'],
] as const)('%s opens the points of the organisation at %s', async (account, route) => {
  service.signIn(account);
  const current = await start();
  await waitFor(() => expect(current().shell.userInfo).not.toBeNull());
  // Both accounts make the same call; the loaded user decides which address opens.
  act(() => current().openMembership());
  expect(window.location.hash).toBe(`#${route}`);
});

it("the desktop shows the web site's membership page with the current session", async () => {
  // Set before start, so that the stores already see an Electron user agent when they first
  // render.
  vi.spyOn(navigator, 'userAgent', 'get').mockReturnValue('Electron/45.0');
  service.signIn('complete');
  const current = await start();
  await waitFor(() => expect(current().shell.userInfo).not.toBeNull());
  act(() => current().openMembership());
  // The session data follows the "#", a part of the address that browsers do not send to the
  // server.
  await waitFor(() => expect(current().interface.membershipWebPreviewUrl).toContain('/login#auth_data='));
  service.faults.add({ path: '/chats', status: 401, times: 1 });
  await act(() => apiCall('/chats'));
  // Clears the earlier address first; otherwise the last check could not tell whether the second
  // call had set one. With the session lost, it stays null.
  act(() => current().interface.setMembershipWebPreviewUrl(null));
  await act(async () => current().openMembership());
  expect(current().interface.membershipWebPreviewUrl).toBeNull();
});
