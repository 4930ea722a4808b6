// @ts-check
/** Starts the built local service, or uses the one that is already running for this checkout. */
import { spawn } from 'node:child_process';
import { existsSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { local, root } from './setup.mjs';

const RUNNING = join(local, 'service.json');

async function running() {
  if (!existsSync(RUNNING)) return null;
  const { origin } = JSON.parse(readFileSync(RUNNING, 'utf8'));
  const alive = await fetch(`${origin}/w/local/standin`).then(
    (answer) => answer.ok,
    () => false,
  );
  return alive ? String(origin) : null;
}

/**
 * @param {{ dataFile?: string, port?: string, shared?: boolean }} [options]
 * @returns {Promise<{ origin: string, stop(signal?: NodeJS.Signals): void }>}
 */
export async function startLocalService({ dataFile, port, shared = false } = {}) {
  const existing = shared ? await running() : null;
  if (existing) return { origin: existing, stop() {} };
  const child = spawn(process.execPath, ['dist/service/server.js'], {
    cwd: root,
    stdio: ['ignore', 'pipe', 'inherit'],
    env: {
      ...process.env,
      PORT: port ?? process.env['PORT'] ?? '0',
      ...(dataFile ? { LANCE_DATA_FILE: dataFile } : {}),
    },
  });
  const origin = await new Promise((resolve) => {
    let output = '';
    child.stdout.on('data', (data) => {
      output += data;
      const found = /listening on (http:\/\/\S+)/.exec(output);
      if (found) resolve(found[1]);
      else process.stdout.write(data);
    });
    // The service has printed the reason.
    child.on('exit', () => process.exit(1));
  });
  if (shared) writeFileSync(RUNNING, JSON.stringify({ origin }));
  return {
    origin,
    stop(signal) {
      child.removeAllListeners('exit');
      child.kill(signal);
      if (shared) rmSync(RUNNING, { force: true });
    },
  };
}
