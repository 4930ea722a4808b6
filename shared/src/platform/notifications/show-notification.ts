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
  /** A new notification replaces the previous one with the same tag. */
  tag?: string;
  /** Shown only by browsers. */
  icon?: string;
  /** Shows nothing while the page is visible; true by default. */
  onlyWhenHidden?: boolean;
  onClick?: () => void;
}

export const APP_NOTIFICATION_BRAND = '澜策';

/** Click handlers of host notifications, by notification id. */
export const notificationClickHandlers = new Map<string, () => void>();
let connectedBridge: HostBridge | undefined;
let earlierClickHandler: ((id: string) => void) | undefined;

function listenForClicks(bridge: HostBridge): void {
  if (connectedBridge === bridge) return;
  connectedBridge = bridge;
  bridge.on('app-notification-clicked', (_event, payload) => {
    const id = payload?.id;
    if (!id) return;
    const onClick = notificationClickHandlers.get(id) ?? (() => earlierClickHandler?.(id));
    notificationClickHandlers.delete(id);
    window.focus();
    onClick();
  });
}

/** Handles clicks on notifications from before a page reload; only their id is known. */
export function onEarlierNotificationClick(open: (id: string) => void): void {
  const bridge = getHostBridge();
  if (!bridge) return;
  earlierClickHandler = open;
  listenForClicks(bridge);
}

/** Shows a notification through the host; a click on it focuses the window. */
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

/** Web notifications have the product name as title, so the given title becomes part of the text. */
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

/** Shows a system notification; returns whether it was shown. */
export async function showBrowserNotification(request: SystemNotificationRequest): Promise<boolean> {
  if (!detectNotificationSupport()) return false;
  if (request.onlyWhenHidden !== false && document.visibilityState === 'visible') return false;
  if (notifiesThroughHost()) return showHostNotification(request);
  return (await requestBrowserNotificationPermission()) === 'granted' && showInBrowser(request);
}
