import { expect, test } from './client';
import { retry } from './retries';

test('creates one audience from a proposal; its companies stay visible offline and can be used in the chat', async ({
  client,
}) => {
  const page = await client.open('/agent?new=1', 'complete');
  const button = (name: string | RegExp) => page.getByRole('button', { name }).first();
  const bucket = (name: string | RegExp) => page.getByRole('radio', { name });
  const audience = (name: string) => page.getByRole('heading', { name, level: 1 });

  await button('填入右侧表单').click();
  // The audience is created, but starting its run fails.
  await page.request.post(`${client.world}/standin/faults`, {
    data: { path: '/chats', method: 'POST', status: 400, error: '现在不能开始', times: 1 },
  });
  await button('开始找客').click();
  await button('确认找客').click();
  await expect(page.getByText('现在不能开始')).toBeVisible();
  await button('开始找客').click();
  await button('确认找客').click();
  await expect(page.getByRole('tab', { name: 'AI对话' })).toBeVisible();

  await expect(bucket(/查看最近一次 [1-4]/)).toBeVisible();
  const companies = page.getByRole('list', { name: '潜客' }).getByText(/GmbH$/);
  await expect(companies.first()).toBeVisible();
  await page.context().setOffline(true);
  await bucket('查看往期').click();
  await expect(page.getByText('客户加载失败')).toBeVisible();
  await bucket('查看最近一次').click();
  await expect(companies.first()).toBeVisible();
  await page.context().setOffline(false);
  await page.request.post(`${client.world}/standin/clock`, { data: { advance: 15_000 } });
  await expect(bucket('查看最近一次 5')).toBeVisible();
  // The notice about the lost connection disappears, which may move the buckets away from the pointer.
  await retry(page, async (soon) => {
    await bucket('查看往期').click();
    await soon(page.getByText('还没有往期客户。')).toBeVisible();
  });

  await bucket('查看全部 5').click();
  await companies.first().click();
  await button('深度背调').click();
  await expect(page.getByRole('textbox').last()).toHaveValue(/背景调查/);
  await button('发送').click();

  await button('切换客群').click();
  await page.getByRole('menuitem', { name: '欧洲灯具买家' }).click();
  await expect(audience('欧洲灯具买家')).toBeVisible();
  await expect(bucket('查看全部 12')).toBeVisible();
  await page.goBack();
  await expect(bucket('查看全部 5')).toBeVisible();
  await page.reload();
  await expect(audience('德国灯具批发商')).toBeVisible();
  await button('打开对话').click();
  await expect(page.getByText(/对以上公司进行一次全面的背景调查/)).toBeVisible();
  await button('返回我的客群').click();
  await expect(page.getByRole('button', { name: '进入客群 德国灯具批发商' })).toHaveCount(1);
});
