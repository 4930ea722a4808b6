/*
 * Opens the client's frameless main window and controls where its page may navigate. createWindow
 * builds the window hidden, records it in mainWindow, attaches the navigation, leaving, recovery
 * and display handlers, and only then starts loading the client address. isClientPage reads the
 * same variable, so it accepts requests only from the window created last.
 */
import { existsSync } from 'node:fs';
import { join } from 'node:path';
import { app, BrowserWindow, type WebContents } from 'electron';
import { clientAddress, developmentServer, isClientEntry } from './client-address';
import { builtFile } from './built-file';
import { confirmLeaving } from './confirm-leaving';
import { openExternally, openExternallyAfterInput } from './external-address';
import { recoverPage } from './page-recovery';
import { followDisplays, minimumSize } from './minimum-size';

/**
 * The "persist:" prefix makes Electron keep this session's storage on disk; without it, the
 * storage would end with the process.
 */
export const MAIN_PARTITION = 'persist:main-window';

let mainWindow: BrowserWindow | undefined;

/** Whether a request comes from the client: the top frame of the main window, on the client's address. */
export const isClientPage = (sender: WebContents, frame: Electron.WebFrameMain | null): boolean =>
  sender === mainWindow?.webContents && frame?.parent === null && isClientEntry(frame.url);

/**
 * Keeps the main page on the client's entry and opens other addresses externally. A navigation started by an
 * embedded frame additionally needs user input, since frames show external content.
 */
const restrictNavigation =
  (contents: WebContents) =>
  (
    event: Electron.Event<{ url: string; isMainFrame: boolean; initiator?: Electron.WebFrameMain | null }>,
  ) => {
    if (!event.isMainFrame || isClientEntry(event.url)) return;
    event.preventDefault();
    // An initiator with a parent is a nested frame. The top frame has the parent null, so it takes
    // the direct path, as does an event without an initiator.
    if (event.initiator?.parent) openExternallyAfterInput(contents, event.url);
    else openExternally(event.url);
  };

function preloadPath(name: string): string {
  const file = builtFile(`host/${name}.cjs`);
  // A missing file is only logged; its path is still returned, and the window is created with it.
  console.info(`[host] ${name}: ${file}${existsSync(file) ? '' : ' (missing)'}`);
  return file;
}

export const guestBridge = (): string => builtFile('host/guest-preload.cjs');

export function createWindow(): BrowserWindow {
  const development = developmentServer() !== undefined;
  const window = new BrowserWindow({
    width: 1400,
    height: 1000,
    ...minimumSize(),
    frame: false,
    show: false,
    icon: join(app.getAppPath(), 'main/icon.png'),
    webPreferences: {
      partition: MAIN_PARTITION,
      preload: preloadPath('preload'),
      webviewTag: true,
      contextIsolation: true,
      sandbox: true,
      nodeIntegration: false,
      nodeIntegrationInWorker: false,
      webSecurity: true,
      allowRunningInsecureContent: false,
      additionalArguments: [
        `--webview-preload=${preloadPath('guest-preload')}`,
        ...(development ? ['--vostrel-dev'] : []),
      ],
    },
  });
  mainWindow = window;
  window.once('ready-to-show', () => window.show());
  window.webContents.on('will-navigate', restrictNavigation(window.webContents));
  // A server redirect does not raise will-navigate, so the same rule is attached to both events.
  window.webContents.on('will-redirect', restrictNavigation(window.webContents));
  confirmLeaving(window);
  recoverPage(window);
  followDisplays(window);
  // Loading is not awaited: the caller gets the window while the page is still loading, and a
  // failure is only logged.
  window.loadURL(clientAddress()).catch((error: unknown) => {
    console.error('[host] The client did not load:', error);
  });
  if (development) window.webContents.openDevTools({ mode: 'detach' });
  return window;
}
