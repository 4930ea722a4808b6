import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { _electron, test as base, type ElectronApplication, type Page } from '@playwright/test';
import { electronEnvironment } from '../../tools/electron.mjs';
import { root } from '../../tools/setup.mjs';

Object.assign(process.env, electronEnvironment());

/** A page that stands where the client would be: the host does not care what it shows. */
const CLIENT_PAGE = `<!doctype html><meta charset="utf-8"><title>client</title>
<script type="application/json" id="deployment">{}</script>`;

export interface Host {
  app: ElectronApplication;
  page: Page;
  /** The environment of this host, for a second start of the same one. */
  env: Record<string, string>;
  /** A folder that ends with the test; the client's page lies in its `client`. */
  folder: string;
}

/** A running host of the test's own, with its own stored data. */
export const test = base.extend<{ hostEnv: Record<string, string>; host: Host }>({
  hostEnv: [{}, { option: true }],
  host: async ({ hostEnv }, use) => {
    const folder = mkdtempSync(join(tmpdir(), 'host-'));
    writeFileSync(join(folder, 'index.html'), CLIENT_PAGE);
    const env = {
      ...(process.env as Record<string, string>),
      LANCE_CLIENT_DIR: folder,
      LANCE_USER_DATA: join(folder, 'data'),
      ...hostEnv,
    };
    const app = await _electron.launch({ args: [root], cwd: root, env });
    const page = await app.firstWindow();
    await page.waitForFunction(() => document.title === 'client');
    await use({ app, page, env, folder });
    await app.close();
    rmSync(folder, { recursive: true, force: true });
  },
});
export { expect } from '@playwright/test';
