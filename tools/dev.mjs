// @ts-check
/**
 * `npm run dev`: serves page and service with live updates and opens the window. `npm run gallery`: opens the
 * gallery page instead.
 */
import { spawnSync } from 'node:child_process';
import { existsSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { exitWithError, local, root, setUp } from './setup.mjs';

await setUp();
const [target = 'window'] = process.argv.slice(2);
const { createServer } = await import('vite');
const server = await createServer({ configFile: join(root, 'vite.config.ts') });
await server
  .listen(Number(process.env['PORT'] ?? 0) || undefined)
  .catch((/** @type {Error} */ error) =>
    exitWithError(`The development server did not start: ${error.message}`),
  );
const address = server.resolvedUrls?.local[0]?.replace(/\/$/, '') ?? '';
const serverFile = join(local, 'dev.json');
const content = JSON.stringify({ address });
writeFileSync(serverFile, content);
process.on('exit', () => {
  // Another server may have replaced the file.
  if (existsSync(serverFile) && readFileSync(serverFile, 'utf8') === content) rmSync(serverFile);
});
for (const signal of /** @type {const} */ (['SIGINT', 'SIGTERM'])) process.on(signal, () => process.exit());
console.log(`Client: ${address}/#/chat\nGallery: ${address}/gallery.html`);

if (target === 'gallery') {
  const open = { darwin: 'open', win32: 'explorer' }[/** @type {string} */ (process.platform)] ?? 'xdg-open';
  spawnSync(open, [`${address}/gallery.html`], { stdio: 'ignore' });
} else if (target === 'window') {
  const { build } = await import('./build.mjs');
  const { launchElectron } = await import('./electron.mjs');
  await build({ ifChanged: true });
  const client = launchElectron({
    env: { LANCE_DEV_SERVER: address, LANCE_USER_DATA: join(local, 'user-data-dev') },
  });
  process.on('exit', () => client.kill());
  client.on('exit', () => process.exit());
}
