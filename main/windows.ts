import { BrowserWindow } from 'electron';
import type { HostPushes } from '@/platform/host-contract';

/** Restores, shows and focuses the first window, if there is one. */
export function bringForward(): Electron.BrowserWindow | undefined {
  const window = BrowserWindow.getAllWindows().find((candidate) => !candidate.isDestroyed());
  if (window?.isMinimized()) window.restore();
  window?.show();
  window?.focus();
  return window;
}

export function pushTo<C extends keyof HostPushes>(
  window: Electron.BrowserWindow,
  channel: C,
  payload: HostPushes[C],
) {
  try {
    window.webContents.send(channel, payload);
  } catch (error) {
    console.error(`[host] A window did not get ${channel}:`, error);
  }
}

/** Sends a push to the pages of all windows. */
export function broadcastToRenderers<C extends keyof HostPushes>(channel: C, payload: HostPushes[C]): void {
  for (const window of BrowserWindow.getAllWindows()) {
    if (!window.isDestroyed()) pushTo(window, channel, payload);
  }
}
