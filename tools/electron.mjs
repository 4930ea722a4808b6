// @ts-check
/** Starts the desktop host in Electron, or in the stand-in where Electron's binary cannot be downloaded. */
import { spawn, spawnSync } from 'node:child_process';
import { createRequire } from 'node:module';
import { join } from 'node:path';
import { exitWithError, root } from './setup.mjs';

const OVERRIDE = 'ELECTRON_OVERRIDE_DIST_PATH';

/** Makes `electron` available to this process and its child processes. */
export function findElectron() {
  if (process.env[OVERRIDE]) return;
  const standIn = process.platform === 'linux';
  // Downloads the binary unless it exists already.
  const fetched = spawnSync(process.execPath, [join(root, 'node_modules/electron/install.js')], {
    stdio: standIn ? 'ignore' : 'inherit',
  });
  if (fetched.status === 0) return;
  if (!standIn)
    exitWithError('Electron could not be fetched: check the network, then run the command again.');
  process.env[OVERRIDE] = join(root, 'tools/electron-standin');
}

/**
 * @param {{ args?: string[], env?: Record<string, string> }} [options]
 * @returns {import('node:child_process').ChildProcess}
 */
export function launchElectron({ args = [], env = {} } = {}) {
  findElectron();
  const electron = String(createRequire(import.meta.url)('electron'));
  return spawn(electron, [root, ...args], { stdio: 'inherit', env: { ...process.env, ...env } });
}
