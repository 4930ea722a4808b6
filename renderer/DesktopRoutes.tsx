import { Suspense, useEffect, useState } from 'react';
import { useAuthContext } from '@/core/auth';
import { SimpleAuthGuard } from '@/routing/auth-guard';
import { navigation, useCurrentRoutePath } from '@/routing/navigation';
import { getGlobalRouter, routeOf, type RouteEntry } from '@/routing/router';
import { getRawPathFromWindow, normalizeWebRoutePath, queryOf } from '@/routing/web-path';
import { createSimpleDesktopAdapter } from '@/routing/web-adapter';
import { BusinessRouteLayout } from '@/shell/frame/BusinessRouteLayout';
import { needsBusinessProviders } from '@/shell/frame/business-routes';
import { RouteProviders } from './RouteProviders';
import { useArrivingSession } from '@/shell/sign-in/web-handoff/arriving-session';
import { Platform } from '@/platform/platform';
import { ScreenErrorBoundary } from './ScreenErrorBoundary';
import styles from './app.module.css';

const Loading = () => <div className={styles.centre}>加载中...</div>;

/** Where an address leads that has no screen of its own: a replacement, or nothing to replace. */
function redirectOf(path: string): string | null {
  const query = queryOf(getRawPathFromWindow());
  if (path === '/login') return query ? `/chat?${query}` : '/chat';
  if (path === '/' || path === '') return '/chat';
  return null;
}

function findRoute(path: string): RouteEntry | undefined {
  const route = routeOf(path);
  return route?.path === '/login' ? undefined : route;
}

function RoutePage({ route, path }: { route: RouteEntry; path: string }) {
  const Screen = route.component;
  // Suspense stands inside the layout: a screen that still loads never takes the stores down with it.
  const screen = (
    <ScreenErrorBoundary route={path}>
      <Suspense fallback={<Loading />}>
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

/** Draws the screen of the current address: guard, stores, layout, screen, always in the same places. */
export function DesktopRoutes() {
  const [ready, setReady] = useState(false);
  const current = normalizeWebRoutePath(useCurrentRoutePath());
  // A session that comes with the address is the one thing the sign-in page is for here.
  const isArriving = useArrivingSession() !== null;
  const isAuthenticated = useAuthContext((state) => state.isAuthenticated);
  const loading = useAuthContext((state) => state.loading);
  const redirect = isArriving ? null : redirectOf(current);
  const route = isArriving ? routeOf('/login') : redirect ? undefined : findRoute(current);

  useEffect(() => {
    const router = getGlobalRouter();
    router?.setAdapter(createSimpleDesktopAdapter());
    // The first screen is drawn whole, without a passing sign that it loads.
    const first = router?.getRouteConfig(redirectOf(router.getCurrentRoute()) ?? router.getCurrentRoute());
    const loaded = first?.preload?.() ?? Promise.resolve();
    loaded.then(
      () => setReady(true),
      () => setReady(true),
    );
  }, []);
  useEffect(() => {
    if (!ready) return;
    if (redirect) navigation.navigate(redirect, { replace: true });
    else if (!route) navigation.navigate('/404', { replace: true });
  }, [ready, redirect, route]);

  if (!ready || !route) return <Loading />;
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
