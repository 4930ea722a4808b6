import { app, BrowserWindow, dialog, type WebContents } from 'electron';

/** Shows an error dialog for failures that no page can show, over the window of `source` if given. */
export function showErrorDialog(message: string, detail: string, source?: WebContents): void {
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
