import type { Page } from '@playwright/test';
import { expect, test } from './client';

const dialog = (page: Page) => page.getByRole('dialog', { name: '登录' });
const sessionOf = (page: Page) => page.evaluate(() => localStorage.getItem('sw.auth.user_id'));

test('signs in by phone with the keyboard only, after an invalid number and a wrong code', async ({
  client,
}) => {
  const page = await client.open('/chat');
  const phone = page.getByRole('textbox', { name: '手机号' });
  await expect(phone).toBeFocused();
  await page.keyboard.type('1380000');
  await page.keyboard.press('Enter');
  await expect(page.getByRole('dialog', { name: '用户协议及隐私政策' })).toBeFocused();
  await page.keyboard.press('Shift+Tab');
  await page.keyboard.press('Enter');
  await expect(page.getByText('请输入有效的手机号码')).toBeVisible();
  await expect(phone).toBeFocused();
  await page.keyboard.type('0001');
  await page.keyboard.press('Enter');
  await expect(page.getByText('+86 13800000001')).toBeVisible();
  await expect(page.getByRole('button', { name: /重新发送 \d+s/ })).toHaveAttribute('aria-disabled');
  await page.keyboard.type('000000');
  await expect(page.getByText('验证码错误或已过期')).toBeVisible();
  await page.keyboard.type('123456');
  await expect(dialog(page)).toBeHidden();
  expect(await sessionOf(page)).toBe('u-complete');
});

test('an account with a password does not receive a code, and the requested page keeps its query', async ({
  client,
}) => {
  const page = await client.open('/outreach/detail?agentId=7');
  await page.getByRole('tab', { name: '邮箱登录' }).click();
  await page.getByRole('textbox', { name: '邮箱地址' }).fill('password@lance.example');
  await page.getByRole('checkbox').click();
  const asked: string[] = [];
  page.on('request', (request) => asked.push(new URL(request.url()).pathname.replace(/^.*\/web/, '')));
  await page.getByRole('button', { name: '继续' }).click();
  await page.getByRole('textbox', { name: '验证码' }).fill('246810');
  await expect(dialog(page)).toBeHidden();
  expect(await sessionOf(page)).toBe('u-password');
  expect(asked).toContain('/auth/login');
  expect(asked).not.toContain('/auth/otp');
  await expect(page).toHaveURL(/#\/outreach\/detail\?agentId=7$/);
});

test('the sign-in dialog does not interrupt a guest who is typing', async ({ client }) => {
  const page = await client.open();
  const question = page.getByPlaceholder('现在就开始吧', { exact: false });
  await question.click();
  await question.pressSequentially('找波兰的五金进口商，要有邮箱和电话', { delay: 80 });
  await expect(question).toHaveValue('找波兰的五金进口商，要有邮箱和电话');
  await expect(page.getByRole('dialog')).toHaveCount(0);
  await page.getByRole('heading', { name: '嗨' }).first().click();
  await expect(page.getByRole('dialog', { name: '登录' })).toBeVisible();
});

test('guests can close the sign-in dialog; it reappears on pages that need an account', async ({
  client,
}) => {
  const page = await client.open('/chat');
  await expect(page.getByRole('textbox', { name: '手机号' })).toBeFocused();
  await page.keyboard.press('Escape');
  await expect(dialog(page)).toBeHidden();
  await page.goto(`${client.world}/#/terms`);
  await page.goto(`${client.world}/#/chat`);
  await expect(dialog(page)).toBeHidden();
  await page.goto(`${client.world}/#/customer`);
  await expect(dialog(page)).toBeVisible();

  // Going back from the terms reopens the sign-in dialog.
  await page.getByRole('textbox', { name: '手机号' }).fill('13800000001');
  await page.getByRole('button', { name: '继续' }).click();
  await page
    .getByRole('dialog', { name: '用户协议及隐私政策' })
    .getByText('用户协议', { exact: true })
    .click();
  await page.getByRole('button', { name: '返回' }).click();
  await expect(dialog(page)).toBeVisible();
});

for (const [route, content] of [
  ['/bgcheck', '全部公司 · 45 家'],
  ['/email', 'Anna Kowalska'],
] as const)
  test(`${route} loads its content after signing in`, async ({ client }) => {
    const page = await client.open(route);
    await signInByPhone(page, '13800000001');
    await expect(page.getByText(content)).toBeVisible();
  });

test('an account without a phone number must add one, and its profile is updated immediately', async ({
  client,
}) => {
  const page = await client.open('/chat', 'nophone');
  const binding = page.getByRole('dialog', { name: '手机号绑定' });
  await expect(binding).toBeVisible();
  await page.keyboard.press('Escape');
  await page.getByRole('button', { name: '没有账号，使用新手机号注册' }).click();
  await page.getByRole('textbox', { name: '手机号' }).fill('13900000000');
  await page.getByRole('button', { name: '获取验证码' }).click();
  await expect(page.getByRole('button', { name: /\d+秒后重试/ })).toBeVisible();
  await page.getByRole('textbox', { name: '验证码' }).fill('123456');
  const record = page.waitForResponse(/\/user-info\//);
  await page.keyboard.press('Enter');
  await expect(binding).toBeHidden();
  expect(await (await record).json()).toMatchObject({ phone: '+8613900000000' });
});

test('signs in through the WeChat window after declining once', async ({ client }) => {
  const page = await client.open('/chat');
  await page.getByRole('checkbox').click();
  const answer = async (name: string) => {
    const opened = page.waitForEvent('popup');
    await page.getByRole('button', { name: '微信登录' }).click();
    await (await opened).getByRole('button', { name, exact: true }).click();
  };
  await answer('拒绝');
  await expect(dialog(page).getByText('用户取消登录')).toBeVisible();
  await expect(page.getByRole('textbox', { name: '手机号' })).not.toHaveAttribute('aria-invalid', 'true');
  await answer('同意');
  await expect(dialog(page)).toBeHidden();
  expect(await sessionOf(page)).toBeTruthy();
});

const profile = (page: Page) => page.getByRole('button', { name: /账号菜单/ });

/** URL fragment that signs in as another user. */
async function otherUsersSession(page: Page, world: string) {
  const answer = await page.request.post(`${world}/web/auth/login-otp`, {
    data: { type: 'phone', phone: '+8613800000006', token: '123456' },
  });
  const { access_token: token, refresh_token, user_id, expires_at } = await answer.json();
  const session = {
    accessToken: token,
    refreshToken: refresh_token,
    userId: user_id,
    expiresAt: new Date(expires_at * 1000).toISOString(),
  };
  const fragment = new URLSearchParams({ auth_data: JSON.stringify(session), redirect: '/customer?page=2' });
  return { token, fragment: fragment.toString() };
}

const signInByPhone = async (page: Page, number: string) => {
  await page.getByRole('checkbox').click();
  await page.getByRole('textbox', { name: '手机号' }).fill(number);
  await page.keyboard.press('Enter');
  await page.getByRole('textbox', { name: '验证码' }).fill('123456');
  await expect(dialog(page)).toBeHidden();
};

test('signing in works with a wrong system clock and without local storage', async ({ client, context }) => {
  const page = await context.newPage();
  await page.clock.install({ time: Date.now() + 36 * 3_600_000 });
  await page.goto(`${client.world}/#/chat`);
  await signInByPhone(page, '13800000001');
  await page.reload();
  await expect(profile(page)).toContainText('林知远');
  await page.close();

  const other = await client.open('/terms');
  await other.addInitScript(() => {
    for (const name of ['getItem', 'setItem', 'removeItem', 'key', 'clear'] as const)
      Storage.prototype[name] = () => {
        throw new DOMException('denied', 'SecurityError');
      };
  });
  await other.goto(`${client.world}/?again#/chat`);
  await signInByPhone(other, '13800000001');
  await expect(profile(other)).toContainText('林知远');
});

test.describe('in a plain browser', () => {
  test.use({ userAgent: 'Mozilla/5.0 Chrome/150.0.0.0 Safari/537.36' });

  test('the WeChat redirect keeps the invitation code', async ({ client }) => {
    const page = await client.open('/chat?sId=FRIEND');
    await page.getByRole('checkbox').click();
    await page.getByRole('button', { name: '微信登录' }).click();
    await page.getByRole('button', { name: '同意', exact: true }).click();
    await expect.poll(() => sessionOf(page)).toBeTruthy();
    await expect(dialog(page)).toBeHidden();
    expect(page.url()).toBe(`${client.world}/chat?sId=FRIEND`);
  });

  test('a session passed in the URL replaces the current user only after confirmation', async ({
    client,
  }) => {
    const page = await client.open('/chat', 'complete');
    const { fragment, token } = await otherUsersSession(page, client.world);
    await page.goto(`${client.world}/login#${fragment}`);
    await expect(page.getByText('您已登录其他账号')).toBeVisible();
    expect(page.url()).not.toContain(token);
    expect(await sessionOf(page)).toBe('u-complete');
    await page.getByRole('button', { name: '切换账号' }).click();
    await expect(page).toHaveURL(`${client.world}/customer?page=2`);
    expect(await sessionOf(page)).toBe('u-admin');

    await page.goto(`${client.world}/login#access_token=strange&refresh_token=r`);
    await expect(page.getByText('您已登录其他账号')).toBeVisible();
    await page.getByRole('button', { name: '保持当前账号' }).click();
    await expect(page).toHaveURL(`${client.world}/chat`);
    expect(await sessionOf(page)).toBe('u-admin');

    await page.goto(`${client.world}/chat`);
    await page.evaluate((arriving) => (location.hash = arriving), fragment);
    await expect(page).toHaveURL(`${client.world}/customer?page=2`);
  });

  test('a link signs a guest in only after confirmation, and only as the owner of its session', async ({
    client,
  }) => {
    const page = await client.open('/terms');
    const { fragment } = await otherUsersSession(page, client.world);
    const forged = fragment.replace('u-admin', 'u-complete');
    await page.goto(`${client.world}/login#${forged}`);
    await page.getByRole('button', { name: '取消' }).click();
    expect(await sessionOf(page)).toBeNull();
    await page.goto(`${client.world}/login?again#${forged}`);
    await page.getByRole('button', { name: '登录此账号' }).click();
    await expect(page).toHaveURL(`${client.world}/customer?page=2`);
    expect(await sessionOf(page)).toBe('u-admin');
  });

  test('after declining the session in a link, a guest reaches its page by signing in', async ({
    client,
  }) => {
    const page = await client.open('/terms');
    const { fragment } = await otherUsersSession(page, client.world);
    await page.goto(`${client.world}/login#${fragment}`);
    await page.getByRole('button', { name: '取消' }).click();
    await signInByPhone(page, '13800000001');
    await expect(page).toHaveURL(`${client.world}/customer?page=2`);
    expect(await sessionOf(page)).toBe('u-complete');
  });

  for (const route of ['', '#/'])
    test(`a link opens for whoever signs in there, and going back shows nothing of the previous user: /${route}`, async ({
      client,
    }) => {
      const page = await client.open('/chat', 'complete');
      const addressOf = (path: string) => `${client.world}/${route}${path}`;
      await page.goto(addressOf('knowledge-base/search?q=secret'));
      await expect(profile(page)).toContainText('林知远');
      await page.request.post(`${client.world}/standin/sign-out`);
      await page.goto(addressOf('bgcheck?from=link'));
      await signInByPhone(page, '13800000006');
      await page.reload();
      await expect(profile(page)).toContainText('陆景明');
      await expect(page).toHaveURL(addressOf('bgcheck?from=link'));
      await page.goBack();
      await expect(page).toHaveURL(addressOf('chat'));
    });

  test('a window reloads when the user changes or signs out in another window', async ({
    client,
    context,
  }) => {
    const first = await client.open('/chat', 'complete');
    await expect(profile(first)).toBeVisible();
    const second = await context.newPage();
    await second.goto(`${client.world}/#/chat`);
    await expect(profile(second)).toBeVisible();
    const anew = first.waitForEvent('load');
    const { fragment } = await otherUsersSession(second, client.world);
    await second.goto(`${client.world}/login#${fragment}`);
    await second.getByRole('button', { name: '切换账号' }).click();
    await anew;
    await expect(profile(first)).toContainText('陆景明');

    await profile(second).click();
    await second.getByRole('menuitem', { name: '登出' }).click();
    await expect(dialog(first)).toBeVisible();
    await expect(first.getByText('陆景明')).toHaveCount(0);
  });
});
