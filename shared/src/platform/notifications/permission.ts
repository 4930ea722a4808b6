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

/** A person takes longer to answer. */
const UNASKED_MS = 100;
let waitsForPress = false;

/** Firefox and Safari put the question only while the user presses something, and otherwise answer at once in his place. */
function askAtNextPress(): void {
  if (waitsForPress) return;
  waitsForPress = true;
  document.addEventListener('click', () => void Notification.requestPermission(), {
    capture: true,
    once: true,
  });
}

/** Asks the user when nobody has asked before. */
export async function requestBrowserNotificationPermission(): Promise<SystemNotificationPermission> {
  const current = readPermission(detectNotificationSupport());
  if (current !== 'default') return current;
  try {
    const since = performance.now();
    const answer = await Notification.requestPermission();
    if (answer === 'default' && performance.now() - since < UNASKED_MS) askAtNextPress();
    return answer;
  } catch {
    return Notification.permission;
  }
}
