import type { Page } from '@playwright/test';
import { expect, test } from './client';
import { failEveryFifth, until } from './faltering';

async function countCompanies(page: Page): Promise<number> {
  await page.getByRole('button', { name: '客户', exact: true }).click();
  const all = page.getByRole('button', { name: /^全部潜客 ?[1-9]/ });
  return Number(/\d+/.exec(await all.innerText())?.[0]);
}

for (const [how, isBroken] of [
  ['', false],
  [' while every fifth answer is missing', true],
] as const)
  test(`an agent is set up and run, three of its companies join a pool, and their assistant is paused${how}`, async ({
    client,
  }) => {
    test.setTimeout(150_000);
    const page = await client.open('/customer', 'complete');
    const before = await countCompanies(page);
    if (isBroken) await failEveryFifth(page, /\/web\/(agents|prospect|mission|outreach|chats)/);
    const button = (name: string | RegExp) => page.getByRole('button', { name });
    const press = (name: string | RegExp) => button(name).first().click({ timeout: 10_000 });

    await press('智能体');
    const name = page.getByRole('textbox', { name: '获客任务名称' });
    await until(name, () => press(/^欧洲灯具买家/));
    await name.fill('波兰灯具买家');
    await until(page.getByText('运行中').first(), () => press('立即运行'));
    await expect(page.getByText('已找到 22 家')).toBeVisible({ timeout: 40_000 });
    await expect.poll(() => countCompanies(page), { timeout: 20_000 }).toBeGreaterThan(before);

    await until(button('退出批量'), () => press('批量操作'));
    for (const place of [1, 2, 3]) await page.getByRole('checkbox').nth(place).click();
    const luna = page.getByRole('dialog').getByText('Luna');
    await until(luna, () => press('加入触达池'));
    await luna.click();
    await until(page.getByText('已加入触达池并启动（3）'), () => press('确认加入'));

    await press('智能触达');
    await until(page.getByText('暂停工作', { exact: true }), () => press('Luna的更多操作'));
    await page.getByText('暂停工作', { exact: true }).click();
    await until(page.getByText('已暂停工作'), () => press('确认暂停'));
  });
