import { expect, test } from './client';
import { retry, retryUntilVisible } from './retries';

test('the window shows its title bar and the first screen', async ({ client }) => {
  const page = await client.open('/chat', 'complete');
  await expect(page.getByRole('button', { name: '刷新页面' })).toBeVisible();
  await expect(page.getByRole('navigation', { name: '主导航' })).toBeVisible();
});

test('unknown addresses show the not-found page, an empty one shows the chat', async ({ client }) => {
  const page = await client.open('/nope');
  await expect(page.getByText('页面未找到')).toBeVisible();
  await page.goto(`${client.world}/#/`);
  await expect(page).toHaveURL(/#\/chat$/);
});

test('the window buttons are not blocked by dialogs, but a click closes an open menu first', async ({
  client,
}) => {
  const page = await client.open('/chat');
  const minimises = () =>
    page.evaluate(
      () => String((window as { hostCalls?: unknown }).hostCalls).split('window-minimize').length - 1,
    );
  const dialog = page.getByRole('dialog', { name: '登录' });
  await expect(dialog).toBeVisible();
  await page.getByRole('button', { name: '最小化' }).click();
  await expect(dialog).toBeVisible();
  expect(await minimises()).toBe(1);

  await client.open('/chat', 'complete');
  await page.reload();
  await page.getByRole('button', { name: /账号菜单/ }).click();
  await expect(page.getByRole('menu')).toBeVisible();
  await page.getByRole('button', { name: '最小化' }).click();
  expect(await minimises()).toBe(1);
});

test('the web site starts in older browsers', async ({ client, page }) => {
  await page.addInitScript(() => {
    const iterator = Object.getPrototypeOf(Object.getPrototypeOf([].values())) as object;
    for (const name of ['map', 'filter', 'some', 'every', 'find', 'toArray'])
      Reflect.deleteProperty(iterator, name);
    for (const name of ['requestIdleCallback', 'navigation', 'Iterator'])
      Reflect.deleteProperty(window, name);
    for (const name of ['findLast', 'toReversed', 'toSorted', 'toSpliced', 'with'])
      Reflect.deleteProperty(Array.prototype, name);
    for (const name of ['parse', 'canParse']) Reflect.deleteProperty(URL, name);
    Reflect.deleteProperty(Promise, 'try');
    Reflect.deleteProperty(AbortSignal, 'any');
    CSS.supports = (property: string) => !['field-sizing', 'color'].includes(property);
  });
  await client.open('/chat/101', 'complete');
  await expect(page.getByRole('navigation', { name: '主导航' })).toBeVisible();
  await expect(page.getByText('建议今天只处理第一批')).toBeVisible();
  const unread = await page.evaluate(() =>
    Array.from(document.styleSheets, ({ cssRules }) => Array.from(cssRules, ({ cssText }) => cssText))
      .flat()
      .filter((rule) => /color-mix\(in srgb, ?var\(--c-/.test(rule)),
  );
  expect(unread, 'colours that these browsers leave out').toEqual([]);
  const message = page.getByRole('textbox', { name: '现在就开始吧' });
  await retry(page, async (soon) => {
    await message.fill('1\n2\n3\n4\n5');
    await soon(message).toHaveAttribute('style', /height: 1\d\dpx/);
  });
});

test('a page left open during a release survives missing files and loads the new version on navigation', async ({
  client,
  page,
}) => {
  await client.open('/customer', 'complete');
  const tag = page.getByText('+ 标签').first();
  await expect(tag).toBeVisible();
  // The announcement opens after the first screen has loaded.
  await page.waitForLoadState('networkidle');
  const files = /assets\/.*\.(js|css)$/;
  await page.route(files, (route) => route.fulfill({ status: 404 }));
  await tag.click();
  await expect(page.getByText('没有加载成功')).toBeVisible();
  await page.unroute(files);
  // The dialog of an earlier click may have opened in the meantime and cover the button.
  await retryUntilVisible(page.getByRole('dialog'), () => tag.click());
  await page.keyboard.press('Escape');

  await page.route(files, (route) => route.fulfill({ status: 404 }));
  await page.route(
    ({ href }) => href.split('#')[0] === `${client.world}/`,
    async (route) => {
      if (route.request().resourceType() === 'document') {
        await page.unroute(files);
        return route.continue();
      }
      const now = await route.fetch();
      return route.fulfill({
        response: now,
        body: (await now.text()).replaceAll(/index-[\w-]+\.js/g, 'index-new.js'),
      });
    },
  );
  await page.getByRole('navigation', { name: '主导航' }).getByText('邮件', { exact: true }).click();
  await expect(page.getByText('Anna Kowalska').first()).toBeVisible();
});
