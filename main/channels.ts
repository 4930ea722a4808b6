import { BrowserWindow, ipcMain, type IpcMainInvokeEvent } from 'electron';
import { REQUEST_CHANNELS, type HostReply, type HostRequests } from '@/platform/host-contract';
import { showNotification } from './notifications';
import { openSignInWindow } from './oauth-window';
import { clearStorage, persistSessionCookies, convertSessionCookies } from './partitions';
import type { Updates } from './updates';
import { isClientPage } from './window';

type Handlers = {
  [C in keyof HostRequests]: (
    event: IpcMainInvokeEvent,
    ...args: Parameters<HostRequests[C]>
  ) => ReturnType<HostRequests[C]> | Promise<ReturnType<HostRequests[C]>>;
};

/** Runs an action on the focused window, if there is one. */
const onFocused = (action: (window: Electron.BrowserWindow) => void) => (): HostReply => {
  const window = BrowserWindow.getFocusedWindow();
  if (window && !window.isDestroyed()) action(window);
  return { ok: true };
};

/** Handles all request channels. Only the client page may use them. */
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
    'restore-session-cookies': (_event, partition) => convertSessionCookies(partition),
    'setup-cookie-persistence': (_event, partition) => persistSessionCookies(partition),
  };
  for (const channel of REQUEST_CHANNELS) {
    const handler = handlers[channel] as (event: IpcMainInvokeEvent, ...args: unknown[]) => unknown;
    ipcMain.handle(channel, (event, ...args: unknown[]) => {
      if (!isClientPage(event.sender, event.senderFrame)) throw new Error('This page may not ask the host.');
      return handler(event, ...args);
    });
  }
}
