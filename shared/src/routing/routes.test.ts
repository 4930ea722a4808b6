import { afterEach, beforeEach, describe, expect, test } from 'vitest';
import {
  buildChatRoute,
  isChatPath,
  normalizeChatId,
  parseChatIdFromPath,
  readChatIdFromWindow,
} from './chat-link';
import { CHAT_ROUTE_PATTERN } from './paths';
import { createSimpleRouter, type RouteEntry, type SimpleRouter } from './router';
import { SimpleWebAdapter } from './web-adapter';
import { parseWebHashRoute, routePathMatches } from './web-path';

const entry = (name: string, path: string, requiresAuth = false): RouteEntry => ({
  name,
  path,
  requiresAuth,
  title: name,
  component: () => null,
  stores: 'none',
  frame: 'window',
});
const address = (url: string) => window.history.replaceState(null, '', url);

let router: SimpleRouter;
beforeEach(() => {
  address('/#/chat');
  router = createSimpleRouter({
    routes: [entry('Chat', CHAT_ROUTE_PATTERN), entry('Customer', '/customer', true)],
    initialRoute: '/chat',
  });
  router.setAdapter(new SimpleWebAdapter());
});
afterEach(() => address('/'));

test.each([
  [' 12 ', '12'],
  ['012', '12'],
  [0, null],
  [-3, null],
  ['1.5', null],
  ['12a', null],
  ['9007199254740993', null],
])('chat id %s reads as %s', (given, expected) => expect(normalizeChatId(given)).toBe(expected));

test('chat addresses', () => {
  expect(buildChatRoute('x')).toBe('/chat');
  expect(parseChatIdFromPath('/chat/12/')).toBe('12');
  expect(parseChatIdFromPath('/chat/12/x')).toBeNull();
  expect(isChatPath('/chat/abc')).toBe(true);
  address('/?chatId=9#/chat');
  expect(readChatIdFromWindow()).toBe('9');
});

test('patterns match whole paths', () => {
  expect(routePathMatches(CHAT_ROUTE_PATTERN, '/chat')).toBe(true);
  expect(routePathMatches(CHAT_ROUTE_PATTERN, '/chat/12')).toBe(true);
  expect(routePathMatches(CHAT_ROUTE_PATTERN, '/chat/12/x')).toBe(false);
  expect(routePathMatches('/', '/chat')).toBe(false);
});

describe('navigating', () => {
  test("keeps the address's dialog and invitation parameters", () => {
    address('/?sId=A1#/chat?modal=credit');
    router.navigate('/customer?tab=a%20b');
    expect(window.location.hash).toBe('#/customer?tab=a%20b&modal=credit&sId=A1');
    expect(router.getCurrentRoute()).toBe('/customer');
    router.navigate('/customer?modal=invitation');
    expect(window.location.hash).toBe('#/customer?modal=invitation&sId=A1');
  });

  test.each([
    ['Customer', '/customer'],
    ['Chat', '/chat'],
  ])('opens the route named %s', (name, path) => {
    router.navigate(name);
    expect(window.location.hash).toBe(`#${path}`);
    expect(router.isCurrentRoute(name)).toBe(true);
  });

  test.each(['/customer?tab=a', '/#/customer?tab=a'])(
    'adds no history entry for the page that is already open: %s',
    (url) => {
      window.history.replaceState({ steps: 1 }, '', url);
      const { length } = window.history;
      router.navigate('/customer?tab=a');
      expect([window.history.length, window.history.state]).toEqual([length, { steps: 1 }]);
      router.navigate('/customer?tab=b');
      expect([window.history.length, window.history.state]).toEqual([length + 1, null]);
    },
  );

  test('ignores unknown paths', () => {
    router.navigate('/register');
    expect(window.location.hash).toBe('#/chat');
  });

  test('finds the route of a chat address, which is not an exact key', () => {
    expect(router.getRouteConfig('/chat/7?x=1')?.name).toBe('Chat');
    expect(router.getRouteConfig('/customer/')?.name).toBe('Customer');
    expect(router.hasRoute('/chat/7')).toBe(false);
    router.navigate('/chat/7');
    expect(router.isCurrentRoute('/chat')).toBe(true);
  });

  test('navigates after going back to a page from before a reload', async () => {
    window.history.pushState(null, '', '/#/customer');
    const arrived = new Promise((resolve) => window.addEventListener('popstate', resolve, { once: true }));
    router.goBack();
    await arrived;
    router.navigate('/customer', { replace: true });
    expect(window.location.hash).toBe('#/customer');
  });

  test('removes a drive letter from the fragment', () => {
    address('/#/C:/chat');
    expect(parseWebHashRoute()).toBe('/chat');
  });
});
