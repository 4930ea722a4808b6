/** The host process: owns the one main window and everything a page may not do itself. */
import { mkdirSync } from 'node:fs';
import { app, BrowserWindow } from 'electron';
import { setApplicationMenu } from './application-menu';
import { setupIpcHandlers } from './channels';
import { declareClientScheme, serveClient } from './client-scheme';
import { startCrashReporting } from './crash-reporting';
import { readDeployment } from './deployment';
import { watchDownloads } from './downloads';
import { followEnding, openAgainIfEnding } from './ending';
import { followNotificationCentre } from './notifications';
import { watchPageSurfaces } from './page-surfaces';
import { guardPermissions } from './permissions';
import { startUpdates } from './updates';
import { createWindow, MAIN_PARTITION } from './window';
import { bringForward } from './windows';

/** The installer registers the same identity, so that notifications carry the application's name. */
const WINDOWS_APP_ID = 'com.lance.client';
const isMac = process.platform === 'darwin';

async function start(): Promise<void> {
  // Whoever started the application may be gone, and nobody reads its log any more: no reason to fail.
  for (const log of [process.stdout, process.stderr]) log.on('error', () => {});
  // Otherwise what a page stores reaches the disk up to a minute later, and a crash or a power cut takes it away.
  app.commandLine.appendSwitch('enable-aggressive-domstorage-flushing');
  // The name of the application stands in it, and headers hold no Chinese: Electron loses such requests, servers refuse them.
  app.userAgentFallback = app.userAgentFallback.replace(/\S*[^ -~]\S* /g, '');
  declareClientScheme();
  const userData = !app.isPackaged && process.env['LANCE_USER_DATA'];
  if (userData) {
    // Electron refuses a folder that does not exist.
    mkdirSync(userData, { recursive: true });
    app.setPath('userData', userData);
  }
  const deployment = readDeployment();
  await startCrashReporting(deployment);
  if (process.platform === 'win32') app.setAppUserModelId(WINDOWS_APP_ID);
  app.setName('澜策');
  if (!app.requestSingleInstanceLock()) {
    app.quit();
    return;
  }
  const updates = startUpdates();
  followEnding();
  app.on('second-instance', () => {
    if (updates.isQuittingForUpdate || !openAgainIfEnding()) bringForward();
  });
  app.on('window-all-closed', () => {
    if (!isMac && !updates.isQuittingForUpdate) app.quit();
  });
  watchPageSurfaces();
  guardPermissions();
  watchDownloads();

  await app.whenReady();
  serveClient(MAIN_PARTITION, deployment);
  setupIpcHandlers(updates);
  createWindow().webContents.once('did-finish-load', followNotificationCentre);
  updates.scheduleStartupUpdateCheck();
  setApplicationMenu();
  app.on('activate', () => {
    if (updates.isQuittingForUpdate || openAgainIfEnding()) return;
    if (!BrowserWindow.getAllWindows().length) createWindow();
  });
}

start().catch((error: unknown) => {
  console.error('[host] The application did not start:', error);
  app.exit(1);
});
