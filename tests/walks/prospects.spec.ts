import type { Locator, Page } from '@playwright/test';
import { acceptOffer, expect, test } from './client';

const list = (page: Page | Locator) => page.getByRole('list', { name: '潜客' });
const groups = (page: Page) => page.getByRole('region', { name: '潜客分组' });
const inDialog = (page: Page, name: string) =>
  page.getByRole('dialog').getByRole('button', { name, exact: true });

test('found companies appear in the chat and on the prospects page, and can be tagged, grouped and deleted', async ({
  client,
}) => {
  await client.setAnswerPace(0.2);
  const page = await client.open('/chat', 'complete');
  const press = (name: string | RegExp) => page.getByRole('button', { name, exact: true }).click();

  const pressInBar = (name: string) =>
    page.getByRole('toolbar', { name: '批量操作' }).getByRole('button', { name, exact: true }).click();

  const tickPage = async () => {
    await press('批量操作');
    await page.getByRole('checkbox', { name: '全选当前页' }).click();
  };

  await test.step('search for companies', async () => {
    const composer = page.getByRole('textbox', { name: /输入公司名/ });
    await composer.fill('帮我找波兰的灯具进口商');
    await composer.press('Enter');
    await acceptOffer(page);
    const panel = page.getByRole('complementary', { name: '结果面板' });
    const found = list(panel).getByRole('article');
    await expect(found.first()).toBeVisible();
    const more = panel.getByRole('button', { name: '获取更多客户' });
    await more.click({ trial: true });
    const before = await found.count();
    await more.click();
    await acceptOffer(page);
    await expect.poll(() => found.count()).toBeGreaterThan(before);
  });

  await page.getByRole('button', { name: '客户', exact: true }).click();
  const rows = list(page).getByRole('article');
  await expect(rows.first()).toContainText('波兰');

  await test.step('tag a page of prospects and add them to a group', async () => {
    await tickPage();
    await pressInBar('标记');
    await page.getByRole('dialog').getByRole('checkbox', { name: '已成交' }).click();
    await inDialog(page, '确认添加').click();
    await expect(page.getByRole('dialog')).toHaveCount(0);
    await tickPage();
    await pressInBar('加入公海');
    await page.getByRole('dialog').getByRole('checkbox', { name: '明年再联系' }).click();
    await inDialog(page, '确认加入').click();
    await expect(page.getByRole('dialog')).toHaveCount(0);
  });
  const group = groups(page).getByRole('button', { name: /明年再联系/ });
  await expect(group).toContainText('20');

  await test.step('save a filter', async () => {
    await press('更多条件');
    await page.getByRole('textbox', { name: '核心产业' }).fill('灯具');
    await press('保存为快捷筛选标签');
    await page.getByPlaceholder('输入标签名称').fill('灯具买家');
    await inDialog(page, '保存').click();
    await expect(page.getByRole('dialog')).toHaveCount(0);
  });

  await test.step('delete three prospects and restore one', async () => {
    await groups(page)
      .getByRole('button', { name: /全部潜客/ })
      .click();
    await group.click();
    await expect(rows).toHaveCount(20);
    await press('批量操作');
    for (const at of [0, 1, 2]) await rows.nth(at).getByRole('checkbox').click();
    await pressInBar('移入回收站');
    await inDialog(page, '移入回收站').click();
    await expect(rows).toHaveCount(17);
    await expect(group).toContainText('17');
    await press('回收站');
    await expect(rows).toHaveCount(6);
    await rows.first().getByRole('button', { name: '恢复' }).click();
    await inDialog(page, '恢复').click();
    await expect(rows).toHaveCount(5);
  });

  await page.reload();
  await expect(group).toContainText('18');
  await expect(rows).toHaveCount(18);
  await expect(rows.first()).toContainText('已成交');
  await expect(page.getByRole('button', { name: /^灯具买家/ })).toBeVisible();
  await press('回收站');
  await expect(rows).toHaveCount(5);
});

test('companies open in the side panel with mouse and keyboard', async ({ client }) => {
  const page = await client.open('/customer', 'complete');
  const panel = page.getByRole('complementary', { name: '潜客详情' });
  const tab = (name: string) => panel.getByRole('tab', { name });
  const row = (at: number) => list(page).getByRole('article').nth(at).getByRole('button').first();
  const [first, second] = [await row(0).getAttribute('aria-label'), await row(1).getAttribute('aria-label')];
  await list(page).getByRole('button', { name: '查看完整资料' }).first().click();
  await expect(panel.getByRole('heading', { name: first! })).toBeVisible();
  await row(1).press('Enter');
  const toTab = list(page).getByRole('button', { name: '在标签中打开' });
  await toTab.press('Enter');
  await expect(tab(second!)).toBeFocused();
  await expect(tab(first!)).toHaveCount(1);

  const width = async () => Math.round((await panel.boundingBox())?.width ?? 0);
  const before = await width();
  await panel.getByRole('separator').press('ArrowRight');
  await expect.poll(width).toBe(before - 20);
  await panel.getByRole('button', { name: '关闭面板' }).click();
  await expect(panel).toHaveCount(0);
  await expect(toTab).toBeFocused();
});

test('the mouse wheel over a dialog does not scroll the list behind it', async ({ client }) => {
  const page = await client.open('/customer', 'complete');
  const company = list(page).getByRole('article').first();
  await company
    .getByText(/^https:/)
    .last()
    .click();
  await page.getByRole('dialog').waitFor();
  const place = await company.boundingBox();
  await page.mouse.move(700, 800);
  await page.mouse.wheel(0, 200);
  await page.waitForTimeout(300);
  expect(await company.boundingBox()).toEqual(place);
});

test('the list keeps its scroll position when a company opens and after visiting another page', async ({
  client,
}) => {
  const page = await client.open('/customer', 'complete');
  await page.getByRole('button', { name: '第 2 页' }).click();
  const company = list(page).getByRole('article').nth(10);
  await company.evaluate((row) => row.scrollIntoView());
  await company.getByRole('button', { name: '查看完整资料' }).click();
  const panel = page.getByRole('complementary', { name: '潜客详情' });
  await expect(panel).toBeVisible();
  await expect(company).toBeInViewport({ ratio: 0.9 });
  await page.getByRole('button', { name: '聊天', exact: true }).click();
  await expect(panel).toHaveCount(0);
  await page.getByRole('button', { name: '客户', exact: true }).click();
  await expect(company).toBeInViewport({ ratio: 0.9 });
});

test('the search is kept when the window is resized or reloaded, and reset after visiting another page', async ({
  client,
}) => {
  const page = await client.open('/customer', 'complete');
  const rows = list(page).getByRole('article');
  await page.getByPlaceholder(/搜索公司名/).fill('Nordwind Leuchten');
  await expect(rows).toHaveCount(1);
  await page.getByRole('button', { name: '批量操作' }).click();
  await rows.getByRole('checkbox').click();
  await page.setViewportSize({ width: 600, height: 800 });
  await expect(page.getByRole('button', { name: '退出批量操作' })).toBeVisible();
  await expect(rows).toHaveCount(1);
  await page.setViewportSize({ width: 1400, height: 900 });
  await expect(page.getByPlaceholder(/搜索公司名/)).toHaveValue('Nordwind Leuchten');
  await expect(rows.getByRole('checkbox')).toBeChecked();
  await page.reload();
  await expect(rows).toHaveCount(1);
  await page.getByRole('button', { name: '聊天', exact: true }).click();
  await page.getByRole('button', { name: '客户', exact: true }).click();
  await expect(rows).toHaveCount(20);
});
