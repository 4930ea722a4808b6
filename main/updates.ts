import { setImmediate as nextTurn } from 'node:timers/promises';
import { app, powerMonitor } from 'electron';
import type { HostReply, UpdateStatusEvent } from '@/platform/host-contract';
import { failureText } from './failure-text';
import { releaseApplicationFiles } from './install';
import { loadUpdater, type Updater, type UpdaterReport } from './updater';
import { createWindow } from './window';
import { broadcastToRenderers, pushTo } from './windows';

const STARTUP_CHECK_MS = 3000;
const ACKNOWLEDGE_MS = 2000;
const FORCED_EXIT_MS = 3000;

export interface Updates {
  check(): Promise<HostReply>;
  install(): Promise<HostReply>;
  deferInstall(): Promise<HostReply>;
  /** The client has closed its embedded pages. */
  acknowledge(): HostReply;
  scheduleStartupUpdateCheck(): void;
  /** True while the host shuts down for the installer; nothing may quit it or open a window then. */
  readonly isQuittingForUpdate: boolean;
}

/** Finds, announces and installs new versions. */
export function startUpdates(): Updates {
  let isQuittingForUpdate = false;
  /** State of the downloaded version; "at quit" when the user chose to install it on quitting. */
  let downloadedUpdate: 'none' | 'ready' | 'at quit' = 'none';
  let lastDownload: UpdateStatusEvent | null = null;
  let pendingInstallAck: (() => void) | null = null;
  /** Why the installation did not start, for the window that opens again. */
  let installError: UpdateStatusEvent | null = null;

  function relay(updater: Updater, event: UpdaterReport): void {
    if (event.type === 'progress') {
      const { type: _type, ...progress } = event;
      broadcastToRenderers('app-update-progress', progress);
      return;
    }
    // A newer download replaces the finished one.
    if (event.type === 'available') downloadedUpdate = 'none';
    if (event.type === 'downloaded') {
      downloadedUpdate = 'ready';
      lastDownload = event;
      updater.installOnQuit = false;
    }
    broadcastToRenderers('app-update-status', event);
  }

  // Reports a failed installation once; else repeats the update status after a page was reloaded.
  app.on('browser-window-created', (_event, window) =>
    window.webContents.on('did-finish-load', () => {
      if (installError) {
        pushTo(window, 'app-update-status', installError);
        installError = null;
        return;
      }
      if (downloadedUpdate === 'none' || !lastDownload || isQuittingForUpdate) return;
      const isDeferred = downloadedUpdate === 'at quit';
      pushTo(window, 'app-update-status', { ...lastDownload, ...(isDeferred && { deferred: true }) });
    }),
  );

  function configureAutoUpdater(updater: Updater): void {
    updater.installOnQuit = false;
    updater.listen((event) => relay(updater, event));
  }

  // Loads the updater after the window has opened.
  const opening = app.whenReady().then(() => nextTurn());
  const loaded = opening.then(loadUpdater).then(
    (updater) => {
      if (!updater) return null;
      configureAutoUpdater(updater);
      return updater;
    },
    (error: unknown) => {
      console.error('[update] The updater cannot be used:', error);
      return null;
    },
  );

  /** Runs a request, or returns the reason why it is not possible. */
  async function withUpdater(run: (updater: Updater) => unknown, needsDownload: boolean): Promise<HostReply> {
    const updater = await loaded;
    if (!updater) return { ok: false, error: 'not-packaged' };
    if (needsDownload && downloadedUpdate === 'none') return { ok: false, error: 'not-downloaded' };
    try {
      await run(updater);
      return { ok: true };
    } catch (error) {
      return { ok: false, error: failureText(error) };
    }
  }

  const waitForRendererInstallAck = (limit: number) =>
    new Promise<void>((resolve) => {
      const timer = setTimeout(() => {
        console.warn('[update] The client did not say that it is ready.');
        pendingInstallAck = null;
        resolve();
      }, limit);
      pendingInstallAck = () => {
        clearTimeout(timer);
        resolve();
      };
    });

  /**
   * Shows a window again, because a process without a window would hold the instance lock and could not be opened.
   */
  function recover(updater: Updater, error: unknown, fromQuit: boolean): void {
    console.error('[update] The installation did not start:', error);
    isQuittingForUpdate = false;
    if (downloadedUpdate === 'at quit') downloadedUpdate = 'ready';
    updater.installOnQuit = false;
    if (fromQuit) {
      app.exit(0);
      return;
    }
    installError = { type: 'error', error: failureText(error) };
    createWindow();
  }

  async function prepareForUpdateInstall(updater: Updater, fromQuit: boolean): Promise<void> {
    if (isQuittingForUpdate) return;
    isQuittingForUpdate = true;
    broadcastToRenderers('app-update-preparing-install', {});
    await waitForRendererInstallAck(ACKNOWLEDGE_MS);
    await releaseApplicationFiles();

    let forcedExit: NodeJS.Timeout | undefined;
    const forceExitLater = (): void => {
      forcedExit ??= setTimeout(() => {
        console.warn('[update] The application did not quit for the installer: it ends now.');
        app.exit(0);
      }, FORCED_EXIT_MS);
    };
    try {
      const quitting = updater.quitAndInstall({ silent: process.platform !== 'win32', runAfter: true });
      // On macOS the installation is first prepared, which takes long; on other systems the installer has
      // already started.
      if (process.platform !== 'darwin') forceExitLater();
      await quitting;
      forceExitLater();
    } catch (error) {
      clearTimeout(forcedExit);
      recover(updater, error, fromQuit);
    }
  }

  // During a system shutdown the quit must not be delayed: that would cancel the shutdown, and the installer
  // would restart the application.
  let isShuttingDown = false;
  void app.whenReady().then(() => powerMonitor.on('shutdown', () => (isShuttingDown = true)));

  // The windows have closed normally by now, so that input is saved and the user was asked about unfinished
  // work.
  app.on('will-quit', (event) => {
    if (downloadedUpdate !== 'at quit' || isQuittingForUpdate || isShuttingDown) return;
    event.preventDefault();
    void loaded.then((updater) => updater && prepareForUpdateInstall(updater, true));
  });

  return {
    check: () => withUpdater((updater) => updater.check(), false),
    install: () => withUpdater((updater) => void prepareForUpdateInstall(updater, false), true),
    deferInstall: () =>
      withUpdater((updater) => {
        downloadedUpdate = 'at quit';
        // For a shutdown of the system, during which the host does not install anything itself.
        updater.installOnQuit = true;
      }, true),
    acknowledge() {
      pendingInstallAck?.();
      pendingInstallAck = null;
      return { ok: true };
    },
    scheduleStartupUpdateCheck() {
      setTimeout(() => {
        void loaded
          .then((updater) => updater?.check())
          .catch((error: unknown) => console.error('[update] The first check failed:', error));
      }, STARTUP_CHECK_MS);
    },
    get isQuittingForUpdate() {
      return isQuittingForUpdate;
    },
  };
}
