import { app, Notification } from 'electron';
import type { AppNotificationRequest, HostReply } from '@/platform/host-contract';
import { failureText } from './failure-text';
import { bringForward, broadcastToRenderers, pushTo } from './windows';

/** A notification that nothing refers to any more loses its click; the newest are enough. */
const KEPT = 100;
const shown: Notification[] = [];

export function showNotification({ id, title, body, silent }: AppNotificationRequest): HostReply {
  if (!Notification.isSupported()) return { ok: false, error: 'unsupported' };
  try {
    const notification = new Notification({
      title: title || app.name,
      body: body ?? '',
      silent: silent ?? false,
    });
    notification.on('click', () => {
      const window = bringForward();
      if (window) pushTo(window, 'app-notification-clicked', { id });
      else broadcastToRenderers('app-notification-clicked', { id });
    });
    notification.show();
    shown.push(notification);
    if (shown.length > KEPT) shown.shift();
    return { ok: true };
  } catch (error) {
    console.error('[host] A notification was not shown:', error);
    return { ok: false, error: failureText(error) };
  }
}
