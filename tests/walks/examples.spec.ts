import { expect, test } from './client';

test('an example shows its companies, and its question can be reused', async ({ client }) => {
  const page = await client.open('/chat', 'complete');
  await page.getByRole('button', { name: '十分钟找到 18 家法国太阳能灯买家' }).first().click();
  const preview = page.getByRole('dialog', { name: '十分钟找到 18 家法国太阳能灯买家' });
  await expect(
    preview.getByText('Vertbois Distribution SARL').filter({ visible: true }).first(),
  ).toBeVisible();
  await preview.getByRole('button', { name: '做同款' }).click();
  await expect(preview).toBeHidden();
  await expect(page.getByRole('textbox', { name: /输入公司名/ })).not.toHaveValue('');
});

test('the membership gift opens automatically, adds its points and is shown only once', async ({
  client,
}) => {
  const page = await client.open('/chat', 'nopoints');
  await page.getByRole('dialog', { name: '会员礼包' }).getByRole('button', { name: '关闭' }).click();
  await expect(page.getByText('会员礼包已到账：300小鱼干')).toBeVisible();
  await expect(page.getByText('300', { exact: true })).toBeVisible();
  await page.reload();
  await expect(page.getByText('加入外贸交流小组').first()).toBeAttached();
  await expect(page.getByRole('dialog')).toHaveCount(0);
});

test('an announcement can still be closed after the window gets smaller', async ({ client }) => {
  const page = await client.open('/chat', 'complete');
  await page.setViewportSize({ width: 1400, height: 1000 });
  const begin = page.getByRole('button', { name: '立即开启企业档案' });
  await page.getByRole('button', { name: /^企业档案：/ }).press('Enter');
  await expect(begin).toBeInViewport();
  await page.setViewportSize({ width: 800, height: 640 });
  const card = page.getByRole('article').filter({ has: begin });
  await expect(card.getByRole('button', { name: '关闭' })).toBeInViewport({ ratio: 1 });
  await expect(begin).toBeInViewport({ ratio: 1 });
});
