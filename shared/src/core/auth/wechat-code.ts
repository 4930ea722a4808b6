import { isDesktopHost } from '@/platform/platform';
import { BIND_WINDOW, parseWechatOAuthCallback, verifyWechatOAuthState } from './wechat-authorization';

/** The result of requesting an authorisation code from WeChat. */
export interface WechatCodeResult {
  code: string | null;
  error: string | null;
  errorDescription: string | null;
  cancelled: boolean;
  /** The host's window failed, not WeChat. */
  refusedByHost?: true;
}

const POPUP_POLL_INTERVAL_MS = 600;

const refused = (
  error: string,
  cancelled = false,
  errorDescription: string | null = null,
): WechatCodeResult => ({
  code: null,
  error,
  errorDescription,
  cancelled,
});

type Callback = ReturnType<typeof parseWechatOAuthCallback>;
function fromCallback({ code, state, error, errorDescription }: Callback): WechatCodeResult {
  if (error) return refused(error, error === 'access_denied', errorDescription);
  if (!code) return refused('missing_code');
  if (!verifyWechatOAuthState(state)) return refused('invalid_state');
  return { code, error: null, errorDescription: null, cancelled: false };
}

/** Requests the code in the host's sign-in window. */
export async function requestWechatCodeFromHost(
  address: string,
  redirect: string,
): Promise<WechatCodeResult> {
  if (!window.hostBridge) throw new Error('The host bridge is missing');
  const reply = await window.hostBridge.invoke('create-oauth-window', address, redirect);
  if (!reply.success) {
    return reply.error === 'user_cancelled'
      ? refused('access_denied', true)
      : { ...refused(reply.error || 'oauth_failed'), refusedByHost: true };
  }
  return reply.data && 'code' in reply.data ? fromCallback(reply.data) : refused('missing_code');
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
  if (!popup) return Promise.resolve(refused('popup_blocked'));
  return new Promise((resolve) => {
    const finish = (result: WechatCodeResult) => {
      clearInterval(timer);
      if (!popup.closed) popup.close();
      resolve(result);
    };
    const timer = setInterval(() => {
      if (popup.closed) return finish(refused('user_cancelled', true));
      const callback = parseWechatOAuthCallback(readPopupQuery(popup) ?? '');
      if (callback.error || callback.code) finish(fromCallback(callback));
    }, POPUP_POLL_INTERVAL_MS);
  });
}

export const requestWechatCode = (address: string, redirect: string): Promise<WechatCodeResult> =>
  isDesktopHost() ? requestWechatCodeFromHost(address, redirect) : requestWechatCodeFromPopup(address);
