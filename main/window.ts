import { existsSync } from 'node:fs';
import { join } from 'node:path';
import { app, BrowserWindow, type WebContents } from 'electron';
import { clientAddress, developmentServer, isClientEntry } from './client-address';
import { builtFile } from './files';
import { askBeforeLeaving } from './leave-question';
import { openOutside, openOutsideAfterPress } from './outside-address';
import { recoverPage } from './page-recovery';
import { keepWithinScreens, smallestSize } from './smallest-window';

export const MAIN_PARTITION = 'persist:main-window';

let mainWindow: BrowserWindow | undefined;

/** Whether a request comes from the client itself: the top page of the main window, on the client's address. */
export const isClientPage = (sender: WebContents, frame: Electron.WebFrameMain | null): boolean =>
  sender === mainWindow?.webContents && frame?.parent === null && isClientEntry(frame.url);

/**
 * The main page stays on the client's entry; addresses of the outside open in the system's programs. A frame in the
 * page can send the whole page away too, and shows what is not the client's.
 */
const keepOnEntry =
  (contents: WebContents) =>
  (
    event: Electron.Event<{ url: string; isMainFrame: boolean; initiator?: Electron.WebFrameMain | null }>,
  ) => {
    if (!event.isMainFrame || isClientEntry(event.url)) return;
    event.preventDefault();
    if (event.initiator?.parent) openOutsideAfterPress(contents, event.url);
    else openOutside(event.url);
  };

function bridge(name: string): string {
  const file = builtFile(`host/${name}.cjs`);
  console.info(`[host] ${name}: ${file}${existsSync(file) ? '' : ' (missing)'}`);
  return file;
}

export const guestBridge = (): string => builtFile('host/guest-preload.cjs');

export function createWindow(): BrowserWindow {
  const development = developmentServer() !== undefined;
  const window = new BrowserWindow({
    width: 1400,
    height: 1000,
    ...smallestSize(),
    frame: false,
    show: false,
    icon: join(app.getAppPath(), 'main/icon.png'),
    webPreferences: {
      partition: MAIN_PARTITION,
      preload: bridge('preload'),
      webviewTag: true,
      contextIsolation: true,
      sandbox: true,
      nodeIntegration: false,
      nodeIntegrationInWorker: false,
      webSecurity: true,
      allowRunningInsecureContent: false,
      additionalArguments: [
        `--webview-preload=${bridge('guest-preload')}`,
        ...(development ? ['--vostrel-dev'] : []),
      ],
    },
  });
  mainWindow = window;
  window.once('ready-to-show', () => window.show());
  window.webContents.on('will-navigate', keepOnEntry(window.webContents));
  window.webContents.on('will-redirect', keepOnEntry(window.webContents));
  askBeforeLeaving(window);
  recoverPage(window);
  keepWithinScreens(window);
  window.loadURL(clientAddress()).catch((error: unknown) => {
    console.error('[host] The client did not load:', error);
  });
  if (development) window.webContents.openDevTools({ mode: 'detach' });
  return window;
}
