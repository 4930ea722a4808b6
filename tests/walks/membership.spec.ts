import type { FrameLocator, Page } from '@playwright/test';
import { invitationCodeOf } from '../../service/credit/invitations';
import { ACCOUNTS } from '../../tools/browser.mjs';
import { expect, test } from './client';

/** The button at the sidebar's foot says what the user has. */
const figures = (page: Page) => page.getByRole('button', { name: /免费背调/ });

/** Buys what a plan offers; whoever scans the code takes a while. */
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

test('in the preview somebody becomes a member, lets a smaller plan follow and ends the monthly payment', async ({
  client,
}) => {
  const page = await client.open('/customer', 'expired');
  await expect(figures(page)).toContainText('非会员');
  await figures(page).click();
  const shop = page.frameLocator('iframe[title=会员中心]');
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
  await expect(figures(page)).toContainText('标准');
  await expect(figures(page)).toContainText('3,260');

  await test.step('a code that is paid only after the centre was closed', async () => {
    await figures(page).click();
    await shop.getByRole('button', { name: /去支付/ }).click();
    await shop.getByRole('button', { name: '同意并支付' }).click();
    await expect(shop.getByText(/扫码完成支付/)).toBeVisible();
    // WeChat reads and saves pictures alone: whoever pays on his phone cannot scan its screen.
    await expect(shop.getByRole('img', { name: 'QR code' })).toHaveAttribute('src', /^data:image\/png/);
    await page.getByRole('dialog', { name: '会员中心' }).getByRole('button', { name: '关闭' }).click();
    await fetch(`${client.world}/standin/clock`, {
      method: 'POST',
      body: JSON.stringify({ advance: 12_000 }),
    });
    await expect(figures(page)).not.toContainText('3,260');
  });
});

test.describe('on the web site', () => {
  test.use({
    userAgent: 'Mozilla/5.0 (X11; Linux x86_64) AppleWebKit/537.36 Chrome/150.0.0.0 Safari/537.36',
  });

  test("whoever follows a friend's link and signs in gets points for it", async ({ client, page }) => {
    await page.goto(`${client.world}/login?sId=${invitationCodeOf('u-many')}`);
    await page.getByRole('textbox', { name: '手机号' }).fill(ACCOUNTS.newcomer!);
    await page.getByRole('checkbox').click();
    await page.keyboard.press('Enter');
    await page.getByRole('textbox', { name: '验证码' }).fill('246810');
    await expect(page.getByText('好友邀请奖励')).toBeVisible();
    await expect(figures(page)).toContainText('150');
    await expect(page).not.toHaveURL(/sId/);
  });
});
