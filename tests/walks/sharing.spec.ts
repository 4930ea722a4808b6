import type { Page } from '@playwright/test';
import { expect, test } from './client';

async function pickAll(page: Page): Promise<void> {
  await page.getByText('按联系难度可以分成三批').hover();
  await page.getByRole('button', { name: '分享', exact: true }).last().click();
  await page.getByRole('checkbox', { name: '全选' }).check();
}

test('shares a chat by link, opens it as a guest and deletes the link', async ({ client, browser }) => {
  const page = await client.open('/chat/101', 'complete');
  await pickAll(page);
  await page.getByRole('button', { name: '创建分享链接' }).click();
  const link = await page.getByRole('textbox', { name: '分享链接' }).inputValue();
  await page.getByRole('button', { name: '关闭弹窗' }).click();

  const visit = await browser.newContext({ viewport: { width: 390, height: 800 } });
  const guest = await visit.newPage();
  await guest.goto(link);
  await expect(guest.getByText('按联系难度可以分成三批')).toBeVisible();
  // On phones the companies open on top of the chat.
  const company = guest.getByRole('article').first();
  await expect(company).toBeVisible();
  await expect(company.getByRole('button', { name: /标签|分组/ })).toHaveCount(0);

  // The owner of the chat can continue it.
  await page.goto(link);
  await page.getByRole('button', { name: '去对话' }).click();
  await expect(page).toHaveURL(/chat\/101$/);

  await page.getByRole('button', { name: /账号菜单/ }).click();
  await page.getByRole('menuitem', { name: '我共享的链接' }).click();
  const newest = page.getByRole('list', { name: '共享链接' }).getByRole('listitem').first();
  await newest.getByRole('button', { name: '删除链接' }).click();
  await page.getByRole('button', { name: '确认' }).click();
  await expect(page.getByText('分享链接已删除')).toBeVisible();
  await guest.goto(link);
  await guest.reload();
  await expect(guest.getByText('无效的分享链接')).toBeVisible();
  await visit.close();
});

test('exports a chat as an image that includes the full width of scrollable tables', async ({
  client,
  page,
}) => {
  const table = ['标题'.padEnd(12, '长'), '---']
    .map((cell) => `|${`${cell}|`.repeat(9)}`)
    .join(String.raw`\n`);
  await page.route(/\/chats\/101\/messages/, async (route) => {
    const answer = await route.fetch();
    const body = (await answer.text()).replace('成三批：', String.raw`成三批：\n\n${table}\n\n`);
    await route.fulfill({ response: answer, body });
  });
  await client.open('/chat/101', 'complete');
  await pickAll(page);
  await page.getByRole('button', { name: '分享图片' }).click();
  const preview = page.getByRole('dialog', { name: '分享图片预览' });
  const picture = preview.getByRole('img');
  await expect(picture).toBeVisible();
  // Without the table the image would be 800 px wide at double resolution.
  expect(await picture.evaluate((image: HTMLImageElement) => image.naturalWidth)).toBeGreaterThan(2400);
  const saved = page.waitForEvent('download');
  await preview.getByRole('button', { name: '保存' }).click();
  expect((await saved).suggestedFilename()).toMatch(/^chat-share-\d+\.png$/);
  await expect(page.getByText('图片已下载')).toBeVisible();
});
