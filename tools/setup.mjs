// @ts-check
/** Installs everything that a new machine needs. Uses only Node, since packages may not be installed yet. */
import { execFileSync, spawn, spawnSync } from 'node:child_process';
import { existsSync, mkdirSync, readFileSync } from 'node:fs';
import { dirname, join } from 'node:path';

// Checked first, because older versions lack functions used below.
const [major = 0, minor = 0] = process.versions.node.split('.').map(Number);
if (major < 20 || major === 21 || (major === 20 && minor < 19) || (major === 22 && minor < 12))
  exitWithError(
    `Node 20.19, 22.12 or newer is needed, this is ${process.version}: install one from nodejs.org.`,
  );

export const root = dirname(import.meta.dirname);
export const local = join(root, '.local');

const END_SIGNALS = /** @type {const} */ (['SIGINT', 'SIGTERM']);

/** Exits with an error message that tells the user what to do. @returns {never} @param {string} sentence */
export function exitWithError(sentence) {
  console.error(`\n${sentence}\n`);
  process.exit(1);
}

const hasCommand = (/** @type {string} */ command) =>
  spawnSync('sh', ['-c', `command -v ${command}`], { stdio: 'ignore' }).status === 0;

/** @param {string} file @returns {Record<string, { version?: string, integrity?: string, optional?: boolean }>} */
const packagesIn = (file) => JSON.parse(readFileSync(file, 'utf8')).packages;

/** Whether the installed packages match the lock file, according to npm's list of installed packages. */
function packagesAreInstalled() {
  const list = join(root, 'node_modules/.package-lock.json');
  if (!existsSync(list)) return false;
  const installed = packagesIn(list);
  return Object.entries(packagesIn(join(root, 'package-lock.json'))).every(([path, lockedPackage]) => {
    const found = installed[path];
    // Optional packages may be for other systems.
    if (!found) return path === '' || lockedPackage.optional === true;
    return found.version === lockedPackage.version && found.integrity === lockedPackage.integrity;
  });
}

export async function installPackages() {
  if (packagesAreInstalled()) return;
  console.log('Installing packages…');
  const npm = spawn('npm', ['ci', '--include=dev', '--no-audit', '--no-fund', '--loglevel=error'], {
    cwd: root,
    stdio: 'inherit',
    shell: process.platform === 'win32',
  });
  // An interrupted npm would continue for half a minute and then delete what the next attempt has installed.
  const stop = () => {
    npm.kill('SIGKILL');
    process.exit(1);
  };
  for (const signal of END_SIGNALS) process.on(signal, stop);
  const status = await new Promise((resolve) => npm.on('exit', resolve).on('error', resolve));
  for (const signal of END_SIGNALS) process.off(signal, stop);
  if (status !== 0)
    exitWithError(
      'The packages could not be installed: fix the problem that npm reports above, usually the network, then run the command again.',
    );
}

/** On Linux, windows and browser tests use these Debian packages. */
const DEBIAN_PACKAGES = {
  chromium: 'chromium',
  'chromium-headless-shell': 'chromium-headless-shell',
  Xvfb: 'xvfb',
  openbox: 'openbox',
  xclip: 'xclip',
  'xdg-open': 'xdg-utils',
};
const FONTS = {
  '/usr/share/fonts/opentype/noto/NotoSansCJK-Regular.ttc': 'fonts-noto-cjk',
  '/usr/share/fonts/truetype/noto/NotoColorEmoji.ttf': 'fonts-noto-color-emoji',
};

function installSystemPackages() {
  if (process.platform !== 'linux') return;
  const missing = Object.entries(DEBIAN_PACKAGES).flatMap(([command, name]) =>
    hasCommand(command) ? [] : [name],
  );
  for (const [file, name] of Object.entries(FONTS)) if (!existsSync(file)) missing.push(name);
  if (!missing.length) return;
  // Other distributions have different names and paths, so the programs may be installed nevertheless.
  if (!hasCommand('apt-get'))
    return console.log(`Perhaps missing, by their names in Debian: ${missing.join(', ')}.`);
  const command = `apt-get install -y ${missing.join(' ')}`;
  if (process.getuid?.() !== 0)
    exitWithError(`These programs are missing; install them with: sudo ${command}`);
  console.log(`Installing ${missing.join(', ')}…`);
  const env = { ...process.env, DEBIAN_FRONTEND: 'noninteractive' };
  const run = (/** @type {string[]} */ ...args) =>
    execFileSync('apt-get', args, { stdio: ['ignore', 'ignore', 'inherit'], env });
  try {
    run('update', '-qq');
    run('install', '-y', '-qq', ...missing);
  } catch {
    exitWithError(`The programs could not be installed: run "${command}" to see the reason.`);
  }
}

/** On other systems, browser tests use the browser downloaded by Playwright. */
export function installBrowser() {
  if (process.platform === 'linux') return;
  const done = spawnSync('npx', ['playwright', 'install', 'chromium'], {
    cwd: root,
    stdio: 'inherit',
    shell: true,
  });
  if (done.status !== 0)
    exitWithError(
      'The test browser could not be fetched: run "npx playwright install chromium" with a network.',
    );
}

export async function setUp() {
  // When npm is killed, its shell ends without a signal to this process.
  const parent = process.ppid;
  if (process.env['npm_lifecycle_event'])
    setInterval(() => process.ppid === parent || process.kill(process.pid, 'SIGTERM'), 1000).unref();
  mkdirSync(local, { recursive: true });
  installSystemPackages();
  await installPackages();
}
