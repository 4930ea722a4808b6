import { BrowserWindow } from 'electron';
import type { OAuthWindowResult } from '@/platform/host-contract';
import { showLoadErrors } from './failed-page';
import { failureText } from './failure-text';
import { readOAuthCallback } from './oauth-callback';
import { isWebAddress } from './external-address';

/** Shows a slow page after this time, because the client is covered and only this window can be closed. */
const SHOW_AFTER = 3000;

const withoutSecrets = (address: string): string => address.replace(/[?#,].*$/s, '');

/**
 * Opens a sign-in page in a window of its own until it reaches the callback address or the user closes it.
 */
export function openSignInWindow(
  parent: Electron.BrowserWindow | null,
  address: string,
  callback: string,
): Promise<OAuthWindowResult> {
  if (!isWebAddress(address))
    return Promise.resolve({ success: false, error: 'A sign-in page is on the web.' });
  return new Promise((resolve) => {
    let window: BrowserWindow | undefined;
    let isFinished = false;
    const show = (): void => {
      if (!isFinished && window && !window.isDestroyed()) window.show();
    };
    const showTimer = setTimeout(show, SHOW_AFTER);
    const finish = (result: OAuthWindowResult): void => {
      if (isFinished) return;
      isFinished = true;
      clearTimeout(showTimer);
      resolve(result);
      if (window && !window.isDestroyed()) window.destroy();
    };
    const handleOAuthCallback = (reached: string, event?: Electron.Event): void => {
      if (isFinished) return;
      console.info(`[sign-in] ${withoutSecrets(reached)}`);
      const data = readOAuthCallback(reached, callback);
      if (!data && !isWebAddress(reached)) event?.preventDefault();
      if (!data) return;
      console.info(`[sign-in] answered with a ${'accessToken' in data ? 'token' : 'code'} callback`);
      event?.preventDefault();
      finish({ success: true, data });
    };
    try {
      window = new BrowserWindow({
        width: 500,
        height: 700,
        show: false,
        // On macOS a modal window is a sheet without a close button, so the user could not cancel.
        modal: parent !== null && process.platform !== 'darwin',
        ...(parent ? { parent } : {}),
        webPreferences: { contextIsolation: true, sandbox: true, nodeIntegration: false, webSecurity: true },
      });
      const contents = window.webContents;
      showLoadErrors(contents);
      contents.on('will-navigate', (event) => handleOAuthCallback(event.url, event));
      contents.on('will-redirect', (event) => {
        if (event.isMainFrame) handleOAuthCallback(event.url, event);
      });
      contents.on('did-navigate', (_event, url) => handleOAuthCallback(url));
      contents.on('did-navigate-in-page', (_event, url, isMainFrame) => {
        if (isMainFrame) handleOAuthCallback(url);
      });
      window.once('ready-to-show', show);
      window.on('closed', () => finish({ success: false, error: 'user_cancelled' }));
      console.info('[sign-in] window created');
      window.loadURL(address).catch((error: unknown) => {
        // The window stays open with an error page. A load interrupted by the callback has already been
        // answered.
        if (isFinished || !window || window.isDestroyed()) return;
        console.error('[sign-in] The page did not load:', withoutSecrets(failureText(error)));
        window.show();
      });
    } catch (error) {
      console.error('[sign-in] No window:', error);
      finish({ success: false, error: failureText(error) });
    }
  });
}
