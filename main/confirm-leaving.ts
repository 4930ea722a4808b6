import { app, dialog, type BrowserWindow } from 'electron';

/**
 * Asks before closing or reloading a page that has unfinished work. A browser asks by itself; Electron would
 * silently ignore the request. The answer is needed synchronously.
 */
export function confirmLeaving(window: BrowserWindow): void {
  window.webContents.on('will-prevent-unload', (event) => {
    // A window closed from the taskbar may be minimised, which would hide the question that the host waits
    // for.
    if (window.isMinimized()) window.restore();
    const answer = dialog.showMessageBoxSync(window, {
      type: 'question',
      title: app.name,
      message: '离开此页面？',
      detail: '正在进行的操作还没有完成，现在离开将会中断。',
      buttons: ['留下', '离开'],
      defaultId: 0,
      cancelId: 0,
      noLink: true,
    });
    if (answer === 1) event.preventDefault();
  });
}
