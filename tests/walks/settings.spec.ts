import { expect, test } from './client';

test('changes the name and phone number, then deletes the account and all local data', async ({ client }) => {
  const page = await client.open('/chat', 'complete');
  const menu = page.getByRole('button', { name: /账号菜单/ });
  const settings = page.getByRole('dialog', { name: '设置' });
  const code = page.getByRole('textbox', { name: /验证码/ });
  const openSettings = async () => {
    await menu.click();
    await page.getByRole('menuitem', { name: '设置' }).click();
  };
  await page.getByRole('textbox', { name: /输入/ }).first().fill('给汉堡的客户写一封开发信');

  await openSettings();
  await settings.getByRole('textbox', { name: '昵称' }).fill('林远航');
  await page.keyboard.press('Enter');
  await expect(settings).toBeHidden();
  await expect(menu).toContainText('林远航');

  await openSettings();
  await settings.getByRole('tab', { name: '账号与安全' }).click();
  await settings.getByRole('button', { name: /手机号码/ }).click();
  await code.fill('123456');
  await page.keyboard.press('Enter');
  await page.getByRole('textbox', { name: '新手机号' }).fill('13911112222');
  await code.fill('123456');
  await page.keyboard.press('Enter');
  await expect(settings.getByText('139******22')).toBeVisible();

  const stored = () => page.evaluate(() => Object.keys(localStorage).join());
  await expect.poll(stored).toContain('sw.draft.');
  await settings.getByRole('button', { name: '账号注销' }).click();
  await code.fill('123456');
  await page.keyboard.press('Enter');
  await page.getByRole('button', { name: '确认注销' }).click();
  await expect(page.getByText('账号已成功注销')).toBeVisible();
  expect(await stored()).toBe('@sable-wren/device-id');
  const asked = await page.evaluate(() => String((window as { hostCalls?: unknown }).hostCalls));
  expect(asked).toContain('clear-webview-storage,persist:url-preview');
});
