// @ts-check
/**
 * Adds to a package what the build does not contain: the deployment's settings, and the native part of
 * `koffi` for Windows.
 */
import { execFileSync } from 'node:child_process';
import { existsSync, readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { parseEnv } from 'node:util';
import { importSource } from '../build/import-source.mjs';

const root = join(import.meta.dirname, '../..');

/** Reads only the client's settings from the text of an `.env` file, which may also contain secrets. @param {string} text */
export async function deploymentSettings(text) {
  /** @type {{ module: typeof import('../../shared/src/core/settings.ts') }} */
  const { module } = await importSource(join(root, 'shared/src/core/settings.ts'));
  const found = parseEnv(text);
  return Object.fromEntries(module.DEPLOYMENT_SETTINGS.map((name) => [name, found[name]]));
}

/** Installs the Windows binary of `koffi`: npm skips binaries for other systems, but Macs also build Windows packages. */
function installWindowsCalls() {
  const name = '@koromix/koffi-win32-x64';
  if (existsSync(join(root, 'node_modules', name))) return;
  const { version } = JSON.parse(readFileSync(join(root, 'node_modules/koffi/package.json'), 'utf8'));
  execFileSync('npm', ['install', '--no-save', '--force', '--no-audit', '--no-fund', `${name}@${version}`], {
    cwd: root,
    stdio: 'inherit',
    shell: process.platform === 'win32',
  });
}

/** @param {{ electronPlatformName: string }} target */
export default async function beforePack({ electronPlatformName }) {
  const settings = await deploymentSettings(readFileSync(join(root, '.env.deploy'), 'utf8'));
  if (!settings['SSE_BASE_URL'] || !settings['SUPABASE_URL'])
    throw new Error(
      '.env.deploy names no service: fill in SSE_BASE_URL and SUPABASE_URL (see .env.example).',
    );
  writeFileSync(join(root, 'dist/host/deployment.json'), JSON.stringify(settings, null, 2));
  if (electronPlatformName === 'win32') installWindowsCalls();
}
