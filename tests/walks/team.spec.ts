import { ACCOUNTS } from '../../tools/browser.mjs';
import { changeUser } from './change-user';
import { acceptOffer, expect, test } from './client';
import { retryUntilVisible } from './retries';

test('invites a member with a quota and transfers the administrator role', async ({ client }) => {
  const page = await client.open('/team', 'admin');
  const button = (name: string | RegExp) => page.getByRole('button', { name });
  const member = page.getByRole('row', { name: /周牧/ });

  await button('邀请成员').click();
  await page.getByRole('textbox', { name: '手机号码' }).fill(ACCOUNTS['nopoints']!);
  await page.keyboard.press('Enter');
  await expect(page.getByText('邀请已发送')).toBeVisible();
  await page.keyboard.press('Escape');
  await expect(member).toContainText('待激活');
  await button('编辑周牧').click();
  await page.getByRole('textbox', { name: /月度积分配额/ }).fill('300');
  await button('保存修改').click();
  await expect(member).toContainText('0 / 300');

  await changeUser(page, client.world, ACCOUNTS['nopoints']!);
  await page.getByRole('dialog', { name: '团队邀请' }).getByText('接受').click();
  // Members do not pay for background checks, so no free checks are shown.
  await expect(button(/^基础 300$/)).toBeVisible();

  await changeUser(page, client.world, ACCOUNTS['admin']!);
  await page.goto(`${client.world}/#/team`);
  await expect(member).toContainText('已激活');
  await button('编辑周牧').click();
  await button(/^移交管理员权限/).click();
  await button('确认移交').click();
  await expect(member).toContainText('管理员');
  await expect(button('移除周牧')).toHaveCount(0);
});

test("the administrator sees a member's spending and the related chat", async ({ client }) => {
  await client.setAnswerPace(0.2);
  const page = await client.open('/chat', 'quota');
  const question = '帮我找德国的灯具进口商';
  await page.getByRole('textbox', { name: /输入/ }).first().fill(question);
  await page.keyboard.press('Enter');
  await acceptOffer(page);
  await expect(page.getByText('接下来可以：', { exact: true })).toBeVisible();

  await changeUser(page, client.world, ACCOUNTS['admin']!);
  await page.goto(`${client.world}/#/team/points`);
  await expect(page.getByRole('row', { name: /许安然/ }).first()).toContainText(question);
  await page.goto(`${client.world}/#/chat`);
  await page.getByRole('combobox', { name: '查看其他成员对话' }).click();
  await page.getByRole('option', { name: /许安然/ }).click();
  await page.getByRole('button', { name: new RegExp(question) }).click();
  await expect(page.getByText('接下来可以：', { exact: true })).toBeVisible();

  // After removing the member whose chats are shown, the administrator's own chats appear again.
  const press = (name: string) => page.getByRole('button', { name, exact: true }).click();
  await press('团队管理');
  await press('移除许安然');
  await press('移除');
  await expect(page.getByText('成员已移除')).toBeVisible();
  await press('聊天');
  await expect(page.getByText('团队本周线索汇总')).toBeVisible();
  await expect(page.getByText('接下来可以：', { exact: true })).toBeHidden();
});

test('audiences of other members are read-only, and their open company closes on returning to the own list', async ({
  client,
}) => {
  const page = await client.open('/customer', 'admin');
  const close = page.getByRole('button', { name: '关闭面板' });
  await page.getByRole('combobox', { name: '查看其他成员潜客' }).click();
  await page.getByRole('option', { name: /许安然/ }).click();
  await expect(page.getByText('Lavandier Négoce SARL').filter({ visible: true })).toBeVisible();
  await page.getByRole('button', { name: '智能体', exact: true }).click();
  await expect(page.getByText('同事的客群')).toBeVisible();
  await expect(page.getByRole('button', { name: /开始找客/ })).toHaveCount(0);
  await page.getByRole('button', { name: '客户', exact: true }).click();
  await page.getByRole('button', { name: '查看完整资料' }).first().click();
  await expect(close).toBeVisible();
  await page.getByText('展开', { exact: true }).click();
  await page.getByText('退出', { exact: true }).click();
  await expect(close).toHaveCount(0);
});

test('the points history loads on scrolling and can be exported', async ({ client }) => {
  const page = await client.open('/team/points', 'admin');
  const rows = page.getByRole('table').getByRole('row');
  const end = page.getByText('已加载全部记录');
  await expect(rows.nth(1)).toBeVisible();
  await expect(end).toHaveCount(0);
  await retryUntilVisible(end, () => rows.last().scrollIntoViewIfNeeded());
  await expect(rows).toHaveCount(71);
  await page.getByRole('radio', { name: '入账' }).click();
  await expect(rows).toHaveCount(7);

  const saved = page.waitForEvent('download');
  await page.getByRole('button', { name: '导出明细' }).click();
  expect((await saved).suggestedFilename()).toMatch(/^积分明细 .*\.xlsx$/);
});
