import { app, Notification } from 'electron';
import type { AppNotificationRequest, HostReply } from '@/platform/host-contract';
import { failureText } from './failure-text';
import { bringForward, broadcastToRenderers, pushTo } from './windows';

/** A notification that nothing refers to any more loses its click; the newest are enough. */
const KEPT = 100;
const shown: Notification[] = [];

/** Leads back to the page, which knows what the notification was about. */
function answerClick(id: string): void {
  const window = bringForward();
  if (window) pushTo(window, 'app-notification-clicked', { id });
  else broadcastToRenderers('app-notification-clicked', { id });
}

/** Windows keeps notifications in its notification centre; clicks there reach only this one listener for certain. */
export function followNotificationCentre(): void {
  if (process.platform !== 'win32') return;
  Notification.handleActivation(({ type, arguments: told }) => {
    const id = new URLSearchParams(told).get('tag');
    if (type === 'click' && id) answerClick(id);
  });
}

export function showNotification({ id, title, body, silent }: AppNotificationRequest): HostReply {
  if (!Notification.isSupported()) return { ok: false, error: 'unsupported' };
  try {
    const notification = new Notification({
      id,
      title: title || app.name,
      body: body ?? '',
      silent: silent ?? false,
    });
    notification.on('click', () => answerClick(id));
    notification.show();
    shown.push(notification);
    if (shown.length > KEPT) shown.shift();
    return { ok: true };
  } catch (error) {
    console.error('[host] A notification was not shown:', error);
    return { ok: false, error: failureText(error) };
  }
}
