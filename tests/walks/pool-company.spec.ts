import type { Page } from '@playwright/test';
import { expect, test } from './client';
import { atBothSizes, clickAtBothSizes } from './window-sizes';

async function openCompany(page: Page, name: string): Promise<void> {
  await page.getByPlaceholder('搜索公司、域名、联系人...').fill(name);
  await clickAtBothSizes(page.getByRole('article', { name }).getByText(name).first());
}

test("the workbench's company panel resends a failed mail, changes the plan by chat and takes over a customer", async ({
  client,
}) => {
  const page = await client.open('/outreach?agentId=21', 'complete');
  const button = (name: string | RegExp) => page.getByRole('button', { name });
  const tab = (name: string) => page.getByRole('tab', { name, exact: true });
  await clickAtBothSizes(
    tab('全部')
      .or(page.getByRole('tab', { name: /^全部（/ }))
      .first(),
  );

  await openCompany(page, 'Jasny Dom Handel');
  // Past days are collapsed.
  if ((await button(/^第1天/).getAttribute('aria-expanded')) === 'false')
    await clickAtBothSizes(button(/^第1天/));
  await clickAtBothSizes(button('重新发送'));
  await clickAtBothSizes(button('确认重发'));
  await expect(page.getByText('已重新发送')).toBeVisible();
  await expect(button('重新发送')).toHaveCount(0);

  const lastDay = page.getByRole('button', { name: /^第\d天/ }).last();
  const before = await lastDay.innerText();
  await clickAtBothSizes(tab('AI 调整'));
  const composer = page.getByRole('textbox', { name: /描述你想怎么调整/ });
  await composer.fill('都推迟 3 天');
  await composer.press('Enter');
  const reply = page.getByText(/封邮件都推迟 3 天/).first();
  await atBothSizes(page, () => expect(reply).toBeVisible());
  await clickAtBothSizes(tab('触达概览'));
  await expect.poll(() => lastDay.innerText()).not.toBe(before);

  await page.keyboard.press('Escape');
  await openCompany(page, 'Casa Brillante S.L.');
  await clickAtBothSizes(
    page.getByRole('region', { name: /^客户已回复/ }).getByRole('button', { name: '人工接管' }),
  );
  await clickAtBothSizes(button('确认接管'));
  await expect(page.getByText('该潜客已退出自动触达池')).toBeVisible();
  await expect(page.getByRole('article', { name: 'Casa Brillante S.L.' })).toHaveCount(0);
});
