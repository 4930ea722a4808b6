import { createSimpleRouter } from '@/routing/router';
import { createSimpleDesktopAdapter } from '@/routing/web-adapter';
import { createSimpleDesktopRouteConfig } from '../../../renderer/route-table';

/** Starts the client's router at a route, or at an address with other parts. */
export function startRouter(address: string): void {
  createSimpleRouter(createSimpleDesktopRouteConfig()).setAdapter(createSimpleDesktopAdapter());
  window.history.replaceState(null, '', address.includes('#') ? address : `#${address}`);
}
