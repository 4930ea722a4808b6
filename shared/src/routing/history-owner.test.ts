import { beforeEach, expect, test } from 'vitest';
import { createAuthStore, type AuthData } from '@/core/auth';
import { startRouter } from '@/testing/start-router';
import { protectHistory } from './history-owner';
import { navigation } from './navigation';

/** The addresses that screens have seen. */
let seen: string[];
const signIn = (auth: ReturnType<typeof createAuthStore>, userId: string | null) =>
  auth.setState({ authData: userId ? ({ userId, accessToken: 'token' } as AuthData) : null });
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
  sessionStorage.clear();
  seen = [];
  const record = () => seen.push(window.location.hash);
  window.addEventListener('popstate', record);
  return () => {
    stop();
    window.removeEventListener('popstate', record);
  };
});

test.each(['signs out', 'loses the session'])(
  'after a user %s, the next one finds none of his pages in the history',
  async (end) => {
    startRouter('/chat');
    const auth = loadPage();
    signIn(auth, 'first');
    navigation.navigate('/knowledge-base/search?q=secret');
    navigation.navigate('/customer');
    if (end === 'signs out') signIn(auth, null);
    signIn(auth, 'second');
    expect(navigation.getCurrentRoute()).toBe('/chat');
    navigation.navigate('/bgcheck');
    seen = [];
    await goBack();
    await goBack();
    expect(new Set(seen)).toEqual(new Set(['#/chat']));
  },
);

test('a page stays open when a guest signs in, and when he signs in again after a reload', async () => {
  startRouter('/outreach/detail?agentId=7');
  signIn(loadPage(), 'first');
  expect(window.location.hash).toBe('#/outreach/detail?agentId=7');
  stop();
  signIn(loadPage(), 'first');
  expect(window.location.hash).toBe('#/outreach/detail?agentId=7');
  stop();
  signIn(loadPage(), 'second');
  expect(window.location.hash).toBe('#/chat');
});
