import { app } from 'electron';

let isEnding = false;
let opensAgain = false;

/** After the last window has closed, the crash reporter may take seconds to send what it holds. */
export function followEnding(): void {
  // A quit that an update has held back goes on with its installation.
  app.on('will-quit', (event) => (isEnding = !event.defaultPrevented));
}

/** Whoever opens the application while it ends gets a new one, since this one shows nothing any more. */
export function openAgainIfEnding(): boolean {
  if (isEnding && !opensAgain) {
    opensAgain = true;
    app.relaunch();
  }
  return isEnding;
}
