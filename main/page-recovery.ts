import { app, dialog, type BrowserWindow } from 'electron';
import { developmentServer } from './client-address';

/** When the page fails again within this time, reloading does not help. */
const REPEATED_FAILURE_MS = 60_000;
/** A slowed down or busy page responds again within this time. */
const HANG_TIMEOUT_MS = 10_000;
/** Chromium's error code for a load that was replaced by a newer one. */
const ABORTED = -3;

/**
 * Recovers from a crashed, hanging or unloaded client page. The page also draws the window's buttons, so without it the
 * window could not even be closed. The page is reloaded once; if it fails again, the user decides.
 */
export function recoverPage(window: BrowserWindow): void {
  const contents = window.webContents;
  let reloadedAt = -Infinity;
  let asking = false;

  async function recover(what: string): Promise<void> {
    if (asking || window.isDestroyed()) return;
    console.error(`[host] The client page ${what}`);
    if (Date.now() - reloadedAt > REPEATED_FAILURE_MS) {
      reloadedAt = Date.now();
      contents.reload();
      return;
    }
    asking = true;
    const { response } = await dialog.showMessageBox({
      type: 'error',
      title: app.name,
      message: '页面出现问题，无法继续显示',
      buttons: ['重新加载', '退出'],
      defaultId: 0,
      cancelId: 0,
      noLink: true,
    });
    asking = false;
    if (response === 1) app.quit();
    else if (!window.isDestroyed()) contents.reload();
  }

  let hangTimer: NodeJS.Timeout | undefined;
  contents.on('render-process-gone', (_event, { reason }) => {
    clearTimeout(hangTimer);
    if (reason !== 'clean-exit') void recover(`is gone: ${reason}`);
  });
  contents.on('did-fail-load', (_event, code, text, _address, isMainFrame) => {
    if (isMainFrame && code !== ABORTED) void recover(`did not load: ${text}`);
  });
  // A hanging page can only be ended with its process; then the crash handling above applies. A page paused
  // at a breakpoint also seems to hang, so this is skipped in development. The window's own "unresponsive"
  // event is not used, because it also fires five seconds after the user chose to stay on a page.
  contents.on('unresponsive', () => {
    if (developmentServer()) return;
    clearTimeout(hangTimer);
    hangTimer = setTimeout(() => {
      if (!contents.isDestroyed()) contents.forcefullyCrashRenderer();
    }, HANG_TIMEOUT_MS);
  });
  contents.on('responsive', () => clearTimeout(hangTimer));
}
