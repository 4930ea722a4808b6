// @ts-check
/** Starts the desktop host: on Electron itself, or on the stand-in where Electron's binary cannot be had. */
import { spawn, spawnSync } from 'node:child_process';
import { createRequire } from 'node:module';
import { join } from 'node:path';
import { giveUp, root } from './setup.mjs';

const OVERRIDE = 'ELECTRON_OVERRIDE_DIST_PATH';

/** What must stand in the environment for `electron` to be found. @returns {Record<string, string>} */
export function electronEnvironment() {
  if (process.env[OVERRIDE]) return { [OVERRIDE]: process.env[OVERRIDE] };
  const standIn = process.platform === 'linux';
  // Fetches the binary unless it is there already.
  const fetched = spawnSync(process.execPath, [join(root, 'node_modules/electron/install.js')], {
    stdio: standIn ? 'ignore' : 'inherit',
  });
  if (fetched.status === 0) return {};
  if (standIn) return { [OVERRIDE]: join(root, 'tools/electron-standin') };
  return giveUp('Electron could not be fetched: check the network, then run the command again.');
}

/**
 * @param {{ args?: string[], env?: Record<string, string> }} [options]
 * @returns {import('node:child_process').ChildProcess}
 */
export function launchElectron({ args = [], env = {} } = {}) {
  const own = electronEnvironment();
  Object.assign(process.env, own);
  const electron = String(createRequire(import.meta.url)('electron'));
  return spawn(electron, [root, ...args], { stdio: 'inherit', env: { ...process.env, ...env } });
}
