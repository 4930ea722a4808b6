import { autoUpdater as system } from 'electron';
import { autoUpdater } from 'electron-updater';
import type { Updater } from './updater';

/** The updater of a packaged application, based on the release feed. */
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
      const result = await autoUpdater.checkForUpdates();
      // An interrupted download is already reported as an event.
      result?.downloadPromise?.catch(() => undefined);
    },
    quitAndInstall({ silent, runAfter }) {
      return new Promise((resolve, reject) => {
        // On macOS, installing on quit hands the download over to the system when it ends. With the switch
        // on, the library would now wait for that hand-over; switched off, it starts one itself.
        autoUpdater.autoInstallOnAppQuit = false;
        // The library reports a refused installation as an event, not as an exception.
        autoUpdater.once('error', reject);
        system.once('before-quit-for-update', () => resolve());
        autoUpdater.quitAndInstall(silent, runAfter);
      });
    },
  };
}
