import { NAVIGATION_ROUTES as ROUTES } from '@/routing/paths';
import { routeOf } from '@/routing/router';

/** Routes without a screen yet. */
const SIDEBAR_WITHOUT_SCREEN: readonly string[] = [ROUTES.OPS, ROUTES.DASHBOARD];

export const usesSidebarFrame = (path: string): boolean =>
  routeOf(path)?.frame === 'sidebar' || SIDEBAR_WITHOUT_SCREEN.includes(path);
