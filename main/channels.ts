import { BrowserWindow, ipcMain, type IpcMainInvokeEvent } from 'electron';
import { REQUEST_CHANNELS, type HostReply, type HostRequests } from '@/platform/host-contract';
import { showNotification } from './notifications';
import { openSignInWindow } from './oauth-window';
import { clearStorage, keepSessionCookies, restoreSessionCookies } from './partitions';
import type { Updates } from './updates';
import { isClientPage } from './window';

type Handlers = {
  [C in keyof HostRequests]: (
    event: IpcMainInvokeEvent,
    ...args: Parameters<HostRequests[C]>
  ) => ReturnType<HostRequests[C]> | Promise<ReturnType<HostRequests[C]>>;
};

/** Acts on the window that has the focus, if one has it. */
const onFocused = (act: (window: Electron.BrowserWindow) => void) => (): HostReply => {
  const window = BrowserWindow.getFocusedWindow();
  if (window && !window.isDestroyed()) act(window);
  return { ok: true };
};

/** Answers every request channel, for the client page alone. */
export function setupIpcHandlers(updates: Updates): void {
  const handlers: Handlers = {
    'app-show-notification': (_event, request) => showNotification(request),
    'app-update-check': () => updates.check(),
    'app-update-install': () => updates.install(),
    'app-update-defer-install': () => updates.deferInstall(),
    'app-update-preparing-install-ack': () => updates.acknowledge(),
    'window-minimize': onFocused((window) => window.minimize()),
    'window-maximize': onFocused((window) =>
      window.isMaximized() ? window.unmaximize() : window.maximize(),
    ),
    'window-close': onFocused((window) => window.close()),
    'create-oauth-window': (event, address, callback) =>
      openSignInWindow(BrowserWindow.fromWebContents(event.sender), address, callback),
    'clear-webview-storage': (event, partition) => clearStorage(partition, event.sender.session),
    'restore-session-cookies': (_event, partition) => restoreSessionCookies(partition),
    'setup-cookie-persistence': (_event, partition) => keepSessionCookies(partition),
  };
  for (const channel of REQUEST_CHANNELS) {
    const handler = handlers[channel] as (event: IpcMainInvokeEvent, ...args: unknown[]) => unknown;
    ipcMain.handle(channel, (event, ...args: unknown[]) => {
      if (!isClientPage(event.sender, event.senderFrame)) throw new Error('This page may not ask the host.');
      return handler(event, ...args);
    });
  }
}
