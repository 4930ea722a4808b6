import { app, dialog, type BrowserWindow } from 'electron';
import { developmentServer } from './client-address';

/** A second failure within this time means that loading the page again does not help. */
const SAME_TROUBLE_MS = 60_000;
/** A page that the system has slowed down, or that works on something long, answers again within this time. */
const MAY_HANG_MS = 10_000;
/** Chromium's code for a load that something newer replaced. */
const ABORTED = -3;

/**
 * A frameless window whose page is gone has no close button left. The page is loaded again once; when that does not
 * help, the user decides.
 */
export function recoverPage(window: BrowserWindow): void {
  const contents = window.webContents;
  let reloadedAt = -Infinity;
  let asking = false;

  async function recover(what: string): Promise<void> {
    if (asking || window.isDestroyed()) return;
    console.error(`[host] The client page ${what}`);
    if (Date.now() - reloadedAt > SAME_TROUBLE_MS) {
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

  let hanging: NodeJS.Timeout | undefined;
  contents.on('render-process-gone', (_event, { reason }) => {
    clearTimeout(hanging);
    if (reason !== 'clean-exit') void recover(`is gone: ${reason}`);
  });
  contents.on('did-fail-load', (_event, code, text, _address, isMainFrame) => {
    if (isMainFrame && code !== ABORTED) void recover(`did not load: ${text}`);
  });
  // Only ending its process frees a page that hangs; what follows is the same as after a crash. A page that waits at
  // a developer's breakpoint only looks as if it hung. The window's own event of that name also comes five seconds
  // after the user was asked whether to close it, and stayed.
  contents.on('unresponsive', () => {
    if (developmentServer()) return;
    clearTimeout(hanging);
    hanging = setTimeout(() => {
      if (!contents.isDestroyed()) contents.forcefullyCrashRenderer();
    }, MAY_HANG_MS);
  });
  contents.on('responsive', () => clearTimeout(hanging));
}
