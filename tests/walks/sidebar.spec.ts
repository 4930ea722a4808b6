import type { Page } from '@playwright/test';
import { expect, test } from './client';

const sidebar = (page: Page) => page.getByRole('navigation', { name: '主导航' });
const widthOf = async (page: Page) => Math.round((await sidebar(page).boundingBox())?.width ?? 0);

/** Sends an API request with the signed-in user's token. */
const call = (page: Page, method: string, path: string, body: unknown) =>
  page.evaluate(
    async ([base, verb, json]) => {
      const headers = {
        authorization: `Bearer ${localStorage.getItem('sw.auth.access_token')}`,
        'content-type': 'application/json',
      };
      await fetch(base!, { method: verb!, headers, body: json! });
    },
    [path, method, JSON.stringify(body)],
  );

test('all areas can be opened with the keyboard at several window widths', async ({ client }) => {
  const page = await client.open('/chat', 'complete');
  const routes = {
    客户: 'customer',
    客户背调: 'bgcheck',
    智能体: 'agent',
    智能触达: 'outreach',
    邮件: 'email',
    企业档案: 'knowledge-base',
    文件管理: 'knowledge-base/files',
    聊天: 'chat',
  };
  for (const width of [1400, 1024, 800]) {
    await page.setViewportSize({ width, height: 900 });
    await page.getByRole('button', { name: '收起侧边栏' }).last().click();
    await expect.poll(() => widthOf(page)).toBe(72);
    for (const [name, route] of Object.entries(routes)) {
      const entry = sidebar(page).getByRole('button', { name: new RegExp(`^${name}(?! ·)([ ，]|$)`) });
      await entry.focus();
      await page.keyboard.press('Enter');
      await expect(page).toHaveURL(new RegExp(`#/${route}$`));
      await expect(entry).toHaveAttribute('aria-current', 'page');
    }
  }
});

test('the sidebar can be resized and collapsed, and stays collapsed after a reload', async ({ client }) => {
  const page = await client.open('/chat', 'complete');
  const edge = await page.getByRole('separator', { name: '调整侧边栏宽度' }).boundingBox();
  const [x, y] = [edge!.x + 5, 500];
  await page.mouse.move(x, y);
  await page.mouse.down();
  await page.mouse.move(x + 120, y, { steps: 4 });
  expect(await widthOf(page)).toBe(400);
  await page.mouse.move(x - 400, y);
  await page.mouse.up();
  await page.mouse.move(x + 50, y);
  expect(await widthOf(page)).toBe(240);

  await sidebar(page).getByRole('button', { name: '收起侧边栏' }).click();
  expect(await widthOf(page)).toBe(72);
  await page.reload();
  await expect.poll(() => widthOf(page)).toBe(72);
  await sidebar(page).getByRole('button', { name: '展开侧边栏' }).last().click();
  expect(await widthOf(page)).toBe(280);
});

test('finds, opens, renames, pins and deletes one of many chats', async ({ client }) => {
  const page = await client.open('/chat', 'complete');
  await expect(sidebar(page).getByText('Bluefjord AS 采购负责人')).toBeAttached();
  await Promise.all(
    Array.from({ length: 130 }, (_, index) =>
      call(page, 'POST', `${client.world}/web/chats`, { name: `询盘 ${index}` }),
    ),
  );
  const rows = sidebar(page).locator('[data-chat]');
  await page.route(/\/chats\?page=[2-9]/, async (route) => {
    await sidebar(page).locator('[data-chat]:focus').waitFor();
    await route.continue();
  });
  await page.reload();
  await expect(sidebar(page).getByText(/^询盘/).first()).toBeVisible();
  expect(await rows.count()).toBeLessThan(60);

  // The focused row keeps the focus when the rest of a long list arrives.
  await rows.nth(3).focus();
  await expect(sidebar(page).locator('[data-index]').first()).toBeAttached();
  await expect(rows.nth(3)).toBeFocused();
  await page.unrouteAll();
  // Arrow keys also reach rows that were not rendered initially.
  for (let step = 0; step < 30; step += 1) await page.keyboard.press('ArrowDown');
  await expect(page.locator('[data-chat]:focus')).toBeInViewport();
  await sidebar(page).getByRole('button', { name: '回到导航顶部' }).click();

  const search = page.getByPlaceholder('搜索对话...');
  await search.fill('询盘 42');
  const found = sidebar(page).getByRole('button', { name: /^询盘 42/ });
  await found.click();
  await expect(page).toHaveURL(/#\/chat\/\d+$/);
  await expect(found).toHaveAttribute('aria-current', 'true');

  await found.click({ button: 'right' });
  await page.getByRole('menuitem', { name: '编辑名称' }).click();
  await expect(page.getByRole('textbox', { name: '对话名称' })).toBeFocused();
  await page.keyboard.press('ControlOrMeta+a');
  await page.keyboard.type('询盘 42 土耳其');
  await page.keyboard.press('Enter');
  const renamed = sidebar(page).getByRole('button', { name: /^询盘 42 土耳其/ });
  await expect(renamed).toBeVisible();

  await renamed.hover();
  await renamed.getByRole('button', { name: '更多操作' }).click();
  await page.getByRole('menuitem', { name: '置顶' }).click();
  await expect(sidebar(page).getByRole('heading', { name: '已置顶' })).toBeVisible();

  await renamed.focus();
  await page.keyboard.press('Tab');
  await page.keyboard.press('ArrowUp');
  await page.keyboard.press('Enter');
  await page.getByRole('button', { name: '确认' }).click();
  await expect(renamed).toHaveCount(0);
  await page.reload();
  await search.fill('土耳其');
  await expect(sidebar(page).getByText('没有找到相关对话')).toBeVisible();
});

test("signing out removes the user's session and name", async ({ client }) => {
  const page = await client.open('/customer', 'complete');
  await page.getByRole('button', { name: /账号菜单/ }).click();
  await page.getByRole('menuitem', { name: '登出' }).click();
  await expect(page).toHaveURL(/#\/chat$/);
  await expect(page.getByRole('dialog', { name: '登录' })).toBeVisible();
  await expect(sidebar(page)).not.toContainText('林知远');
  expect(await page.evaluate(() => localStorage.getItem('sw.auth.access_token'))).toBeNull();
});
