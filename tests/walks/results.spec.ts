import type { Page } from '@playwright/test';
import { acceptOffer, expect, test } from './client';

const panel = (page: Page) => page.getByRole('complementary', { name: '结果面板' });
const tab = (page: Page, name: string | RegExp) => panel(page).getByRole('tab', { name });
const composer = (page: Page) => page.getByRole('textbox', { name: /输入公司名/ });

test('searches for buyers, opens a company and its customs records, and requests more results', async ({
  client,
}) => {
  await client.setAnswerPace(0.2);
  const page = await client.open('/chat', 'complete');
  await composer(page).fill('帮我找波兰的灯具进口商');
  await composer(page).press('Enter');
  await acceptOffer(page);

  await expect(tab(page, '波兰灯具进口商')).toHaveAttribute('aria-selected', 'true');
  const companies = panel(page).getByRole('list', { name: '潜客' });
  await expect(companies.getByRole('listitem').first()).toBeVisible();
  const first = companies.getByRole('article').first().getByRole('button').first();
  const name = (await first.getAttribute('aria-label'))!;
  await first.click();
  await companies.getByRole('button', { name: '在标签中打开' }).click();
  await expect(panel(page).getByRole('heading', { name, exact: true })).toBeVisible();
  // `last()`, because the expanded company in the list is still fading out.
  await expect(panel(page).getByText('公司概况').last()).toBeVisible();

  await page.getByRole('button', { name: /的海关数据 已查询到 \d+ 条/ }).click();
  await expect(panel(page).getByRole('heading', { name: /^第 1 轮：\d+ 条$/ })).toBeVisible();
  await expect(panel(page).getByRole('columnheader', { name: '出口商' }).first()).toBeVisible();
  await expect(panel(page).getByRole('tab')).toHaveCount(2);
  await expect(panel(page).getByRole('button', { name: '其余 1 个标签页' })).toBeVisible();

  await client.setAnswerPace(1);
  await page.getByRole('button', { name: '继续找下一批' }).click();
  await expect(page.getByRole('log').getByText('按当前配置再找一批客户')).toBeVisible();
  await acceptOffer(page);
  await expect(page.getByText('澜策正在思考')).toBeVisible();
  await expect(page.getByRole('button', { name: '继续找下一批' })).toHaveCount(0);
});

test('the panel is restored per chat and stays closed after closing it', async ({ client }) => {
  const page = await client.open('/chat/102', 'complete');
  const report = page.getByRole('button', { name: /背景调查报告/ });
  await report.click();
  await expect(panel(page).getByRole('heading', { name: '一、企业概况' })).toBeVisible();
  const open = (chat: number) => page.evaluate((id) => (location.hash = `#/chat/${id}`), chat);

  await open(101);
  await expect(tab(page, /^德国.*灯具进口商/)).toBeVisible();
  await expect(panel(page).getByRole('tab')).toHaveCount(1);
  await panel(page).getByRole('button', { name: '关闭面板' }).click();
  await open(102);
  await expect(panel(page).getByRole('heading', { name: '一、企业概况' })).toBeVisible();
  await page.reload();
  await expect(panel(page).getByRole('heading', { name: '一、企业概况' })).toBeVisible();

  await open(101);
  await expect(page.getByRole('button', { name: '潜客列表', exact: true })).toBeVisible();
  // Longer than the delay after which the panel opens automatically.
  await page.waitForTimeout(900);
  await expect(panel(page)).toHaveCount(0);
});

test("a company shows the assistant's analysis and can be used in a new question", async ({ client }) => {
  const page = await client.open('/chat/117', 'complete');
  await page.getByRole('button', { name: /Bluefjord AS的AI分析/ }).click();
  await expect(panel(page).getByRole('heading', { name: '判断依据' })).toBeInViewport();
  await panel(page).getByRole('button', { name: '定制开发信' }).click();
  await expect(composer(page)).toHaveText('请帮我针对以上公司定制对应的开发信');
});

test('in a narrow window results cover the chat, and a reopened list keeps its scroll position', async ({
  client,
}) => {
  const page = await client.open('/chat/103', 'complete');
  const companies = page.getByRole('list', { name: '潜客' });
  const scroller = companies.locator('..');
  await expect(companies.getByRole('article').nth(5)).toBeVisible();
  // The list stores its position in the next frame.
  await scroller.evaluate((box) => {
    box.scrollTop = 200;
    return new Promise(requestAnimationFrame);
  });
  await panel(page).getByRole('button', { name: '关闭面板' }).click();
  await page.setViewportSize({ width: 700, height: 800 });
  // With the keyboard: the chat stays at its end, where the card can be out of view.
  await page.getByRole('button', { name: /西班牙灯具进口商 查看列表/ }).press('Enter');
  const sheet = page.getByRole('dialog', { name: '打开的结果' });
  await expect.poll(() => scroller.evaluate((box) => box.scrollTop)).toBe(200);
  await sheet.getByRole('article').nth(5).getByRole('button').first().click();
  await sheet.getByRole('button', { name: '追问' }).click();
  await expect(sheet).toHaveCount(0);
});

test('on phones the companies of a chat have their own page, from which they can be used in the chat', async ({
  client,
}) => {
  const page = await client.open('/chat/101', 'complete');
  await page.setViewportSize({ width: 390, height: 844 });
  await page.getByRole('button', { name: '打开潜客列表' }).click();
  const company = page.getByRole('list', { name: '潜客' }).getByRole('article').nth(1);
  const name = await company.getByRole('button').first().getAttribute('aria-label');
  await company.getByRole('button', { name: '追问' }).click();
  await expect(page).toHaveURL(/#\/chat\/101$/);
  await expect(page.getByText(name!)).toBeVisible();
});

test('the panel can be resized up to its maximum width and keeps its width', async ({ client }) => {
  const page = await client.open('/chat/101', 'complete');
  const width = async () => Math.round((await panel(page).boundingBox())?.width ?? 0);
  await expect.poll(width).toBe(490);
  const edge = (await panel(page).getByRole('separator').boundingBox())!;
  await page.mouse.move(edge.x + 5, 500);
  await page.mouse.down();
  await page.mouse.move(edge.x + 105, 500, { steps: 5 });
  expect(await width()).toBe(390);
  await page.mouse.move(edge.x - 300, 500, { steps: 5 });
  await page.mouse.up();
  expect(await width()).toBe(520);
  await page.reload();
  await expect.poll(width).toBe(520);
});

test("a chat started from another page does not show the previous chat's tabs", async ({ client }) => {
  const page = await client.open('/chat/102', 'complete');
  await page.getByRole('button', { name: /背景调查报告/ }).click();
  await expect(panel(page).getByRole('heading', { name: '一、企业概况' })).toBeVisible();
  await page.getByRole('button', { name: '客户', exact: true }).click();
  await page.getByRole('button', { name: '追问' }).first().click();
  await composer(page).fill('写一封开发信');
  await composer(page).press('Enter');
  await expect(page.getByRole('log').getByText('写一封开发信')).toBeVisible();
  await expect(panel(page)).toHaveCount(0);
});
