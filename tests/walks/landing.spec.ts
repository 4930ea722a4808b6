import type { Page } from '@playwright/test';
import { expect, test } from './client';
import { retry } from './retries';
import { LARGE, SMALL } from './window-sizes';

const composer = (page: Page) => page.getByRole('textbox', { name: /输入公司名/ });
const place = async (page: Page) => Math.round((await composer(page).boundingBox())?.y ?? 0);

test('the input of an empty chat stays reachable while scrolling, in a large and a small window', async ({
  client,
  page,
}) => {
  await client.open('/chat', 'complete');
  const tab = page.getByRole('tab', { name: '行业资讯' });
  await expect(page.getByText('十分钟找到 18 家法国太阳能灯买家')).toBeAttached();
  for (const [size, example] of [
    [LARGE, '写一封三句话的开发信'],
    [SMALL, '把展会名片变成跟进计划'],
  ] as const) {
    await page.setViewportSize(size);
    const first = await place(page);
    await composer(page).fill('找法国的');
    await page.getByRole('button', { name: '换一批' }).click();
    await expect(page.getByText(example)).toBeVisible();
    expect(await place(page)).toBe(first);

    await page.getByRole('button', { name: '上滑探索更多澜策的可能' }).click();
    await expect.poll(() => place(page)).toBeGreaterThan(size.height - 100);
    await composer(page).focus();
    await page.keyboard.press('End');
    await page.keyboard.type('买家');
    await expect(composer(page)).toHaveValue('找法国的买家');
    await tab.click();
    await page.getByText('波兰正在成为新的分拨中心').hover();
    await tab.hover();

    await page.getByRole('tab', { name: '案例' }).click();
    await page.getByRole('button', { name: '一封让采购当天回复的开发信' }).hover();
    await page.getByRole('article').filter({ hasText: '一封让采购' }).getByText('做同款').click();
    await expect(composer(page)).toHaveValue(/德国的灯具采购/);
    await expect(composer(page)).toBeInViewport();
    await page.keyboard.press('ControlOrMeta+z');
    await expect(composer(page)).toHaveValue('找法国的买家');

    await page.getByText('嗨，我是外贸专家澜策').scrollIntoViewIfNeeded();
    await page.mouse.wheel(0, -2000);
    await expect.poll(() => place(page)).toBe(first);
    await expect(composer(page)).toBeFocused();
  }
});

test('in a low window nothing covers the input', async ({ client, page }) => {
  await page.setViewportSize({ width: 800, height: 600 });
  await client.open('/chat', 'newcomer');
  const skip = page.getByRole('button', { name: '跳过' });
  await expect(skip).toBeVisible();
  await retry(page, async (soon) => {
    // A press right after the tour has appeared is ignored.
    if (await skip.isVisible()) await skip.click();
    await soon(skip).toBeHidden();
  });
  await expect(page.getByRole('button', { name: '清除全部通知' })).toBeVisible();
  await expect(page.getByRole('button', { name: '填写调查问卷', exact: true })).toBeVisible();
  for (const text of ['找法国的买家', '找法国的买家\n太阳能灯\n有进口记录']) {
    await composer(page).fill(text);
    await composer(page).click({ trial: true });
    await page.getByRole('button', { name: '发送' }).click({ trial: true });
  }
});

test.describe('in a plain browser', () => {
  test.use({ userAgent: 'Mozilla/5.0 Chrome/150.0.0.0 Safari/537.36' });

  test('an embedded page cannot replace the client', async ({ client }) => {
    const page = await client.open('/terms', 'complete');
    await page.route('http://other.example/', (route) =>
      route.fulfill({
        contentType: 'text/html',
        body: `<button onclick="try { top.location = 'http://other.example/sign-in' } catch { document.body.append('blocked') }">more</button>`,
      }),
    );
    await page.route(/\/web\/.*prompt/, async (route) => {
      const response = await route.fetch();
      const body = (await response.text()).replaceAll(
        /"link_url":"http[^"]*"/g,
        '"link_url":"http://other.example/"',
      );
      await route.fulfill({ response, body });
    });
    await page.goto(`${client.world}/#/chat`);
    await page.getByText('欧盟电池新规对出口商意味着什么').first().click();
    const embedded = page.frameLocator('iframe');
    await embedded.getByRole('button', { name: 'more' }).click();
    await expect(embedded.getByText('blocked')).toBeVisible();
  });
});
