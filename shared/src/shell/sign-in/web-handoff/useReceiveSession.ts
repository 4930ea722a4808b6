import { useCallback, useEffect, useRef, useState } from 'react';
import { setAuthSessionHydrating, useAuthContext, useAuthStore } from '@/core/auth';
import { isPureWeb } from '@/platform/platform';
import { navigation, useCurrentRoutePath } from '@/routing/navigation';
import { useLoginContext, useLoginStore } from '../login-store';
import { endArrival, useArrivingSession } from './arriving-session';
import { parseAuthenticatedWebHash } from '@/navigation/authenticated-address';

/**
 * Stores the session that came with the address and goes on to the page it asks for. Where that fails the user stays
 * on the sign-in page and gets to the same page by signing in there.
 */
export function useReceiveSession() {
  const fragment = useArrivingSession();
  const auth = useAuthStore();
  const login = useLoginStore();
  const isLoaded = useAuthContext((state) => !state.loading);
  const isSignedIn = useAuthContext((state) => state.isAuthenticated);
  const isLoggingIn = useLoginContext((state) => state.isLoggingIn);
  const [asksAbout, setAsksAbout] = useState<string | null>(null);
  const taken = useRef<string | null>(null);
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
      const handOff = parseAuthenticatedWebHash(arrived);
      try {
        if (handOff) await auth.getState().setAuthData(handOff.authData);
        else if (accessToken) {
          const refreshToken = tokens.get('refresh_token') ?? '';
          await login.getState().handleOAuthResult(accessToken, refreshToken, tokens.get('expires_at'));
        } else throw new Error('The address carries no usable session');
      } catch (failure) {
        console.error('[LoginPage] Auth bridge handling error:', failure);
        login.getState().setError('登录失败，请稍后重试', 'otherWays');
      }
      settle(arrived);
    },
    [auth, login, settle],
  );

  useEffect(() => {
    // Effects run again when a page was hidden for a moment; a session is taken once.
    if (!fragment || !isLoaded || taken.current === fragment) return;
    taken.current = fragment;
    const { authData, isAuthenticated } = auth.getState();
    // Whom the address names proves nothing: only the very session that is in force replaces nobody.
    const arriving =
      parseAuthenticatedWebHash(fragment)?.authData.accessToken ??
      new URLSearchParams(fragment).get('access_token');
    const replaces = isAuthenticated && authData?.accessToken !== arriving;
    // In the desktop window it is the client itself that hands its session on.
    if (replaces && isPureWeb()) setAsksAbout(fragment);
    else void store(fragment);
  }, [auth, fragment, isLoaded, store]);

  const isSettled = fragment !== null && settled === fragment;
  useEffect(() => {
    if (!isSettled || !isSignedIn || isLoggingIn) return;
    const target = parseAuthenticatedWebHash(fragment)?.redirectPath ?? '/chat';
    navigation.navigate(target, { replace: true });
    endArrival();
  }, [fragment, isLoggingIn, isSettled, isSignedIn]);

  const path = useCurrentRoutePath();
  const [firstPath] = useState(path);
  useEffect(() => {
    // A link of the sign-in page leads away from it.
    if (isSettled && path !== firstPath) endArrival();
  }, [firstPath, isSettled, path]);

  return {
    isBusy: fragment !== null && !isSettled,
    asksToReplace: asksAbout !== null,
    answer(replace: boolean) {
      if (!asksAbout) return;
      setAsksAbout(null);
      if (replace) void store(asksAbout);
      else settle(asksAbout);
    },
  };
}
