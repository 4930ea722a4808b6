import { app, Notification } from 'electron';
import type { AppNotificationRequest, HostReply } from '@/platform/host-contract';
import { failureText } from './failure-text';
import { bringForward, pushTo } from './windows';

/** A notification that nothing refers to any more loses its click; the newest are enough. */
const KEPT = 100;
const shown: Notification[] = [];

/** Windows may tell of a click at the notification and for all of them. */
const SAME_CLICK_MS = 2000;
let answered = { id: '', at: -Infinity };

/** Leads back to the page, which knows what the notification was about. */
function answerClick(id: string): void {
  if (id === answered.id && Date.now() - answered.at < SAME_CLICK_MS) return;
  answered = { id, at: Date.now() };
  const window = bringForward();
  if (window) pushTo(window, 'app-notification-clicked', { id });
  // On a Mac the application runs on without a window, and a notification need not activate it.
  else app.emit('activate');
}

/**
 * Windows keeps notifications in its notification centre; clicks there reach only this one listener for certain. One that
 * started the application is told at once: the page must be there to hear of it.
 */
export function followNotificationCentre(): void {
  // Asking whether they are supported is also what makes Electron answer for the notification centre.
  if (process.platform !== 'win32' || !Notification.isSupported()) return;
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
