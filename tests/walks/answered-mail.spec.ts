import { expect, test } from './client';
import { atBothSizes, clickAtBothSizes, switchSize } from './window-sizes';

const SECOND = 1000;

test("a customer's reply is counted once in all statistics", async ({ client }) => {
  const page = await client.open('/outreach?tab=dashboard', 'complete');
  const later = (ms: number) => page.request.post(`${client.world}/standin/clock`, { data: { advance: ms } });
  const figure = page.getByRole('button', { name: /^客户回复/ });
  const read = async () => Number(/\d+/.exec(await figure.innerText())?.[0]);
  const before = await read();
  const view = (name: string) => page.getByRole('button', { name }).first().click();
  const records = page.locator('[data-record]');
  const rowsOf = (name: string) => records.filter({ hasText: name });

  // Send four mails, two in each window size. One of them gets a customer reply.
  await view('触达工作台');
  const names = [
    'Nordwind Leuchten GmbH',
    'Solnaciente Mayorista S.L.',
    'Northfold Trading Inc.',
    'Bluepine Trading Inc.',
  ];
  for (const name of names) {
    await switchSize(page);
    await page.getByPlaceholder('搜索公司、域名、联系人...').fill(name);
    const card = page.getByRole('article', { name });
    const approve = card.getByRole('button', { name: /^批准(并立即发)?$/ }).first();
    await expect(approve).toBeVisible();
    // On a slow machine its time may have come: then it is sent without this choice.
    const choice = card.getByRole('checkbox', { name: '立即发送' }).first();
    if (await choice.isVisible()) await choice.click();
    await approve.click();
    await expect(card.getByText('已完成')).toBeVisible();
    await later(16 * SECOND);
  }
  await view('发信记录');
  for (const name of names) await expect(rowsOf(name)).toHaveCount(1);

  await later(90 * SECOND);
  await view('触达工作台');
  const badge = page.getByLabel(/^发信记录，\d+ 条未读客户回复/);
  await expect(badge).toHaveAccessibleName(/4 条/);
  await clickAtBothSizes(badge);
  await clickAtBothSizes(page.getByRole('tab', { name: /^未读/ }));
  await expect(records).toHaveCount(4);
  await atBothSizes(page, () => expect(page.getByText('4 条未读回复')).toBeVisible());
  const answered = records.first();
  const said = await answered.innerText();
  const name = names.find((one) => said.includes(one)) ?? 'no company';
  await clickAtBothSizes(answered);
  await expect(badge).toHaveAccessibleName(/3 条/);
  await clickAtBothSizes(page.getByRole('button', { name: '前往客户详情' }));
  await clickAtBothSizes(
    page.getByRole('region', { name: /^客户已回复/ }).getByRole('button', { name: '人工接管' }),
  );
  await page.getByRole('button', { name: '确认接管' }).click();
  await expect(page.getByText('该潜客已退出自动触达池')).toBeVisible();
  await page.keyboard.press('Escape');

  await view('数据看板');
  await expect.poll(read).toBe(before + 1);
  await clickAtBothSizes(figure);
  await expect(records).toHaveCount(before + 1);
  await expect(rowsOf(name)).toHaveCount(1);
});
