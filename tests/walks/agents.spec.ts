import type { Page } from '@playwright/test';
import { expect, test } from './client';

async function countCompanies(page: Page): Promise<number> {
  await page.getByRole('button', { name: '客户', exact: true }).click();
  const all = page.getByRole('button', { name: /^全部潜客 ?[1-9]/ });
  return Number(/\d+/.exec(await all.innerText())?.[0]);
}

test('an agent is set up and run from its form; the companies that it finds are among the prospects', async ({
  client,
}) => {
  const page = await client.open('/customer', 'complete');
  const before = await countCompanies(page);
  await page.getByRole('button', { name: '智能体', exact: true }).click();
  await page.getByRole('button', { name: /^欧洲灯具买家 每天/ }).click();
  await page.getByRole('textbox', { name: '获客任务名称' }).fill('波兰灯具买家');
  await page.getByRole('button', { name: '立即运行' }).click();
  await expect(page.getByText('已找到 22 家')).toBeVisible({ timeout: 40_000 });
  await expect.poll(() => countCompanies(page)).toBeGreaterThan(before);
});
