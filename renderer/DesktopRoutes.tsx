import { Suspense, useEffect } from 'react';
import { useAuthContext } from '@/core/auth';
import { SimpleAuthGuard } from '@/routing/auth-guard';
import { openLoginGate } from '@/routing/login-gate';
import { navigation, useCurrentRoutePath } from '@/routing/navigation';
import { routeOf, type RouteEntry } from '@/routing/router';
import { normalizeWebRoutePath } from '@/routing/web-path';
import { BusinessRouteLayout } from '@/shell/frame/BusinessRouteLayout';
import { needsBusinessProviders } from '@/shell/frame/business-routes';
import { redirectOf } from './redirect-of';
import { RouteProviders } from './RouteProviders';
import { useArrivingSession } from '@/shell/sign-in/web-handoff/arriving-session';
import { Platform } from '@/platform/platform';
import { LoadingArea } from '@/platform/loading-area';
import { ScreenErrorBoundary } from './ScreenErrorBoundary';

/** The route of an address, except for the sign-in page, which addresses cannot open. */
function findRoute(path: string): RouteEntry | undefined {
  const route = routeOf(path);
  return route?.path === '/login' ? undefined : route;
}

function RoutePage({ route, path }: { route: RouteEntry; path: string }) {
  const Screen = route.component;
  // Suspense is inside the layout, so that loading a screen does not unmount the stores.
  const screen = (
    <ScreenErrorBoundary route={path}>
      <Suspense fallback={<LoadingArea />}>
        <Screen />
      </Suspense>
    </ScreenErrorBoundary>
  );
  return needsBusinessProviders(route.path) && Platform.OS === 'web' ? (
    <BusinessRouteLayout routePath={route.path}>{screen}</BusinessRouteLayout>
  ) : (
    screen
  );
}

/**
 * Renders the screen of the current address. Guard, stores, layout and screen keep their position in the
 * tree, so that they stay mounted between screens.
 */
export function DesktopRoutes() {
  const current = normalizeWebRoutePath(useCurrentRoutePath());
  // The sign-in page is only used to receive a session passed in the address. Otherwise "/login" leads to the chat, where
  // the sign-in dialog opens.
  const hasPassedSession = useArrivingSession() !== null;
  const isAuthenticated = useAuthContext((state) => state.isAuthenticated);
  const loading = useAuthContext((state) => state.loading);
  const redirect = hasPassedSession ? null : redirectOf(current);
  const route = hasPassedSession ? routeOf('/login') : redirect ? undefined : findRoute(current);

  // Opens the sign-in dialog again when the user returns from the terms to the sign-in address.
  const isSigningIn = current === '/login' && !isAuthenticated && !loading;
  useEffect(() => {
    if (redirect) {
      navigation.navigate(redirect, { replace: true });
      if (isSigningIn) openLoginGate();
    } else if (!route) navigation.navigate('/404', { replace: true });
  }, [redirect, route, isSigningIn]);

  if (!route) return <LoadingArea />;
  return (
    <ScreenErrorBoundary route={current}>
      <SimpleAuthGuard requireAuth={route.requiresAuth} isAuthenticated={isAuthenticated} loading={loading}>
        <RouteProviders routePath={route.path}>
          <RoutePage route={route} path={current} />
        </RouteProviders>
      </SimpleAuthGuard>
    </ScreenErrorBoundary>
  );
}
