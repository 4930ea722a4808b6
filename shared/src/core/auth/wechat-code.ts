import { isDesktopHost } from '@/platform/platform';
import { BIND_WINDOW, parseWechatOAuthCallback, verifyWechatOAuthState } from './wechat-authorization';

/** The authorisation code from WeChat, or why there is none. */
export type WechatCodeResult = { code: string } | WechatCodeFailure;
export interface WechatCodeFailure {
  code: null;
  reason: 'cancelled' | 'refused' | 'missing_code' | 'invalid_state' | 'popup_blocked' | 'window_failed';
  /** WeChat's text about a refusal. */
  description?: string | null;
}

const POPUP_POLL_INTERVAL_MS = 600;

const failed = (reason: WechatCodeFailure['reason']): WechatCodeFailure => ({ code: null, reason });

type Callback = ReturnType<typeof parseWechatOAuthCallback>;
function readCallback({ code, state, error, errorDescription }: Callback): WechatCodeResult {
  if (error === 'access_denied') return failed('cancelled');
  if (error) return { ...failed('refused'), description: errorDescription };
  if (!code) return failed('missing_code');
  return verifyWechatOAuthState(state) ? { code } : failed('invalid_state');
}

/** Requests the code in the host's sign-in window. */
export async function requestWechatCodeFromHost(
  address: string,
  redirect: string,
): Promise<WechatCodeResult> {
  if (!window.hostBridge) throw new Error('The host bridge is missing');
  const reply = await window.hostBridge.invoke('create-oauth-window', address, redirect);
  if (!reply.success) {
    if (reply.error === 'user_cancelled') return failed('cancelled');
    console.error('The sign-in window has failed:', reply.error);
    return failed('window_failed');
  }
  return reply.data && 'code' in reply.data ? readCallback(reply.data) : failed('missing_code');
}

/** Returns the pop-up's query once it is back on this site; on other sites it cannot be read. */
function readPopupQuery(popup: Window): string | null {
  try {
    return popup.location.origin === window.location.origin ? popup.location.search : null;
  } catch {
    return null;
  }
}

/** Requests the code in a browser pop-up, which is polled until it returns or closes. */
function requestWechatCodeFromPopup(address: string): Promise<WechatCodeResult> {
  const popup = window.open(address, BIND_WINDOW, 'width=500,height=700');
  if (!popup) return Promise.resolve(failed('popup_blocked'));
  return new Promise((resolve) => {
    const finish = (result: WechatCodeResult) => {
      clearInterval(timer);
      if (!popup.closed) popup.close();
      resolve(result);
    };
    const timer = setInterval(() => {
      if (popup.closed) return finish(failed('cancelled'));
      const callback = parseWechatOAuthCallback(readPopupQuery(popup) ?? '');
      if (callback.error || callback.code) finish(readCallback(callback));
    }, POPUP_POLL_INTERVAL_MS);
  });
}

export const requestWechatCode = (address: string, redirect: string): Promise<WechatCodeResult> =>
  isDesktopHost() ? requestWechatCodeFromHost(address, redirect) : requestWechatCodeFromPopup(address);
