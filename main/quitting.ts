import { app } from 'electron';

let isQuitting = false;
let willRelaunch = false;

/**
 * Tracks whether the app is quitting. After the last window has closed this can take seconds, while crash
 * reports are sent.
 */
export function trackQuitting(): void {
  // A quit prevented for an update continues with the installation, so it does not count.
  app.on('will-quit', (event) => (isQuitting = !event.defaultPrevented));
}

/**
 * Relaunches the app when the user opens it while it is quitting, because this process shows no window any
 * more.
 */
export function relaunchIfQuitting(): boolean {
  if (isQuitting && !willRelaunch) {
    willRelaunch = true;
    app.relaunch();
  }
  return isQuitting;
}
