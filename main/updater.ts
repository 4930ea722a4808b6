import { createRequire } from 'node:module';
import { app } from 'electron';
import type { UpdateProgressEvent, UpdateStatusEvent } from '@/platform/host-contract';

export type UpdaterReport = UpdateStatusEvent | ({ type: 'progress' } & UpdateProgressEvent);

/** The functions of the update library that the host uses. */
export interface Updater {
  /** Whether quitting normally installs the downloaded version. */
  installOnQuit: boolean;
  listen(report: (event: UpdaterReport) => void): void;
  /** Checks for a newer version and starts its download; resolves when the check is done. */
  check(): Promise<void>;
  /** Starts the installer. Resolves when the application starts to quit for it; otherwise rejects. */
  quitAndInstall(options: { silent: boolean; runAfter: boolean }): Promise<void>;
}

/**
 * Only packages can be updated. For tests, an unpackaged run can name a module that exports a simulated
 * `updater`.
 */
export async function loadUpdater(): Promise<Updater | null> {
  if (app.isPackaged) return (await import('./release-updater')).createReleaseUpdater();
  const modulePath = process.env['LANCE_UPDATER'];
  return modulePath ? (createRequire(modulePath)(modulePath) as { updater: Updater }).updater : null;
}
