import { createRequire } from 'node:module';
import { app } from 'electron';
import type { UpdateProgressEvent, UpdateStatusEvent } from '@/platform/host-contract';

export type UpdaterReport = UpdateStatusEvent | ({ type: 'progress' } & UpdateProgressEvent);

/** What the host needs of the library that finds, downloads and installs new versions. */
export interface Updater {
  /** Whether a plain quit installs the downloaded version. */
  installOnQuit: boolean;
  listen(report: (event: UpdaterReport) => void): void;
  /** Looks for a newer version and starts to download it; ends when the check is done. */
  check(): Promise<void>;
  /** Starts the installer; ends when the application is told to quit for it, fails when that does not come. */
  quitAndInstall(options: { silent: boolean; runAfter: boolean }): Promise<void>;
}

/** Only a package can be updated; an unpackaged run may name a module whose `updater` plays one. */
export async function loadUpdater(): Promise<Updater | null> {
  if (app.isPackaged) return (await import('./release-updater')).createReleaseUpdater();
  const played = process.env['LANCE_UPDATER'];
  return played ? (createRequire(played)(played) as { updater: Updater }).updater : null;
}
