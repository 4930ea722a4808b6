import { Toast } from '@/platform/toast';
import styles from './handoff-notices.module.css';
import { READONLY_TOAST } from './handoff-reply';

const EXPIRED_MESSAGE = '查看会话已过期，请关闭此页面并从原入口重新打开。';
const EXPIRED_BANNER_ID = 'view-session-expired-banner';
const READONLY_INTERVAL = 3000;

let lastReadonlyToastAt = 0;
let expiredNoticeShown = false;

export function notifyViewSessionReadonly(): void {
  const now = Date.now();
  if (now - lastReadonlyToastAt < READONLY_INTERVAL) return;
  lastReadonlyToastAt = now;
  Toast.show({ type: 'error', text1: READONLY_TOAST, visibilityTime: 5000 });
}

/** Shows a bar across the top, once per page load, until the page closes or has another session. */
export function notifyViewSessionExpired(): void {
  if (expiredNoticeShown) return;
  expiredNoticeShown = true;
  if (typeof document === 'undefined' || document.getElementById(EXPIRED_BANNER_ID)) return;
  const bar = document.createElement('div');
  bar.id = EXPIRED_BANNER_ID;
  bar.setAttribute('role', 'alert');
  bar.className = styles['expired'] ?? '';
  bar.textContent = EXPIRED_MESSAGE;
  document.body.prepend(bar);
}

/** With another session the page works again, and the bar would cover the window's buttons. */
export const removeViewSessionExpired = (): void => document.getElementById(EXPIRED_BANNER_ID)?.remove();
