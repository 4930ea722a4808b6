import type { Page } from '@playwright/test';
import { expect } from './client';

/** Signs out and signs in as another user through the user interface. */
export async function changeUser(page: Page, world: string, phone: string): Promise<void> {
  await page.getByRole('button', { name: /账号菜单/ }).click();
  await page.getByRole('menuitem', { name: '登出' }).click();
  await expect(page.getByRole('button', { name: /登录/ }).first()).toBeVisible();
  await page.goto(`${world}/#/customer`);
  await page.getByRole('textbox', { name: '手机号' }).fill(phone);
  await page.getByRole('checkbox').check();
  await page.getByRole('button', { name: '继续' }).click();
  await page.getByRole('textbox', { name: '验证码' }).fill('123456');
  await expect(page.getByRole('dialog', { name: '登录' })).toBeHidden();
}
