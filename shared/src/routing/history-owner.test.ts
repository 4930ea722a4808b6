import { beforeEach, expect, test, vi } from 'vitest';
import { createAuthStore, type AuthData } from '@/core/auth';
import { betweenSessions, endSession } from '@/core/session/current-session';
import { startRouter } from '@/testing/start-router';
import { protectHistory } from './history-owner';
import { navigation } from './navigation';

/** The addresses that screens have seen. */
let seen: string[];
const sessionOf = (userId: string) => ({ userId, accessToken: 'token' }) as AuthData;
const signIn = (auth: ReturnType<typeof createAuthStore>, userId: string | null) =>
  auth.setState({ authData: userId ? sessionOf(userId) : null, loading: false });
async function goBack(): Promise<void> {
  const arrival = new Promise((resolve) => window.addEventListener('popstate', resolve, { once: true }));
  window.history.back();
  await arrival;
}
let stop: () => void;
function loadPage() {
  const auth = createAuthStore();
  stop = protectHistory(auth);
  return auth;
}

beforeEach(() => {
  seen = [];
  const record = () => seen.push(window.location.hash);
  window.addEventListener('popstate', record);
  return () => {
    stop();
    window.removeEventListener('popstate', record);
  };
});

test.each([
  ['signs out', '/chat'],
  // The sign-in dialog is above the page, which stays open for whoever signs in.
  ['loses the session', '/customer'],
])('after a user %s, the next one is at %s and finds no earlier pages in the history', async (end, page) => {
  startRouter('/chat');
  const auth = loadPage();
  signIn(auth, 'first');
  navigation.navigate('/knowledge-base/search?q=secret');
  navigation.navigate('/customer');
  if (end === 'signs out') signIn(auth, null);
  signIn(auth, 'second');
  expect(navigation.getCurrentRoute()).toBe(page);
  navigation.navigate('/bgcheck');
  seen = [];
  await goBack();
  await goBack();
  expect(new Set(seen)).toEqual(new Set([`#${page}`, '#/chat']));
});

const PAGE = '#/outreach/detail?agentId=7';
test.each([
  ['a reload', PAGE, 'reload'],
  ['going back', '#/chat', 'back_forward'],
  ['a reload because another window has changed the user', '#/chat', 'reload'],
])("from one user's page, %s leads the next one to %s", async (reason, address, type) => {
  startRouter(PAGE);
  const before = loadPage();
  signIn(before, 'first');
  expect(window.location.hash).toBe(PAGE);
  if (reason.includes('window')) endSession();
  before.setState({ isAuthenticated: false });
  stop();
  await betweenSessions(async () => {});
  const load = vi.spyOn(performance, 'getEntriesByType');
  load.mockReturnValue([{ type } as PerformanceNavigationTiming]);
  const after = loadPage();
  load.mockRestore();
  after.setState({ authData: sessionOf('second') });
  after.setState({ loading: false });
  expect(window.location.hash).toBe(address);
});
