import { expect, test } from './client';

test('checks prospects despite connection errors, charges once and shows the reports', async ({ client }) => {
  const page = await client.open('/bgcheck', 'complete');
  const button = (name: string | RegExp) => page.getByRole('button', { name });
  const later = (seconds: number) =>
    page.request.post(`${client.world}/standin/clock`, { data: { advance: seconds * 1000 } });

  // A check that waits for the user's confirmation does not block its chat.
  await button('查看Lavandier Distribution Nantes SARL的原对话').click();
  await expect(page.getByText('用一句话说说它靠不靠谱')).toBeVisible();
  await expect(button('停止')).toHaveCount(0);
  await button('关闭面板').click();

  await button('从潜客选').click();
  const rows = page.getByRole('dialog', { name: '潜客背调' }).getByRole('checkbox');
  for (const row of [1, 2, 3]) await rows.nth(row).check();
  await button('提交并生成背调报告').click();
  await expect(page.getByText('先用 2 次免费次数，另需 1 次 × 10 小鱼干 = 10 小鱼干')).toBeVisible();
  // The first response is lost, although the service has started the checks.
  await page.route('**/background-check/tasks', async (route) => {
    await route.fetch();
    await route.abort();
  });
  await button('确认并开始').click();
  await expect(page.getByText(/Failed to fetch|网络/).first()).toBeVisible();
  await page.unroute('**/background-check/tasks');
  await button('确认并开始').click();

  await expect(page.getByRole('tab', { name: /等 3 家$/ })).toBeVisible();
  await expect(page.getByText('全部公司 · 48 家')).toBeVisible();
  await expect(page.getByText('8,285')).toBeVisible();
  await expect(page.getByText('撰写背调报告').first()).toBeVisible();

  await page.route('**/web/**', (route) => route.abort());
  await later(30);
  await expect(page.getByText('未能更新，显示的是上次的内容')).toBeVisible();
  await expect(page.getByRole('progressbar')).toHaveCount(1);
  await page.unroute('**/web/**');
  const report = button(/^查看报告/).first();
  await expect(page.getByText('未能更新，显示的是上次的内容')).toHaveCount(0);
  await report.click();

  const sheet = page.getByRole('complementary', { name: '报告与对话' });
  await expect(sheet.getByRole('heading', { name: /跟进建议$/ })).toBeVisible();
  const saved = page.waitForEvent('download');
  await sheet.getByRole('button', { name: '导出为 PDF' }).click();
  expect((await saved).suggestedFilename()).toMatch(/\.pdf$/);
});

test('the chat of several checks opens at the result of the company whose chat was pressed', async ({
  client,
}) => {
  const page = await client.open('/bgcheck', 'complete');
  await page.getByRole('textbox', { name: /^输入需要背调/ }).fill('Alpha GmbH\nBeta GmbH');
  await page.getByRole('button', { name: /^开始背调/ }).click();
  await page.getByRole('button', { name: '确认并开始' }).click();
  await expect(page.getByText('全部公司 · 47 家')).toBeVisible();
  const result = (name: string) => page.getByRole('log').getByText(`${name} 的背景调查已完成`);
  for (const name of ['Alpha GmbH', 'Beta GmbH']) {
    await page.request.post(`${client.world}/standin/clock`, { data: { advance: 30_000 } });
    await expect(result(name)).toBeVisible();
  }
  // The list has the new reports, too.
  await expect(page.getByRole('button', { name: /^查看报告/ })).toHaveCount(3);
  for (const name of ['Alpha GmbH', 'Beta GmbH', 'Alpha GmbH']) {
    await page.getByRole('button', { name: `查看${name}的原对话` }).click();
    await expect(result(name)).toBeInViewport();
  }
});

test('a submission interrupted by a reload is neither offered nor charged twice', async ({ client }) => {
  const page = await client.open('/bgcheck', 'complete');
  const field = page.getByRole('textbox', { name: /^输入需要背调/ });
  const COMPANIES = 'Alpha GmbH\nBeta GmbH\nGamma GmbH';
  const submit = async () => {
    await field.fill(COMPANIES);
    await page.getByRole('button', { name: /^开始背调/ }).click();
    await page.getByRole('button', { name: '确认并开始' }).click();
  };
  // The service uses the token to recognise repeated submissions.
  const tokens = new Set<string>();
  page.on('request', (request) => {
    if (!request.url().endsWith('/background-check/tasks') || request.method() !== 'POST') return;
    tokens.add((request.postDataJSON() as { client_token: string }).client_token);
  });
  const token = await page.evaluate(() => localStorage.getItem('sw.auth.access_token'));
  const records = async () => {
    const headers = { authorization: `Bearer ${token}` };
    return (await page.request.get(`${client.world}/web/background-check/companies`, { headers })).text();
  };
  for (const hasArrived of [false, true]) {
    // In the service, because a closing page repeats the request when the test no longer sees it.
    await page.request.post(`${client.world}/standin/faults`, {
      data: {
        path: '/background-check/tasks',
        method: 'POST',
        afterwards: hasArrived,
        slow: 3000,
        offline: true,
      },
    });
    const sent = page.waitForRequest((request) => request.url().endsWith('/background-check/tasks'));
    await submit();
    await sent;
    // The browser cancels a request that has not left it yet.
    if (hasArrived) await expect.poll(records).toContain('Alpha GmbH');
    await page.reload();
    await expect(page.getByText(`全部公司 · ${hasArrived ? 48 : 45} 家`)).toBeVisible();
    await expect(field).toHaveValue(hasArrived ? '' : COMPANIES);
    await page.request.delete(`${client.world}/standin/faults?path=/background-check/tasks`);
  }
  await expect(page.getByText('8,285')).toBeVisible();
  expect(tokens.size).toBe(1);
});
