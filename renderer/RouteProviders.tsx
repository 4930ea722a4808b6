import type { ReactNode } from 'react';
import { LoginProvider } from '@/shell/sign-in/login-store';
import { BusinessAppProviders } from './BusinessAppProviders';
import { isLoginFlowRoute, needsBusinessProviders } from '@/shell/frame/business-routes';

/** The stores that a route needs: all, only the sign-in store, or none. */
export function RouteProviders({ routePath, children }: { routePath: string; children?: ReactNode }) {
  if (needsBusinessProviders(routePath)) return <BusinessAppProviders>{children}</BusinessAppProviders>;
  if (isLoginFlowRoute(routePath)) return <LoginProvider>{children}</LoginProvider>;
  return <>{children}</>;
}
