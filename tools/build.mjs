// @ts-check
/**
 * Builds the page, the host and the service into `dist/`. With `ifChanged`, builds only what is older than
 * its sources.
 */
import { spawn } from 'node:child_process';
import { existsSync, readdirSync, statSync, utimesSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { exitWithError, installPackages, root } from './setup.mjs';

/** @param {string[]} args */
const vite = (args) =>
  new Promise((resolve, reject) => {
    const child = spawn(
      process.execPath,
      ['node_modules/vite/bin/vite.js', 'build', '--logLevel', 'warn', ...args],
      {
        cwd: root,
        stdio: 'inherit',
        env: { ...process.env, VITE_CONFIG_NATIVE_IGNORE_WARNING: 'true' },
      },
    );
    child.on('exit', (code) =>
      code === 0 ? resolve(undefined) : reject(new Error(`vite build ${args.join(' ')}`)),
    );
  });

const TARGETS = {
  client: { sources: ['renderer', 'shared'], build: () => vite([]) },
  host: {
    sources: ['main', 'shared/src/platform'],
    build: async () => {
      for (const mode of ['main', 'preload', 'guest-preload']) {
        await vite(['-c', 'tools/build/vite.host.config.ts', '--mode', mode]);
      }
    },
  },
  service: {
    sources: ['service', 'shared'],
    build: () => vite(['-c', 'tools/build/vite.service.config.ts']),
  },
};
const COMMON = ['package-lock.json', 'vite.config.ts', 'tools/build'];

/** @param {string} path @returns {number} */
function newest(path) {
  const stat = statSync(path, { throwIfNoEntry: false });
  if (!stat) return 0;
  if (!stat.isDirectory()) return stat.mtimeMs;
  return Math.max(stat.mtimeMs, ...readdirSync(path).map((name) => newest(join(path, name))));
}

export async function build({ ifChanged = false } = {}) {
  const outdated = Object.entries(TARGETS).filter(([name, { sources }]) => {
    const stamp = join(root, 'dist', name, '.built');
    if (!ifChanged || !existsSync(stamp)) return true;
    return (
      Math.max(...[...sources, ...COMMON].map((path) => newest(join(root, path)))) > statSync(stamp).mtimeMs
    );
  });
  if (outdated.length) console.log(`Building ${outdated.map(([name]) => name).join(', ')}…`);
  const started = new Date();
  try {
    await Promise.all(
      outdated.map(async ([name, target]) => {
        await target.build();
        const stamp = join(root, 'dist', name, '.built');
        writeFileSync(stamp, '');
        // Files edited during the build count as changed for the next one.
        utimesSync(stamp, started, started);
      }),
    );
  } catch (error) {
    exitWithError(
      `The build failed (${/** @type {Error} */ (error).message}): fix the errors above, then run the command again.`,
    );
  }
}

if (process.argv[1] === import.meta.filename) {
  await installPackages();
  await build();
}
