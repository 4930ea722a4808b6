import type { Page } from '@playwright/test';
import { expect, test } from './client';

const records = (page: Page) => page.getByRole('region', { name: '发信记录' });
const rows = (page: Page) => page.locator('[data-record]');

for (const size of [
  { width: 1400, height: 1000 },
  { width: 800, height: 600 },
])
  test(`opens an unread reply from the dashboard, marks it as read and translates it, at ${size.width} px`, async ({
    client,
  }) => {
    const asked: string[] = [];
    const page = await client.open('/outreach?tab=dashboard', 'complete');
    page.on('request', (request) => asked.push(request.url()));
    await page.setViewportSize(size);
    const figure = page.getByRole('button', { name: /^未读回复/ });
    const count = Number((await figure.textContent())?.match(/\d+/)?.[0]);
    await figure.click();
    await expect(rows(page)).toHaveCount(count);
    const badge = (unread: number) => page.getByLabel(`发信记录，${unread} 条未读客户回复`);
    await expect(badge(count)).toBeVisible();

    // The second mail contains a tracking pixel, which must not be loaded.
    await rows(page).nth(1).click();
    const mail = page.getByRole('article');
    await expect(mail.getByText('camping lanterns')).toBeVisible();
    await expect(badge(count - 1)).toBeVisible();
    await mail.getByRole('radio', { name: '译文' }).first().click();
    await expect(mail.getByText(/^【译文】Hello Lin/)).toBeVisible();
    expect(asked.filter((address) => address.includes('/web/tracking/'))).toEqual([]);

    // The filter is reset after leaving the tab.
    await page.getByRole('button', { name: '数据看板' }).first().click();
    await page.getByRole('heading', { name: '需要我处理' }).waitFor();
    await expect(figure).toContainText(String(count - 1));
    await badge(count - 1).click();
    await expect(records(page).getByRole('tab', { name: '全部', selected: true })).toBeVisible();
  });
