import { app, dialog, type BrowserWindow } from 'electron';

/**
 * A page that works on something may hold back its closing or reloading. Unlike a browser, the host shows no question
 * of its own then: the window would simply refuse. Only an answer at once lets the page go.
 */
export function askBeforeLeaving(window: BrowserWindow): void {
  window.webContents.on('will-prevent-unload', (event) => {
    // Closed from the taskbar: the question would lie out of sight with its window, and the host waits for it.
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
