import { autoUpdater as system } from 'electron';
import { autoUpdater } from 'electron-updater';
import type { Updater } from './updater';

/** The release feed of a packaged application. */
export function createReleaseUpdater(): Updater {
  autoUpdater.autoDownload = true;
  return {
    get installOnQuit() {
      return autoUpdater.autoInstallOnAppQuit;
    },
    set installOnQuit(on) {
      autoUpdater.autoInstallOnAppQuit = on;
    },
    listen(report) {
      autoUpdater.on('checking-for-update', () => report({ type: 'checking' }));
      autoUpdater.on('update-available', ({ version }) => report({ type: 'available', version }));
      autoUpdater.on('update-not-available', ({ version }) => report({ type: 'none', version }));
      autoUpdater.on('error', (error) => report({ type: 'error', error: error.message }));
      autoUpdater.on('update-downloaded', ({ version }) => report({ type: 'downloaded', version }));
      autoUpdater.on('download-progress', ({ percent, transferred, total, bytesPerSecond }) =>
        report({ type: 'progress', percent, transferred, total, bytesPerSecond }),
      );
    },
    async check() {
      const found = await autoUpdater.checkForUpdates();
      // A download that breaks off is an event already, no failure of the host.
      found?.downloadPromise?.catch(() => undefined);
    },
    quitAndInstall({ silent, runAfter }) {
      return new Promise((resolve, reject) => {
        // On macOS the download is handed to the system only now, unless installing on quit was on when it ended:
        // with the switch still on, the library would wait for a hand-over that nobody starts.
        autoUpdater.autoInstallOnAppQuit = false;
        // The library reports a refused installation as an event, not as an exception.
        autoUpdater.once('error', reject);
        system.once('before-quit-for-update', () => resolve());
        autoUpdater.quitAndInstall(silent, runAfter);
      });
    },
  };
}
