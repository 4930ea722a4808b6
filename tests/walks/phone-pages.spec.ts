import { invitationCodeOf } from '../../service/credit/invitation-code';
import { expect, test } from './client';

test.use({
  viewport: { width: 390, height: 844 },
  userAgent: 'Mozilla/5.0 (Linux; Android 15) AppleWebKit/537.36 Chrome/150.0.0.0 Mobile Safari/537.36',
});

test('on phones all account pages are reachable from "我的" and have a back button', async ({ client }) => {
  const page = await client.open('/customer', 'complete');
  await page.getByRole('navigation', { name: '主导航' }).getByRole('button', { name: '我的' }).click();
  const entry = (name: string) => page.getByRole('list', { name: '我的' }).getByRole('button', { name });
  const back = page.getByRole('button', { name: '返回' });

  await entry('个人资料').click();
  await page.getByRole('textbox').fill('海川');
  // The click first removes the focus from the field, which must not reset the typed name.
  await page.getByRole('button', { name: '保存' }).click();
  await expect(page.getByText('保存成功')).toBeVisible();
  await expect(page.getByRole('textbox')).toHaveValue('海川');
  await page.getByRole('textbox').fill('海川二');
  await back.click();
  await page.getByRole('button', { name: '确定取消' }).click();

  await entry('账号与安全').click();
  await page.getByRole('button', { name: /^邮箱/ }).click();
  await expect(page.getByRole('dialog', { name: '解绑当前邮箱' })).toBeVisible();
  await page.keyboard.press('Escape');
  await back.click();

  await entry('我共享的链接').click();
  await expect(page.getByRole('dialog', { name: '我共享的链接' })).toBeVisible();
  await page.keyboard.press('Escape');

  const form = page.waitForEvent('popup');
  await entry('帮助与反馈').click();
  await (await form).close();

  await page.getByRole('button', { name: '登出' }).click();
  await expect(page).toHaveURL(/chat/);
});

test('going back from a company restores the filtered list', async ({ client }) => {
  const page = await client.open('/customer', 'complete');
  const companies = page.getByRole('list', { name: '潜客' }).getByRole('article');
  const count = page.getByText('共 27 条');
  await page.getByText('已询价').first().click();
  await expect(count).toBeVisible();
  await page.getByRole('button', { name: '下一页' }).click();
  const company = companies.filter({ hasText: (await companies.nth(3).innerText()).split('\n')[0]! }).first();
  await company.getByRole('button').first().click();
  await expect(companies).toHaveCount(0);
  await page.getByRole('button', { name: '返回' }).click();
  await expect(count).toBeVisible();
  await expect(company).toBeInViewport();

  // The same after a reload: phones discard pages in the background.
  await company.getByRole('button').first().click();
  await expect(page.getByText('公司概况')).toBeVisible();
  await page.reload();
  await expect(page.getByText('公司概况')).toBeVisible();
  await page.goBack();
  await expect(count).toBeVisible();
});

test('back navigation closes dialogs, then leads from a chat to the list and to the previous page', async ({
  client,
}) => {
  const page = await client.open('/customer', 'complete');
  await page.getByRole('button', { name: '聊天' }).click();
  await page.getByText('墨西哥五金工具市场分析').click();
  const deletion = page.getByRole('dialog', { name: '删除消息' });
  const ask = () => page.getByRole('button', { name: '删除' }).last().click();

  await ask();
  await expect(deletion).toBeVisible();
  await page.goBack();
  await expect(deletion).toBeHidden();
  await expect(page.getByText('进口额大概有多少？')).toBeVisible();

  // A dialog closed with its own button does not need another back navigation.
  await ask();
  await deletion.getByRole('button', { name: '取消' }).click();
  await page.goBack();
  const otherChat = page.getByText('Nordwind Leuchten 背景调查');
  await expect(otherChat).toBeVisible();
  await page.reload();
  await expect(otherChat).toBeVisible();
  await page.goBack();
  await expect(page).toHaveURL(/customer/);
});

test('going back from a chat started on the start page leads to the chat list', async ({ client }) => {
  const page = await client.open('/chat', 'complete');
  await page.getByRole('textbox').fill('客户说价格太高，怎么回？');
  await page.getByRole('button', { name: '发送' }).click();
  await expect(page).toHaveURL(/chat\/\d+/);
  await expect(page.getByRole('button', { name: '对话信息' })).toBeVisible();
  await page.goBack();
  await expect(page.getByText('Nordwind Leuchten 背景调查')).toBeVisible();
});

test('an open table stays open when the phone is rotated', async ({ client }) => {
  const page = await client.open('/customer', 'complete');
  await page.getByRole('button', { name: '聊天' }).click();
  await page.getByText('Nordwind Leuchten 背景调查').click();
  await page.getByText('已查询到 17 条海关数据').click();
  const table = page.getByText('第 1 轮：17 条');
  await expect(table).toBeVisible();
  await page.setViewportSize({ width: 844, height: 390 });
  await expect(page.getByRole('complementary', { name: '结果面板' })).toBeVisible();
  await page.setViewportSize({ width: 390, height: 844 });
  await expect(page.getByRole('dialog', { name: '打开的结果' })).toBeVisible();
  await expect(table).toBeVisible();
});

test('invitation codes also work on phones', async ({ client }) => {
  const page = await client.open(`/customer?sId=${invitationCodeOf('u-many')}`, 'expired');
  await expect(page.getByText('邀请码兑换成功')).toBeVisible();
});

test('back navigation leads from a sent mail to the list and the workbench, and from a company profile page to its directory', async ({
  client,
}) => {
  const page = await client.open('/outreach', 'complete');
  await page.getByRole('button', { name: /^发信记录/ }).click();
  const mails = page.getByPlaceholder('搜索邮件 / 客户 / 联系人');
  await page
    .getByRole('button', { name: /Quick question about/ })
    .first()
    .click();
  // Phones discard pages in the background, for example while the user replies in another app.
  await page.reload();
  await expect(page.getByRole('button', { name: '返回发信记录' })).toBeVisible();
  await expect(mails).toBeHidden();
  await page.goBack();
  await expect(mails).toBeVisible();
  await page.goBack();
  await expect(page.getByRole('button', { name: '去处理' })).toBeVisible();

  await page.getByRole('navigation', { name: '主导航' }).getByRole('button', { name: '文件' }).click();
  await page.getByRole('button', { name: '企业档案' }).click();
  await page.getByRole('button', { name: /^知识目录/ }).click();
  await page.getByRole('button', { name: /^主推产品/ }).click();
  await expect(page.getByRole('heading', { name: '主推产品' })).toBeVisible();
  await page.goBack();
  await expect(page.getByRole('heading', { name: '知识目录' })).toBeVisible();
});

test('a click while offline does not remove the current page', async ({ client, context }) => {
  const page = await client.open('/knowledge-base', 'complete');
  const press = async (role: 'button' | 'link', name: string) => {
    const control = page.getByRole(role, { name });
    await expect(control).toBeVisible();
    await context.setOffline(true);
    await control.click();
    await context.setOffline(false);
  };
  await press('link', '打开官网');
  await page.getByRole('button', { name: '返回上一页' }).click();
  await page.goto(`${client.world}/#/chat`);
  await press('button', '添加文件');
  await expect(page.getByRole('button', { name: '相册' })).toBeVisible();
});
