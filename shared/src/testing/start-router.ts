import { createSimpleRouter } from '@/routing/router';
import { createSimpleDesktopAdapter } from '@/routing/web-adapter';
import { createSimpleDesktopRouteConfig } from '../../../renderer/route-table';

/** The client's router at the given route, or at an address that has more than one. */
export function startRouter(address: string): void {
  createSimpleRouter(createSimpleDesktopRouteConfig()).setAdapter(createSimpleDesktopAdapter());
  window.history.replaceState(null, '', address.includes('#') ? address : `#${address}`);
}
