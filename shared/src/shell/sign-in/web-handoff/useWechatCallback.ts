import { useEffect } from 'react';
import {
  isWechatBindWindow,
  parseWechatOAuthCallback,
  resolveWechatOAuthErrorMessage,
  setAuthSessionHydrating,
  verifyWechatOAuthState,
} from '@/core/auth';
import { openLoginGate } from '@/routing/login-gate';
import { withPreservedQueryParams } from '@/routing/web-path';
import { useLoginStore } from '../login-store';
import { STATE_MISMATCH } from '../wechat/state-mismatch';

/** Signs in with the code that WeChat's page has returned in the address. */
export function useWechatCallback(autoOpenLoginModal: boolean): void {
  const login = useLoginStore();
  useEffect(() => {
    const { pathname, search } = window.location;
    const { code, state, error, errorDescription } = parseWechatOAuthCallback(search);
    if ((!code && !error) || isWechatBindWindow()) return;
    window.history.replaceState(window.history.state, '', withPreservedQueryParams(pathname, search));
    const { setError, exchangeWechatCodeAndLogin } = login.getState();
    if (autoOpenLoginModal) openLoginGate();
    const isOurs = verifyWechatOAuthState(state);
    // Shows WeChat's text only in a response to our own request: any link could contain a text.
    if (error)
      setError(resolveWechatOAuthErrorMessage(error, isOurs ? errorDescription : null), 'otherMethods');
    else if (!code || !isOurs) setError(STATE_MISMATCH, 'otherMethods');
    else {
      setAuthSessionHydrating(true);
      void exchangeWechatCodeAndLogin(code).finally(() => setAuthSessionHydrating(false));
    }
  }, [login, autoOpenLoginModal]);
}
