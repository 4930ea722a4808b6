import { getHostBridge } from '../host-bridge';
import type { HostBridge } from '../host-contract';
import {
  detectNotificationSupport,
  notifiesThroughHost,
  requestBrowserNotificationPermission,
} from './permission';

export interface SystemNotificationRequest {
  title: string;
  body?: string;
  /** A new notification stands for the earlier one with the same tag. */
  tag?: string;
  /** Only browsers show it. */
  icon?: string;
  /** Unless false, nothing is shown while the user looks at the page. */
  onlyWhenHidden?: boolean;
  onClick?: () => void;
}

export const APP_NOTIFICATION_BRAND = '澜策';

/** What clicks on the host's notifications do, by notification. */
export const notificationClickHandlers = new Map<string, () => void>();
let listeningTo: HostBridge | undefined;
let openEarlier: ((id: string) => void) | undefined;

function listenForClicks(bridge: HostBridge): void {
  if (listeningTo === bridge) return;
  listeningTo = bridge;
  bridge.on('app-notification-clicked', (_event, payload) => {
    const id = payload?.id;
    if (!id) return;
    const onClick = notificationClickHandlers.get(id) ?? (() => openEarlier?.(id));
    notificationClickHandlers.delete(id);
    window.focus();
    onClick();
  });
}

/** Notifications outlive the page that raised them: a click on such a one has nothing left but its id, for `open`. */
export function followEarlierNotifications(open: (id: string) => void): void {
  const bridge = getHostBridge();
  if (!bridge) return;
  openEarlier = open;
  listenForClicks(bridge);
}

/** Shown by the host, it carries the application's name and a click brings the window back. */
export async function showHostNotification(request: SystemNotificationRequest): Promise<boolean> {
  const bridge = getHostBridge();
  if (!bridge) return false;
  listenForClicks(bridge);
  const id = request.tag || `notify-${Date.now()}-${Math.random().toString(36).slice(2, 8).padEnd(6, '0')}`;
  if (request.onClick) notificationClickHandlers.set(id, request.onClick);
  try {
    const { title, body } = request;
    const reply = await bridge.invoke('app-show-notification', { id, title, ...(body ? { body } : {}) });
    if (reply?.ok) return true;
  } catch (error) {
    console.warn('[notifications] The host did not answer:', error);
  }
  notificationClickHandlers.delete(id);
  return false;
}

/** Web notifications are titled with the product, so the request's own title moves into the text. */
export const buildWebNotificationBody = ({ title, body }: SystemNotificationRequest): string =>
  [title, body].filter((text) => text?.trim()).join('\n');

function showInBrowser(request: SystemNotificationRequest): boolean {
  try {
    const notification = new Notification(APP_NOTIFICATION_BRAND, {
      body: buildWebNotificationBody(request),
      ...(request.icon ? { icon: request.icon } : {}),
      ...(request.tag ? { tag: request.tag } : {}),
    });
    notification.addEventListener('click', () => {
      window.focus();
      request.onClick?.();
      notification.close();
    });
    return true;
  } catch {
    return false;
  }
}

/** Raises a system notification; true only when one was shown. */
export async function showBrowserNotification(request: SystemNotificationRequest): Promise<boolean> {
  if (!detectNotificationSupport()) return false;
  if (request.onlyWhenHidden !== false && document.visibilityState === 'visible') return false;
  if (notifiesThroughHost()) return showHostNotification(request);
  return (await requestBrowserNotificationPermission()) === 'granted' && showInBrowser(request);
}
