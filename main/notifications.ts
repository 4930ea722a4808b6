import { app, Notification } from 'electron';
import type { AppNotificationRequest, HostReply } from '@/platform/host-contract';
import { failureText } from './failure-text';
import { bringForward, pushTo } from './windows';

/** Keeps the newest notifications from being garbage-collected, which would lose their clicks. */
const MAX_STORED = 100;
const stored: Notification[] = [];

/** Windows may report one click twice: for the notification and for the notification centre. */
const SAME_CLICK_MS = 2000;
let lastClick = { id: '', at: -Infinity };

/** Brings the window to the front and sends the clicked notification's id to the page. */
function handleClick(id: string): void {
  if (id === lastClick.id && Date.now() - lastClick.at < SAME_CLICK_MS) return;
  lastClick = { id, at: Date.now() };
  const window = bringForward();
  if (window) pushTo(window, 'app-notification-clicked', { id });
  // On macOS the application may run without a window, and clicking a notification does not always activate
  // it.
  else app.emit('activate');
}

/**
 * Handles clicks in the Windows notification centre, which reliably reach only this listener. Call it once the page
 * has loaded: if a click started the application, it is reported immediately.
 */
export function handleNotificationCentre(): void {
  // Calling `isSupported` also makes Electron register for the notification centre.
  if (process.platform !== 'win32' || !Notification.isSupported()) return;
  Notification.handleActivation(({ type, arguments: activationArguments }) => {
    const id = new URLSearchParams(activationArguments).get('tag');
    if (type === 'click' && id) handleClick(id);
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
    notification.on('click', () => handleClick(id));
    notification.show();
    stored.push(notification);
    if (stored.length > MAX_STORED) stored.shift();
    return { ok: true };
  } catch (error) {
    console.error('[host] A notification was not shown:', error);
    return { ok: false, error: failureText(error) };
  }
}
