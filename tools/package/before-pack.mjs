// @ts-check
/** What a package needs beside the build: the deployment's settings, and what `koffi` calls Windows with. */
import { execFileSync } from 'node:child_process';
import { existsSync, readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { parseEnv } from 'node:util';
import { runnerImport } from 'vite';

const root = join(import.meta.dirname, '../..');

/** The client's settings in the text of an `.env` file, and nothing else that it may hold. @param {string} text */
export async function deploymentSettings(text) {
  /** @type {{ module: typeof import('../../shared/src/core/settings.ts') }} */
  const { module } = await runnerImport(join(root, 'shared/src/core/settings.ts'), {
    resolve: { alias: { '@': join(root, 'shared/src') } },
  });
  const found = parseEnv(text);
  return Object.fromEntries(module.DEPLOYMENT_SETTINGS.map((name) => [name, found[name]]));
}

/** npm leaves out what is for other systems, and a Mac packages for Windows too. */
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
