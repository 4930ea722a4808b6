import type { Page } from '@playwright/test';
import { expect, test } from './client';

async function openCompany(page: Page, name: string): Promise<void> {
  await page.getByPlaceholder('搜索公司、域名、联系人...').fill(name);
  await page.getByRole('article', { name }).getByText(name).first().click();
}

for (const size of [
  { width: 1400, height: 1000 },
  { width: 800, height: 600 },
])
  test(`the workbench's company panel resends a failed mail, changes the plan by chat and takes over a customer, at ${size.width} px`, async ({
    client,
  }) => {
    const page = await client.open('/outreach?agentId=21', 'complete');
    await page.setViewportSize(size);
    const button = (name: string | RegExp) => page.getByRole('button', { name });
    const tab = (name: string) => page.getByRole('tab', { name, exact: true });
    await tab('全部')
      .or(page.getByRole('tab', { name: /^全部（/ }))
      .first()
      .click();

    await openCompany(page, 'Jasny Dom Handel');
    // Past days are collapsed.
    if ((await button(/^第1天/).getAttribute('aria-expanded')) === 'false') await button(/^第1天/).click();
    await button('重新发送').click();
    await button('确认重发').click();
    await expect(page.getByText('已重新发送')).toBeVisible();
    await expect(button('重新发送')).toHaveCount(0);

    const lastDay = page.getByRole('button', { name: /^第\d天/ }).last();
    const before = await lastDay.innerText();
    await tab('AI 调整').click();
    const composer = page.getByRole('textbox', { name: /描述你想怎么调整/ });
    await composer.fill('都推迟 3 天');
    await composer.press('Enter');
    await expect(page.getByText(/都推迟了 3 天/).first()).toBeVisible({ timeout: 15_000 });
    await tab('触达概览').click();
    await expect.poll(() => lastDay.innerText()).not.toBe(before);

    await page.keyboard.press('Escape');
    await openCompany(page, 'Casa Brillante S.L.');
    await page
      .getByRole('region', { name: /^客户已回复/ })
      .getByRole('button', { name: '人工接管' })
      .click();
    await button('确认接管').click();
    await expect(page.getByText('该潜客已退出自动触达池')).toBeVisible();
    await expect(page.getByRole('article', { name: 'Casa Brillante S.L.' })).toHaveCount(0);
  });
