import { getHostBridge } from '../host-bridge';
import { isDesktopHost, isWebAndDesktop } from '../platform';

type SystemNotificationPermission = NotificationPermission | 'unsupported';

/** Whether notifications are shown by the desktop host, which needs no permission. */
export const notifiesThroughHost = (): boolean => isDesktopHost() && getHostBridge() !== undefined;
export const pageOffersNotifications = (): boolean =>
  typeof window !== 'undefined' && typeof window.Notification === 'function';

export const detectNotificationSupport = (): boolean =>
  notifiesThroughHost() || (isWebAndDesktop() && pageOffersNotifications());

export function readPermission(supported: boolean): SystemNotificationPermission {
  if (!supported) return 'unsupported';
  return notifiesThroughHost() ? 'granted' : Notification.permission;
}

/** A response within this time was given by the browser, not by the user. */
const MIN_RESPONSE_MS = 100;
let hasDeferredRequest = false;

/** Repeats the request once, on the next click, because Firefox and Safari reject requests without a user gesture. */
function requestOnNextClick(): void {
  if (hasDeferredRequest) return;
  hasDeferredRequest = true;
  document.addEventListener('click', () => void Notification.requestPermission(), {
    capture: true,
    once: true,
  });
}

/** Requests permission if the user has not decided yet. */
export async function requestBrowserNotificationPermission(): Promise<SystemNotificationPermission> {
  const current = readPermission(detectNotificationSupport());
  if (current !== 'default') return current;
  try {
    const startedAt = performance.now();
    const permission = await Notification.requestPermission();
    if (permission === 'default' && performance.now() - startedAt < MIN_RESPONSE_MS) requestOnNextClick();
    return permission;
  } catch {
    return Notification.permission;
  }
}
