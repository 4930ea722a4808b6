/** The host process: owns the main window and everything that pages may not do themselves. */
import { mkdirSync } from 'node:fs';
import { app, BrowserWindow } from 'electron';
import { setApplicationMenu } from './application-menu';
import { setupIpcHandlers } from './channels';
import { declareClientScheme, serveClient } from './client-scheme';
import { startCrashReporting } from './crash-reporting';
import { readDeployment } from './deployment';
import { watchDownloads } from './downloads';
import { trackQuitting, relaunchIfQuitting } from './quitting';
import { handleNotificationCentre } from './notifications';
import { watchPageSurfaces } from './page-surfaces';
import { guardPermissions } from './permissions';
import { startUpdates } from './updates';
import { createWindow, MAIN_PARTITION } from './window';
import { bringForward } from './windows';

/** The installer registers the same id, so that notifications show the application's name. */
const WINDOWS_APP_ID = 'com.lance.client';
const isMac = process.platform === 'darwin';

async function start(): Promise<void> {
  // Writing to the log fails when the process that started the application has ended; ignore that.
  for (const log of [process.stdout, process.stderr]) log.on('error', () => {});
  // Writes stored page data to disk at once. By default this takes up to a minute, and a crash would lose the
  // data.
  app.commandLine.appendSwitch('enable-aggressive-domstorage-flushing');
  // Removes the Chinese application name from the user agent: headers must be ASCII, or requests fail.
  app.userAgentFallback = app.userAgentFallback.replace(/\S*[^ -~]\S* /g, '');
  declareClientScheme();
  const userData = !app.isPackaged && process.env['LANCE_USER_DATA'];
  if (userData) {
    // Electron requires an existing folder.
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
  trackQuitting();
  app.on('second-instance', () => {
    if (updates.isQuittingForUpdate || !relaunchIfQuitting()) bringForward();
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
  createWindow().webContents.once('did-finish-load', handleNotificationCentre);
  updates.scheduleStartupUpdateCheck();
  setApplicationMenu();
  app.on('activate', () => {
    if (updates.isQuittingForUpdate || relaunchIfQuitting()) return;
    if (!BrowserWindow.getAllWindows().length) createWindow();
  });
}

start().catch((error: unknown) => {
  console.error('[host] The application did not start:', error);
  app.exit(1);
});
