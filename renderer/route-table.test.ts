import { expect, test } from 'vitest';
import { createSharedRouteConfig, ROUTE_NAMES } from './route-table';

test('route names are derived from their keys; two routes have a path parameter', () => {
  const routes = createSharedRouteConfig();
  const pathOf = (name: string | undefined) => routes.find((route) => route.name === name)?.path;
  expect(new Set(routes.map(({ name }) => name)).size).toBe(routes.length);
  expect(pathOf(ROUTE_NAMES['OTP_CODE'])).toBe('/otp-code');
  expect(pathOf('Chat')).toBe('/chat/:chatId?');
  expect(pathOf('KnowledgeBaseReport')).toBe('/knowledge-base/files/report/:fileId');
});
