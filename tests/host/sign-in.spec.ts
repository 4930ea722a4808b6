import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { _electron, expect, test } from '@playwright/test';
import { localDeployment } from '../../tools/build/deployment.mjs';
import { root } from '../../tools/setup.mjs';
import { withdrawNotice } from '../walks/client';
import { nextPage } from './host';

test('signs in with WeChat through a window of the real host, and forgets its user at sign-out', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'sign-in-'));
  const env = {
    ...(process.env as Record<string, string>),
    LANCE_CLIENT_DIR: join(root, 'dist/client'),
    LANCE_USER_DATA: folder,
    LANCE_DEPLOYMENT: JSON.stringify(localDeployment(process.env['LANCE_SERVICE'] ?? '', 'sign-in-window')),
  };
  await withdrawNotice(`${process.env['LANCE_SERVICE']}/w/sign-in-window`);
  const app = await _electron.launch({ args: [root], cwd: root, env });
  const page = await app.firstWindow();
  await page.getByRole('checkbox').click();
  const opened = nextPage(app);
  await page.getByRole('button', { name: '微信登录' }).click();
  await (await opened).getByRole('button', { name: '同意', exact: true }).click();
  await expect(page.getByRole('dialog', { name: '登录' })).toBeHidden();
  expect(await page.evaluate(() => localStorage.getItem('sw.auth.user_id'))).toBeTruthy();

  // The stand-in for Electron reads the cookies of a session through one of its windows.
  await app.evaluate(async ({ BrowserWindow, session }) => {
    await new BrowserWindow({ show: false }).loadURL('about:blank');
    await session.defaultSession.cookies.set({
      url: 'https://open.weixin.example',
      name: 'user',
      value: '1',
    });
  });
  const cookies = () =>
    app.evaluate(async ({ session }) => (await session.defaultSession.cookies.get({})).length);
  expect(await cookies()).toBe(1);
  // New users of WeChat are asked for their phone number.
  await page.getByRole('dialog', { name: '手机号绑定' }).getByRole('button', { name: '退出登录' }).click();
  await expect.poll(cookies).toBe(0);
  await app.close();
  rmSync(folder, { recursive: true, force: true });
});
