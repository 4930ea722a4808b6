import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { _electron, test as base, type ElectronApplication, type Page } from '@playwright/test';
import { findElectron } from '../../tools/electron.mjs';
import { root } from '../../tools/setup.mjs';

findElectron();

/** A minimal page in place of the client; the host does not depend on its content. */
const CLIENT_PAGE = `<!doctype html><meta charset="utf-8"><title>client</title>
<script type="application/json" id="deployment">{}</script><body></body>`;

export interface Host {
  app: ElectronApplication;
  page: Page;
  /** A local web site. `callback` is the address that a sign-in redirects to. */
  site: { address: string; callback: string };
  /** Environment variables of this host, for starting a second process with the same data. */
  env: Record<string, string>;
  /** Temporary folder that contains the client page; deleted after the test. */
  folder: string;
}

async function openSite() {
  const server = createServer((request, response) => {
    if (request.url === '/silent') return;
    response.setHeader('access-control-allow-origin', '*');
    response.setHeader('content-type', 'text/html');
    if (request.url === '/go') response.writeHead(302, { location: `/signed-in?code=c7` });
    response.end('<title>site</title>');
  });
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve));
  const address = `http://127.0.0.1:${(server.address() as AddressInfo).port}/`;
  return { address, callback: address.slice(0, -1), close: () => server.closeAllConnections() };
}

/** Playwright waits until no child process of the host holds its output, so those that survive ten seconds are killed. */
async function closeHost(app: ElectronApplication, pid: number): Promise<void> {
  const killing = setTimeout(() => process.kill(-pid, 'SIGKILL'), 10_000);
  await app.close();
  clearTimeout(killing);
}

/** Starts a separate host with its own data folder for each test. */
export const test = base.extend<{ hostEnv: Record<string, string>; host: Host }>({
  hostEnv: [{}, { option: true }],
  host: async ({ hostEnv }, run) => {
    const folder = mkdtempSync(join(tmpdir(), 'host-'));
    writeFileSync(join(folder, 'index.html'), CLIENT_PAGE);
    const site = await openSite();
    const env = {
      ...(process.env as Record<string, string>),
      LANCE_CLIENT_DIR: folder,
      LANCE_USER_DATA: join(folder, 'data'),
      LANCE_DEPLOYMENT: JSON.stringify({ SSE_BASE_URL: site.address }),
      ...hostEnv,
    };
    const app = await _electron.launch({ args: [root], cwd: root, env });
    const pid = Number(app.process().pid);
    const page = await app.firstWindow();
    await page.waitForFunction(() => document.title === 'client');
    await run({ app, page, site, env, folder });
    await closeHost(app, pid);
    site.close();
    rmSync(folder, { recursive: true, force: true });
  },
});
/** Waits for the next window to open and load an address other than its initial blank page. */
export async function nextPage(app: ElectronApplication): Promise<Page> {
  const page = await app.waitForEvent('window');
  await page.waitForURL(/^(?!data:|about:)/);
  await page.waitForLoadState();
  return page;
}
export { expect } from '@playwright/test';
