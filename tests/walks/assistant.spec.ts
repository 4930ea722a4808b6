import { expect, test } from './client';

test('a new assistant gets a mailbox that is connected on the way, and is there again after a restart', async ({
  client,
}) => {
  const page = await client.open('/outreach/new', 'complete');
  const button = (name: string) => page.getByRole('button', { name, exact: true });
  const field = (name: string) => page.getByRole('textbox', { name, exact: true });
  await field('助手名称').fill('北欧照明');
  await button('保存配置').click();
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
  await fetch(`${client.world}/standin/clock`, {
    method: 'POST',
    headers: { 'content-type': 'application/json' },
    body: JSON.stringify({ advance: 10_000 }),
  });
  await button('刷新 nordic@163.com').click();
  await expect(mailbox).toContainText('已连接');
  await button('关闭弹窗').click();
  await page.getByRole('combobox', { name: 'lin@lanche.example' }).click();
  await page.getByRole('option', { name: 'nordic@163.com' }).click();

  // What is not saved waits while the user looks elsewhere.
  await page.getByRole('link', { name: '客户', exact: true }).or(button('客户')).first().click();
  await page.goBack();
  await expect(field('助手名称')).toHaveValue('北欧照明');
  await button('保存配置').click();
  await expect(page).toHaveURL(/outreach\/detail\?agentId=\d+/);
  await page.reload();
  await expect(field('助手名称')).toHaveValue('北欧照明');
  await expect(page.getByText('nordic@163.com')).toBeVisible();
  await expect(page.getByText('配置已与服务端同步')).toBeVisible();
});
