import type { FrameLocator, Page } from '@playwright/test';
import { invitationCodeOf } from '../../service/credit/invitation-code';
import { ACCOUNTS } from '../../tools/browser.mjs';
import { expect, test } from './client';

/** The button at the bottom of the sidebar that shows the membership and the points. */
const balance = (page: Page) => page.getByRole('button', { name: /免费背调/ });

/** Buys a plan. The clock is advanced because the simulated payment takes a few seconds. */
async function buy(shop: FrameLocator, plan: string, world: string): Promise<void> {
  await shop.getByRole('region', { name: plan }).getByRole('button').click();
  const dialog = shop.getByRole('dialog');
  const agree = dialog.getByRole('button', { name: '同意并支付' });
  const code = dialog.getByText(/扫码完成支付/);
  await expect(agree.or(code)).toBeVisible();
  if (await agree.isVisible()) await agree.click();
  await expect(code).toBeVisible();
  await fetch(`${world}/standin/clock`, { method: 'POST', body: JSON.stringify({ advance: 12_000 }) });
  await dialog.getByRole('button', { name: '确定' }).click();
}

test('buys a membership, queues a smaller plan and cancels the subscription', async ({ client }) => {
  const page = await client.open('/customer', 'expired');
  await expect(balance(page)).toContainText('非会员');
  await balance(page).click();
  const shop = page.frameLocator('iframe[title=会员中心]');
  await expect(shop.getByRole('region', { name: '标准会员' })).toBeVisible();
  await page.keyboard.press('Escape');
  await expect(page.getByRole('dialog', { name: '会员中心' })).toHaveCount(0);
  await balance(page).click();
  await buy(shop, '标准会员', client.world);
  await expect(shop.getByRole('region', { name: '我的会员' })).toContainText('标准会员');
  await buy(shop, '基础会员', client.world);

  await shop.getByRole('button', { name: '会员时间线' }).click();
  await expect(shop.getByRole('listitem').filter({ hasText: '排队 1' })).toContainText('基础会员');
  await page.keyboard.press('Escape');
  await shop.getByRole('button', { name: '订阅管理' }).click();
  await shop.getByRole('button', { name: '取消订阅' }).click();
  await shop.getByRole('button', { name: '确认取消' }).click();
  await expect(shop.getByText('成功取消自动续费')).toBeVisible();

  await page.getByRole('dialog', { name: '会员中心' }).getByRole('button', { name: '关闭' }).click();
  await expect(balance(page)).toContainText('标准');
  await expect(balance(page)).toContainText('3,260');

  await test.step('a payment completed after closing the membership centre is still credited', async () => {
    await balance(page).click();
    await shop.getByRole('button', { name: /去支付/ }).click();
    await shop.getByRole('button', { name: '同意并支付' }).click();
    await expect(shop.getByText(/扫码完成支付/)).toBeVisible();
    // The code has to be an image, because phone users save it and open it in WeChat.
    await expect(shop.getByRole('img', { name: 'QR code' })).toHaveAttribute('src', /^data:image\/png/);
    await page.getByRole('dialog', { name: '会员中心' }).getByRole('button', { name: '关闭' }).click();
    await fetch(`${client.world}/standin/clock`, {
      method: 'POST',
      body: JSON.stringify({ advance: 12_000 }),
    });
    await expect(balance(page)).not.toContainText('3,260');
  });
});

test.describe('on the web site', () => {
  test.use({
    userAgent: 'Mozilla/5.0 (X11; Linux x86_64) AppleWebKit/537.36 Chrome/150.0.0.0 Safari/537.36',
  });

  test('signing in through an invitation link adds bonus points', async ({ client, page }) => {
    await page.goto(`${client.world}/login?sId=${invitationCodeOf('u-many')}`);
    await page.getByRole('textbox', { name: '手机号' }).fill(ACCOUNTS.newcomer!);
    await page.getByRole('checkbox').click();
    await page.keyboard.press('Enter');
    await page.getByRole('textbox', { name: '验证码' }).fill('246810');
    await expect(page.getByText('好友邀请奖励')).toBeVisible();
    await expect(balance(page)).toContainText('150');
    await expect(page).not.toHaveURL(/sId/);
  });
});
