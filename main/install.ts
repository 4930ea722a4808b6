import { execFile } from 'node:child_process';
import { createRequire } from 'node:module';
import { setTimeout as pause } from 'node:timers/promises';
import { promisify } from 'node:util';
import { app, BrowserWindow, session, webContents } from 'electron';
import { builtFile } from './built-file';
import { flushCrashReports } from './crash-reporting';
import { BACKGROUND_PARTITION } from './partitions';
import { MAIN_PARTITION } from './window';

/** Sessions closed before installing, in this order, after the default session. */
const UPDATE_SESSION_PARTITIONS = [MAIN_PARTITION, BACKGROUND_PARTITION, 'persist:url-preview'];
const FLUSH_MS = 2000;
const FILES_RELEASED_MS = 500;
/** ASFW_ANY, which is -1 in the Windows API. */
const ANY_PROCESS = 0xffff_ffff;

/** The used functions of `koffi`, which calls the Windows API. Only packages for Windows contain it. */
interface NativeCalls {
  load(library: string): { func(signature: string): (process: number) => number };
}

async function attempt(what: string, run: () => unknown): Promise<void> {
  try {
    await run();
  } catch (error) {
    console.warn(`[update] ${what} failed:`, error);
  }
}

async function destroyAllBrowserSurfaces(): Promise<void> {
  for (const contents of webContents.getAllWebContents()) {
    if (contents.isDestroyed()) continue;
    await attempt('Closing a page', () => {
      contents.removeAllListeners('will-prevent-unload');
      contents.stop();
      contents.close();
    });
  }
  for (const window of BrowserWindow.getAllWindows()) {
    if (window.isDestroyed()) continue;
    await attempt('Closing a window', () => {
      window.removeAllListeners('close');
      window.destroy();
    });
  }
}

async function shutdownAllSessions(): Promise<void> {
  for (const name of ['', ...UPDATE_SESSION_PARTITIONS]) {
    await attempt(`Closing the connections of "${name}"`, () =>
      (name ? session.fromPartition(name) : session.defaultSession).closeAllConnections(),
    );
  }
}

/** Other processes of this application would keep its files locked. */
async function forceKillOtherAppProcessesOnWindows(): Promise<void> {
  if (process.platform !== 'win32') return;
  const { USERDOMAIN, USERNAME } = process.env;
  const filters = [
    `IMAGENAME eq ${app.name}.exe`,
    `PID ne ${process.pid}`,
    `USERNAME eq ${USERDOMAIN}\\${USERNAME}`,
  ];
  const options = filters.flatMap((filter) => ['/FI', filter]);
  await promisify(execFile)('taskkill', ['/F', ...options]).catch(() => {});
}

/**
 * Allows the installer to come to the foreground, since this process has no window left from which it could
 * take over.
 */
async function allowInstallerForegroundOnWindows(): Promise<void> {
  if (process.platform !== 'win32') return;
  await attempt('Letting the installer come forward', () => {
    const { load } = createRequire(builtFile('host/main.cjs'))('koffi') as NativeCalls;
    const allowed = load('user32.dll').func('int __stdcall AllowSetForegroundWindow(uint32_t)')(ANY_PROCESS);
    if (!allowed) throw new Error('refused by the system');
  });
}

/** Prepares for the installer of an update: closes everything that could keep a file of the application open. */
export async function releaseApplicationFiles(): Promise<void> {
  await destroyAllBrowserSurfaces();
  await shutdownAllSessions();
  await flushCrashReports(FLUSH_MS);
  await forceKillOtherAppProcessesOnWindows();
  await pause(FILES_RELEASED_MS);
  await allowInstallerForegroundOnWindows();
}
