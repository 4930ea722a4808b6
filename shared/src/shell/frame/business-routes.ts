import { NAVIGATION_ROUTES as ROUTES } from '@/routing/paths';
import { routeOf } from '@/routing/router';

/** Steps of the sign-in that have an address but no screen. */
const STEPS_WITHOUT_SCREEN: readonly string[] = [ROUTES.INVITATION_CODE, ROUTES.REGISTER];

/** Whether the page gets the business stores and the application frame. */
export const needsBusinessProviders = (path: string): boolean => routeOf(path)?.stores === 'business';
export const isLoginFlowRoute = (path: string): boolean =>
  routeOf(path)?.stores === 'sign-in' || STEPS_WITHOUT_SCREEN.includes(path);
