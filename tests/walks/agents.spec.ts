import type { Page } from '@playwright/test';
import { expect, test } from './client';
import { failEveryFifthRequest, retryUntilShown, retryUntilVisible } from './retries';

async function countCompanies(page: Page): Promise<number> {
  await page.getByRole('button', { name: '客户', exact: true }).click();
  const all = page.getByRole('button', { name: /^全部潜客 ?[1-9]/ });
  return Number(/\d+/.exec(await all.innerText())?.[0]);
}

for (const [how, isBroken] of [
  ['', false],
  [', with every fifth request failing', true],
] as const)
  test(`configures and runs an audience, adds three companies to the outreach pool and pauses the assistant${how}`, async ({
    client,
  }) => {
    await client.setAnswerPace(0.3);
    const page = await client.open('/customer', 'complete');
    const before = await countCompanies(page);
    if (isBroken) await failEveryFifthRequest(page, /\/web\/(agents|prospect|mission|outreach|chats)/);
    const button = (name: string | RegExp) => page.getByRole('button', { name });
    const press = (name: string | RegExp) => button(name).first().click();

    await press('智能体');
    const card = page.getByRole('listitem').filter({ has: button('进入客群 欧洲灯具买家') });
    const strengths = page.getByRole('textbox', { name: '公司优势/产品卖点（可选）' });
    await retryUntilVisible(strengths, async () => {
      await card.getByRole('button', { name: /^更多操作/ }).click();
      await page.getByRole('menuitem', { name: '客群配置' }).click();
    });
    await strengths.fill('7 天出样');
    const confirm = button('确认找客');
    await retryUntilVisible(confirm, () => press('保存并再找一批'));
    await retryUntilVisible(card.getByText(/^找客中 \d\/5/), async () => {
      // After a failed start the card is shown again.
      if (!(await confirm.isVisible())) await press(/^再找一批：欧洲/);
      await page.getByRole('radio', { name: '5 家' }).click();
      await confirm.click();
    });
    await expect(card.getByText('17', { exact: true })).toBeVisible();
    await expect.poll(() => countCompanies(page)).toBeGreaterThan(before);

    await retryUntilVisible(button('退出批量'), () => press('批量操作'));
    for (const place of [1, 2, 3]) await page.getByRole('checkbox').nth(place).click();
    const luna = page.getByRole('dialog').getByText('Luna');
    await retryUntilVisible(luna, () => press('加入触达池'));
    await luna.click();
    await retryUntilShown(page, '已加入触达池并启动（3）', () => press('确认加入'));

    await press('智能触达');
    await retryUntilVisible(page.getByText('暂停工作', { exact: true }), () => press('Luna的更多操作'));
    await page.getByText('暂停工作', { exact: true }).click();
    // Not the notice, which an error of the list can replace.
    const resume = page.getByRole('region', { name: 'Luna' }).getByRole('button', { name: '恢复工作' });
    await retryUntilVisible(resume, () => press('确认暂停'));
  });
