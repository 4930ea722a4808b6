import { CHAT_ROUTE_PATTERN } from '@/routing/paths';
import { createSimpleRouter } from '@/routing/router';
import { createSimpleDesktopAdapter } from '@/routing/web-adapter';

const Screen = () => null;
const route = (path: string, requiresAuth = false) => ({
  name: path,
  path,
  component: Screen,
  requiresAuth,
  title: '',
});

/** A router with the shell's most visited addresses, at the given one. */
export function startRouter(address: string): void {
  createSimpleRouter({
    routes: [
      route(CHAT_ROUTE_PATTERN),
      route('/sharing'),
      ...['/customer', '/team/points', '/credit-detail'].map((path) => route(path, true)),
    ],
  }).setAdapter(createSimpleDesktopAdapter());
  window.history.replaceState(null, '', `#${address}`);
}
