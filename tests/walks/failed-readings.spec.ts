import { expect, test } from './client';

const DETAIL = /\/prospect\/companies\/\d+$/;
for (const [path, failing, message, content] of [
  ['/customer', /\/prospect\/tags$/, '标签加载失败', '标签分组'],
  ['/customer-tag-manage-modal', /\/prospect\/tags$/, '标签加载失败', '普通标签'],
  ['/outreach?agentId=21', /\/workbench\/today-plan/, '昨日进展和今日计划加载失败', /(展开|收起)今日计划/],
  ['/mobile-notification-settings', /\/push\/preferences$/, '通知设置加载失败', '获客定时任务结果通知'],
  ['/knowledge-base', /\/kb\/overview$/, '企业档案读取失败', '宁波澜灯照明'],
] as const)
  test(`${path} says that ${failing.source} failed, and shows it after a retry`, async ({ client, page }) => {
    let isFailing = true;
    // An empty answer, which must not look like an empty list.
    await page.route(failing, (route) => (isFailing ? route.fulfill({ json: {} }) : route.fallback()));
    await client.open(path, 'complete');
    const notice = page.getByRole('alert').filter({ hasText: message });
    await expect(notice).toBeVisible();
    await expect(page.getByText(content).first()).toBeHidden();
    isFailing = false;
    // Tags are also read again every few seconds, so the button may be gone.
    await notice.getByRole('button').evaluateAll((buttons) => {
      for (const button of buttons) (button as HTMLElement).click();
    });
    await expect(page.getByText(content).first()).toBeVisible();
  });

test('a company says that its customs records failed, and shows them after a retry', async ({
  client,
  page,
}) => {
  let isFailing = true;
  await page.route(DETAIL, (route) =>
    isFailing ? route.fulfill({ status: 500, json: {} }) : route.fallback(),
  );
  await client.open('/customer', 'complete');
  await page.getByRole('article').first().click();
  const notice = page.getByRole('alert').filter({ hasText: '海关贸易记录加载失败' });
  await expect(notice).toBeVisible();
  isFailing = false;
  await notice.getByRole('button', { name: '重试' }).click();
  await expect(notice).toBeHidden();
  await expect(page.getByRole('heading', { name: '海关贸易记录' })).toBeVisible();
});

for (const path of ['/knowledge-base', '/knowledge-base/files', '/credit-modal', '/agent', '/outreach'])
  test(`${path} asks to sign in after the session has ended`, async ({ client, page }) => {
    await page.route(/\/w\/[^/]+\/web\//, (route) =>
      route.fulfill({ status: 401, json: { error: 'expired' } }),
    );
    await client.open(path, 'complete');
    await expect(page.getByText(/^登录后查看你的/)).toBeVisible();
  });
