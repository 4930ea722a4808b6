import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { _electron, expect, test } from '@playwright/test';
import { localDeployment } from '../../tools/build/deployment.mjs';
import { root } from '../../tools/setup.mjs';
import { nextPage } from './host';

test('signs in with WeChat through a window of the real host', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'sign-in-'));
  const env = {
    ...(process.env as Record<string, string>),
    LANCE_CLIENT_DIR: join(root, 'dist/client'),
    LANCE_USER_DATA: folder,
    LANCE_DEPLOYMENT: JSON.stringify(localDeployment(process.env['LANCE_SERVICE'] ?? '', 'sign-in-window')),
  };
  const app = await _electron.launch({ args: [root], cwd: root, env });
  const page = await app.firstWindow();
  await page.getByRole('checkbox').click();
  const opened = nextPage(app);
  await page.getByRole('button', { name: '微信登录' }).click();
  await (await opened).getByRole('button', { name: '同意', exact: true }).click();
  await expect(page.getByRole('dialog', { name: '登录' })).toBeHidden();
  expect(await page.evaluate(() => localStorage.getItem('sw.auth.user_id'))).toBeTruthy();
  await app.close();
  rmSync(folder, { recursive: true, force: true });
});
