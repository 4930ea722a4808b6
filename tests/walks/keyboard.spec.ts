import type { Page } from '@playwright/test';
import { expect, test } from './client';

/** Presses a key until the control has the focus; fails after 25 presses. */
async function tabTo(page: Page, role: Parameters<Page['getByRole']>[0], name: string | RegExp, key = 'Tab') {
  const control = page.getByRole(role, { name });
  await expect(control.first()).toBeAttached();
  const wanted = control.and(page.locator(':focus'));
  for (let presses = 0; presses < 25; presses++) {
    await page.keyboard.press(key);
    if (await wanted.count()) return;
  }
  throw new Error(`${key} does not lead to ${role} ${name}`);
}

test('signs in, asks a question, opens a result and signs out with the keyboard only', async ({ client }) => {
  await client.setAnswerPace(0.2);
  const page = await client.open('/chat');
  const { keyboard } = page;
  const heard = page.getByRole('status').last();
  await expect(page.getByRole('textbox', { name: '手机号' })).toBeFocused();
  await keyboard.type('13800000001');
  await tabTo(page, 'checkbox', /已阅读并同意/);
  await keyboard.press('Space');
  await tabTo(page, 'button', '继续');
  await keyboard.press('Enter');
  await expect(page.getByRole('textbox', { name: '验证码' })).toBeFocused();
  await keyboard.type('123456');

  const composer = page.getByRole('textbox', { name: /输入公司名/ });
  await expect(composer).toBeFocused();
  await keyboard.type('帮我做个问卷');
  await keyboard.press('Enter');
  await expect(heard).toContainText('需要你回答：回答三个小问题');
  await tabTo(page, 'radio', '100 件以内', 'Shift+Tab');
  await keyboard.press('ArrowRight');
  await keyboard.press('Space');
  await tabTo(page, 'radio', /德国/, 'Shift+Tab');
  await keyboard.press('Space');
  await tabTo(page, 'button', '提交回答');
  await keyboard.press('Enter');
  await expect(composer).toBeFocused();
  await expect(heard).toContainText('要开始吗');
  // Presses right after the offer appears are ignored.
  await page.waitForTimeout(450);
  await tabTo(page, 'button', /^开始/, 'Shift+Tab');
  await keyboard.press('Enter');
  await expect(heard).toContainText('回答完成');

  await tabTo(page, 'button', /灯具进口商 已完成/, 'Shift+Tab');
  await keyboard.press('Enter');
  const panel = page.getByRole('complementary', { name: '结果面板' });
  await expect(panel.getByRole('tab', { selected: true })).toBeFocused();
  await tabTo(page, 'button', /GmbH/);
  await keyboard.press('Enter');
  await tabTo(page, 'button', '在标签中打开');
  await keyboard.press('Enter');
  await expect(panel.getByRole('tab', { name: /GmbH/, selected: true })).toBeFocused();
  await tabTo(page, 'button', '关闭面板');
  await keyboard.press('Enter');
  await expect(page.getByRole('button', { name: /灯具进口商 已完成/ })).toBeFocused();

  // The chat list was collapsed to make room for the company.
  await tabTo(page, 'button', '跳到输入框', 'Shift+Tab');
  await tabTo(page, 'button', /^展开/, 'Shift+Tab');
  await keyboard.press('Enter');
  await tabTo(page, 'button', '跳到输入框');
  await tabTo(page, 'button', '更多操作', 'Shift+Tab');
  await keyboard.press('ArrowUp');
  await keyboard.press('Enter');
  await tabTo(page, 'button', '确认');
  await keyboard.press('Enter');
  await expect(page.getByRole('group', { name: '对话' }).locator(':focus')).toBeVisible();

  await tabTo(page, 'button', /账号菜单/);
  await keyboard.press('ArrowUp');
  await expect(page.getByRole('menu')).toBeFocused();
  await keyboard.press('Enter');
  await expect(page.getByRole('button', { name: /登录/ }).first()).toBeVisible();
});

test('a button keeps the focus while it is disabled during its request', async ({ client }) => {
  const page = await client.open('/bgcheck', 'complete');
  const refresh = page.getByRole('button', { name: '刷新背调记录' });
  await expect(refresh).toBeEnabled();
  await page.request.post(`${client.world}/standin/faults`, { data: { path: '/*', slow: 500 } });
  await refresh.press('Enter');
  await expect(refresh).toBeDisabled();
  await expect(refresh).toBeFocused();
});

test('Escape closes the workbench panel and returns the focus to the company', async ({ client }) => {
  const page = await client.open('/outreach', 'complete');
  const details = page.getByRole('button', { name: '查看详情' }).first();
  await details.press('Enter');
  await expect(page.getByRole('complementary', { name: '潜客与助手' })).toBeFocused();
  await page.keyboard.press('Escape');
  await expect(details).toBeFocused();
});

test('Escape closes an open listbox first, then the results panel that covers the chat', async ({
  client,
}) => {
  const page = await client.open('/chat/101', 'complete');
  await page.setViewportSize({ width: 800, height: 600 });
  const opener = page.getByRole('button', { name: '潜客列表' });
  await opener.press('Enter');
  const panel = page.getByRole('complementary', { name: '结果面板' });
  await panel.getByRole('button', { name: '排序' }).press('Enter');
  await expect(page.getByRole('listbox')).toBeVisible();
  await page.keyboard.press('Escape');
  await expect(page.getByRole('listbox')).toBeHidden();
  await expect(panel).toBeVisible();
  await page.keyboard.press('Escape');
  await expect(panel).toBeHidden();
  await expect(opener).toBeFocused();
});

test('a long list keeps its scroll position when the focused row is scrolled out of view', async ({
  client,
}) => {
  const page = await client.open('/email', 'complete');
  const mails = page.getByRole('list', { name: '邮件' });
  await mails.getByRole('button').first().click();
  await page.keyboard.press('ArrowDown');
  await mails.hover({ position: { x: 50, y: 200 } });
  const place = () => mails.evaluate(({ parentElement }) => parentElement?.scrollTop ?? 0);
  const below = () =>
    mails.evaluate(({ parentElement: box }) => box!.scrollHeight - box!.scrollTop - box!.clientHeight);
  for (let turns = 1; turns <= 6; turns += 1) {
    // Wait for older mails to load, since the list cannot scroll past its end.
    await expect.poll(below).toBeGreaterThan(200);
    const before = await place();
    await page.mouse.wheel(0, 400);
    await expect(mails.locator(':focus')).toHaveCount(1);
    await expect.poll(place).toBeGreaterThan(before + 200);
  }
});

test('clicking "发送" includes text that is still being composed with an input method', async ({
  client,
}) => {
  const page = await client.open('/chat', 'complete');
  const composer = page.getByRole('textbox', { name: /输入公司名/ });
  await composer.fill('帮我找');
  const browser = await page.context().newCDPSession(page);
  await browser.send('Input.imeSetComposition', { text: '买家', selectionStart: 2, selectionEnd: 2 });
  await expect(composer).toHaveValue('帮我找买家');
  await page.getByRole('button', { name: '发送' }).click();
  await expect(page.getByRole('log', { name: '消息' })).toContainText('帮我找买家');
  await expect(composer).toHaveValue('');
  await expect(composer).toBeFocused();
});

test('undo affects only the focused field and never restores sent text', async ({ client }) => {
  const page = await client.open('/chat/101', 'complete');
  const { keyboard } = page;
  // The client's own undo is installed only after the first screen has loaded.
  await page.waitForFunction(() => {
    const undo = new KeyboardEvent('keydown', { key: 'z', ctrlKey: true, bubbles: true, cancelable: true });
    return document.querySelector('textarea')?.dispatchEvent(undo) === false;
  });
  const composer = page.getByRole('textbox', { name: /输入公司名/ });
  const search = page.getByRole('textbox', { name: '搜索对话' });
  const undo = async (times: number, keys = 'ControlOrMeta+z') => {
    for (let time = 0; time < times; time += 1) await keyboard.press(keys);
  };
  await composer.click();
  for (const word of ['帮我', '找买家']) await keyboard.insertText(word);
  await keyboard.press('Enter');
  await expect(composer).toHaveValue('');
  await keyboard.insertText('还有法国');
  await undo(4);
  await expect(composer).toHaveValue('');
  await undo(4, 'ControlOrMeta+Shift+z');
  await expect(composer).toHaveValue('还有法国');

  await search.click();
  await keyboard.type('lamp');
  await composer.click();
  await keyboard.type(' and Spain');
  await search.click();
  await undo(3);
  await expect(search).toBeFocused();
  await expect(search).toHaveValue('');
  await expect(composer).toHaveValue('还有法国 and Spain');
  await composer.click();
  await undo(1);
  await expect(composer).toHaveValue('还有法国');

  // A dialog without fields has the focus itself.
  await keyboard.type(' and Spain');
  await page.getByRole('button', { name: '更多操作' }).first().click();
  await page.getByRole('menuitem', { name: '删除' }).click();
  await expect(page.getByRole('dialog', { name: '永久删除对话' })).toBeFocused();
  await undo(1);
  await expect(composer).toHaveValue('还有法国 and Spain');
});
