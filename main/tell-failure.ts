import { app, BrowserWindow, dialog, type WebContents } from 'electron';

/** Says what did not work where no page can: over the window of `source`, if there is one. */
export function tellFailure(message: string, detail: string, source?: WebContents): void {
  const window = source && BrowserWindow.fromWebContents(source.hostWebContents ?? source);
  const box = {
    type: 'error' as const,
    title: app.name,
    message,
    detail,
    buttons: ['知道了'],
    noLink: true,
  };
  void (window ? dialog.showMessageBox(window, box) : dialog.showMessageBox(box));
}
