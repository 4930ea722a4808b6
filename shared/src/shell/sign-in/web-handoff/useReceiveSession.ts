import { useCallback, useEffect, useRef, useState } from 'react';
import {
  refreshAuthDataIfExpiring,
  setAuthSessionHydrating,
  useAuthContext,
  useAuthStore,
  type AuthData,
} from '@/core/auth';
import { getHostBridge } from '@/platform/host-bridge';
import { isDesktopHost } from '@/platform/platform';
import { navigation, useCurrentRoutePath } from '@/routing/navigation';
import { useLoginContext, useLoginStore } from '../login-store';
import { clearArrivingSession, useArrivingSession } from './arriving-session';
import { parseAuthenticatedWebHash } from '@/navigation/authenticated-address';

/** The desktop client passes its own session to the pages that it embeds; they have no host bridge. */
const isEmbedded = (): boolean => isDesktopHost() && !getHostBridge();

/** Any address can contain any user id, so the service says whose session it is. */
async function withOwner(passed: AuthData): Promise<AuthData> {
  const session = (await refreshAuthDataIfExpiring(passed)) ?? passed;
  const { userOfToken } = await import('../store/provider-sign-in');
  return { ...session, userId: (await userOfToken(session.accessToken)).id };
}

/**
 * Stores the session from the address and opens the page that the address requests. If that fails, the user can
 * still reach that page by signing in, except in phone-wide windows, whose sign-in form is another page.
 */
export function useReceiveSession() {
  const fragment = useArrivingSession();
  const auth = useAuthStore();
  const login = useLoginStore();
  const isLoaded = useAuthContext((state) => !state.loading);
  const isSignedIn = useAuthContext((state) => state.isAuthenticated);
  const isLoggingIn = useLoginContext((state) => state.isLoggingIn);
  const [asksAbout, setAsksAbout] = useState<string | null>(null);
  const processed = useRef<string | null>(null);
  const [settled, setSettled] = useState<string | null>(null);

  const settle = useCallback((arrived: string) => {
    setAuthSessionHydrating(false);
    setAsksAbout(null);
    setSettled(arrived);
  }, []);
  const store = useCallback(
    async (arrived: string) => {
      const tokens = new URLSearchParams(arrived);
      const accessToken = tokens.get('access_token');
      const passedSession = parseAuthenticatedWebHash(arrived);
      try {
        if (passedSession) await auth.getState().setAuthData(await withOwner(passedSession.authData));
        else if (accessToken) {
          const refreshToken = tokens.get('refresh_token') ?? '';
          await login.getState().handleOAuthResult(accessToken, refreshToken, tokens.get('expires_at'));
        } else throw new Error('The address contains no valid session');
      } catch (error) {
        console.error('[LoginPage] Auth bridge handling error:', error);
        login.getState().setError('登录失败，请稍后重试', 'otherMethods');
      }
      settle(arrived);
    },
    [auth, login, settle],
  );

  useEffect(() => {
    // Effects can run again for the same fragment, but a session is processed only once.
    if (!fragment || !isLoaded || processed.current === fragment) return;
    processed.current = fragment;
    const { authData, isAuthenticated } = auth.getState();
    const arriving =
      parseAuthenticatedWebHash(fragment)?.authData.accessToken ??
      new URLSearchParams(fragment).get('access_token');
    const isCurrent = isAuthenticated && authData?.accessToken === arriving;
    // A stranger's link would otherwise make the user work, and ask questions, in the stranger's account.
    if (isCurrent || isEmbedded()) void store(fragment);
    else setAsksAbout(fragment);
  }, [auth, fragment, isLoaded, store]);

  const isSettled = fragment !== null && settled === fragment;
  useEffect(() => {
    if (!isSettled || !isSignedIn || isLoggingIn) return;
    const target = parseAuthenticatedWebHash(fragment)?.redirectPath ?? '/chat';
    navigation.navigate(target, { replace: true });
    clearArrivingSession();
  }, [fragment, isLoggingIn, isSettled, isSignedIn]);

  const path = useCurrentRoutePath();
  const [firstPath] = useState(path);
  useEffect(() => {
    // The user has followed a link, or opened the form of phone-wide windows.
    if (isSettled && path !== firstPath) clearArrivingSession();
  }, [firstPath, isSettled, path]);

  return {
    isBusy: fragment !== null && (!isSettled || isSignedIn),
    /** What the user must confirm before the session is stored. */
    question: asksAbout === null ? null : isSignedIn ? ('switch' as const) : ('signIn' as const),
    answer(isConfirmed: boolean) {
      if (!asksAbout) return;
      setAsksAbout(null);
      if (isConfirmed) void store(asksAbout);
      else settle(asksAbout);
    },
  };
}
