// @ts-check
/** Starts the built local service, or joins the one that this checkout already runs. */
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
  const joined = shared ? await running() : null;
  if (joined) return { origin: joined, stop() {} };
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
    let said = '';
    child.stdout.on('data', (data) => {
      said += data;
      const found = /listening on (http:\/\/\S+)/.exec(said);
      if (found) resolve(found[1]);
      else process.stdout.write(data);
    });
    // It has said why.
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
