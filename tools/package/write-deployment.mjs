// @ts-check
/** Puts the deployment's settings of `.env.deploy` into the package, and nothing else that the file may hold. */
import { readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { parseEnv } from 'node:util';
import { runnerImport } from 'vite';

const root = join(import.meta.dirname, '../..');

export default async function writeDeployment() {
  /** @type {{ module: typeof import('../../shared/src/core/settings.ts') }} */
  const { module } = await runnerImport(join(root, 'shared/src/core/settings.ts'));
  const found = parseEnv(readFileSync(join(root, '.env.deploy'), 'utf8'));
  const settings = Object.fromEntries(module.DEPLOYMENT_SETTINGS.map((name) => [name, found[name]]));
  if (!settings['SSE_BASE_URL'] || !settings['SUPABASE_URL'])
    throw new Error(
      '.env.deploy names no service: fill in SSE_BASE_URL and SUPABASE_URL (see .env.example).',
    );
  writeFileSync(join(root, 'dist/host/deployment.json'), JSON.stringify(settings, null, 2));
}
