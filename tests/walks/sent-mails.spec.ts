import { expect, test } from './client';
import { atBothSizes, clickAtBothSizes } from './window-sizes';

test('opens an unread reply from the dashboard, marks it as read and translates it', async ({ client }) => {
  const asked: string[] = [];
  const page = await client.open('/outreach?tab=dashboard', 'complete');
  page.on('request', (request) => asked.push(request.url()));
  const rows = page.locator('[data-record]');
  const figure = page.getByRole('button', { name: /^未读回复/ });
  const count = Number((await figure.textContent())?.match(/\d+/)?.[0]);
  await clickAtBothSizes(figure);
  await expect(rows).toHaveCount(count);
  const badge = (unread: number) => page.getByLabel(`发信记录，${unread} 条未读客户回复`);
  await atBothSizes(page, () => expect(badge(count)).toBeVisible());

  // The second mail contains a tracking pixel, which must not be loaded.
  await clickAtBothSizes(rows.nth(1));
  const mail = page.getByRole('article');
  await atBothSizes(page, () => expect(mail.getByText('camping lanterns')).toBeVisible());
  await expect(badge(count - 1)).toBeVisible();
  await clickAtBothSizes(mail.getByRole('radio', { name: '译文' }).first());
  await atBothSizes(page, () => expect(mail.getByText(/^Lin，你好：/)).toBeVisible());
  expect(asked.filter((address) => address.includes('/web/tracking/'))).toEqual([]);

  // The filter is reset after leaving the tab.
  await page.getByRole('button', { name: '数据看板' }).first().click();
  await page.getByRole('heading', { name: '需要我处理' }).waitFor();
  await expect(figure).toContainText(String(count - 1));
  await badge(count - 1).click();
  const records = page.getByRole('region', { name: '发信记录' });
  await expect(records.getByRole('tab', { name: '全部', selected: true })).toBeVisible();
});
