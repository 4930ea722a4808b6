import { getHostBridge } from '../host-bridge';
import { isDesktopHost, isWebAndDesktop } from '../platform';

export type SystemNotificationPermission = NotificationPermission | 'unsupported';

/** Inside the desktop host notifications are the host's business and need nobody's leave. */
export const notifiesThroughHost = (): boolean => isDesktopHost() && getHostBridge() !== undefined;
export const pageOffersNotifications = (): boolean =>
  typeof window !== 'undefined' && typeof window.Notification === 'function';

export const detectNotificationSupport = (): boolean =>
  notifiesThroughHost() || (isWebAndDesktop() && pageOffersNotifications());

export function readPermission(supported: boolean): SystemNotificationPermission {
  if (!supported) return 'unsupported';
  return notifiesThroughHost() ? 'granted' : Notification.permission;
}

/** Asks the user when nobody has asked before. */
export async function requestBrowserNotificationPermission(): Promise<SystemNotificationPermission> {
  const current = readPermission(detectNotificationSupport());
  if (current !== 'default') return current;
  try {
    return await Notification.requestPermission();
  } catch {
    return Notification.permission;
  }
}
