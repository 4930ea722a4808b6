import { expect, test } from './client';

test('creates an assistant and connects a new mailbox in the process; both are still there after a reload', async ({
  client,
}) => {
  const page = await client.open('/outreach/new', 'complete');
  const button = (name: string) => page.getByRole('button', { name, exact: true });
  const field = (name: string) => page.getByRole('textbox', { name, exact: true });
  await page.getByRole('radio', { name: /手动填写/ }).click();
  await field('助手名称').fill('北欧照明');
  await button('生成触达计划').click();
  await expect(page.getByText('请填写触达目标画像').last()).toBeInViewport();
  await field('触达目标画像').fill('经营灯具的批发商');

  await page.getByRole('combobox', { name: 'lin@lanche.example' }).click();
  await page.getByText('添加新邮箱账号').click();
  await button('添加邮箱').click();
  await field('邮箱地址').fill('nordic@163.com');
  await page.getByPlaceholder('邮箱后台生成的授权码').fill('code');
  await button('连接').click();
  const mailbox = page.getByRole('listitem').filter({ hasText: 'nordic@163.com' });
  await expect(mailbox).toContainText('验证中');
  const advance = (milliseconds: number) =>
    fetch(`${client.world}/standin/clock`, {
      method: 'POST',
      headers: { 'content-type': 'application/json' },
      body: JSON.stringify({ advance: milliseconds }),
    });
  await advance(10_000);
  await button('刷新 nordic@163.com').click();
  await expect(mailbox).toContainText('已连接');
  await button('关闭弹窗').click();
  await page.getByRole('combobox', { name: 'lin@lanche.example' }).click();
  await page.getByRole('option', { name: 'nordic@163.com' }).click();

  // The unfinished form is kept while the user visits another page.
  await page.getByRole('link', { name: '客户', exact: true }).or(button('客户')).first().click();
  await page.goBack();
  await expect(field('助手名称')).toHaveValue('北欧照明');
  await button('生成触达计划').click();
  await expect(page.getByText('正在为你创建触达助手并入池')).toBeVisible();
  await advance(10_000);
  await expect(page).toHaveURL(/outreach\?agentId=\d+/);

  // Companies in this assistant's pool cannot be added to another one.
  await button('智能体').first().click();
  await button('进入客群 欧洲灯具买家').click();
  await expect(page.getByRole('button', { name: /已在智能触达池中/ }).first()).toBeVisible();
  await expect(button('加入触达')).toHaveCount(0);
  await page.goBack();
  await page.goBack();
  await expect(page).toHaveURL(/outreach\?agentId=\d+/);
  await page.reload();
  await button('修改触达配置').click();
  await expect(field('助手名称')).toHaveValue('北欧照明');
  await expect(page.getByText('nordic@163.com')).toBeVisible();
  await expect(page.getByText('配置已与服务端同步')).toBeVisible();
});
