import { expect, test } from './client';
import { atBothSizes, clickAtBothSizes, LARGE, SMALL, switchSize } from './window-sizes';

test('searches, previews, stars, downloads, deletes and sends files', async ({ client }) => {
  const page = await client.open('/knowledge-base/files', 'complete');
  const button = (name: string | RegExp) => page.getByRole('button', { name });
  const item = (name: string) => page.getByRole('option', { name }).or(page.getByRole('menuitem', { name }));
  const menu = async (file: string, action: string) => {
    await button(`${file} 的操作`).click();
    // The last item has to be in reach too.
    await item('删除').click({ trial: true });
    await item(action).click();
  };
  const rows = page.getByRole('table', { name: '文件' }).getByRole('row');
  await expect(rows).toHaveCount(51);

  // Select three files and star the next two, with the keyboard only.
  await page.getByRole('checkbox', { name: '全选本页' }).focus();
  for (const key of ['ArrowDown', 'Space', 'ArrowDown', 'Space', 'ArrowDown', 'Space'])
    await page.keyboard.press(key);
  const star = async (row: number) => {
    await page.getByRole('checkbox', { name: '全选本页' }).focus();
    for (const key of [...Array(row).fill('ArrowDown'), 'ArrowRight', 'ArrowRight', 'Enter'])
      await page.keyboard.press(key);
    await expect(rows.nth(row).getByRole('button', { name: /^取消收藏/ })).toBeVisible();
    await expect(page.getByText(/^已收藏「/).last()).toBeVisible();
    await expect(page.getByText('已选 3 项')).toBeVisible();
  };
  await star(4);
  await switchSize(page);
  await star(5);

  const downloading = page.waitForEvent('download');
  await clickAtBothSizes(button(/^批量下载/));
  expect((await downloading).suggestedFilename()).toMatch(/\.zip$/);

  // Paging clears the selection, and filters update the count.
  await clickAtBothSizes(button('下一页'));
  await expect(page.getByText('已选 3 项')).toHaveCount(0);
  await clickAtBothSizes(button('下一页'));
  await expect(rows).toHaveCount(25);
  await clickAtBothSizes(page.getByRole('tab', { name: '筛选 档案文件' }));
  await clickAtBothSizes(page.getByRole('tab', { name: '按企业档案类型筛选 图片' }));
  await expect(rows).toHaveCount(4);
  await atBothSizes(page, () => expect(page.getByText(/共 3 条/)).toBeVisible());

  await clickAtBothSizes(page.getByRole('tab', { name: '筛选 报告' }));
  await page.setViewportSize(SMALL);
  const exporting = page.waitForEvent('download');
  await menu('汉堡市场周报 01.md', '导出为 Word');
  expect((await exporting).suggestedFilename()).toBe('汉堡市场周报 01.docx');

  const report = page.getByText('户外照明的询盘多了两成。');
  await button('打开预览 汉堡市场周报 01.md').click();
  await expect(report).toBeVisible();
  // In a small window the report covers the list.
  await button('关闭面板').click();
  await page.setViewportSize(LARGE);
  await button('打开预览 汉堡市场周报 01.md').click();
  await expect(report).toBeVisible();
  await menu('汉堡市场周报 01.md', '删除');
  await clickAtBothSizes(button('确认删除'));
  await expect(page.getByText('已删除「汉堡市场周报 01.md」')).toBeVisible();
  await expect(button('打开预览 汉堡市场周报 01.md')).toHaveCount(0);
  await expect(report).toHaveCount(0);

  // Attach three files to a chat and open one of them from there.
  await clickAtBothSizes(page.getByRole('tab', { name: '筛选 全部' }));
  await page.getByPlaceholder('搜索文件名、目录或来源对话').last().fill('询盘 0');
  await expect(rows).toHaveCount(10);
  for (const number of ['01', '02', '03'])
    await clickAtBothSizes(page.getByRole('checkbox', { name: `选择 询盘 ${number}` }));
  await clickAtBothSizes(button(/^批量引用/));
  const recentChats = page.getByText('最近对话');
  await atBothSizes(page, async () => {
    await expect(recentChats).not.toBeInViewport();
    await page.getByText('引用到', { exact: true }).hover();
    await page.mouse.wheel(0, 400);
    await expect(recentChats).toBeInViewport();
    await page.mouse.wheel(0, -400);
  });
  await clickAtBothSizes(button('引用').last());
  await expect(page).toHaveURL(/#\/chat$/);
  const composer = page.getByRole('textbox', { name: /消息|输入|问/ }).last();
  await client.setAnswerPace(0.2);
  await composer.fill('参考这三份询盘写一封开发信');
  await composer.press('Enter');
  const sent = page.getByText('询盘 02 里昂.pdf');
  await expect(page).toHaveURL(/#\/chat\/\d+/);
  // Wait for the end of the answer, because the question moves while the answer grows.
  await expect(button(/^有帮助/)).toBeAttached();
  // Scrolls up as a user does; the chat returns to its end from a position to which only the test has scrolled.
  await button(/^有帮助/).hover();
  await page.mouse.wheel(0, -2000);
  await expect(sent.first()).toBeInViewport();
  await clickAtBothSizes(sent.first());
  const preview = page.getByRole('dialog', { name: '文件预览' }).getByText('询盘 02 里昂.pdf').first();
  await atBothSizes(page, () => expect(preview).toBeVisible());
});

test("scripts in a stranger's picture cannot read the session", async ({ client, context }) => {
  const page = await client.open('/terms', 'complete');
  const script = `document.documentElement.id = localStorage.getItem('sw.auth.access_token')`;
  await page.route(/\/files\/\d+\/download$/, (route) =>
    route.fulfill({
      contentType: 'image/svg+xml',
      body: `<svg xmlns="http://www.w3.org/2000/svg" width="90" height="90"><script>${script}</script></svg>`,
    }),
  );
  await page.goto(`${client.world}/#/knowledge-base/files`);
  await page.getByPlaceholder('搜索文件名、目录或来源对话').last().fill('展位照片 26');
  await page.getByRole('button', { name: '打开预览 展位照片 26.png' }).click();
  const address = await page.getByRole('img', { name: '展位照片 26.png' }).last().getAttribute('src');
  const tab = await context.newPage();
  await tab.goto(address ?? '');
  expect(await tab.locator('svg').getAttribute('id')).toBeNull();

  // Any other content that a page opens under the client's own origin cannot run scripts either.
  const opening = page.waitForEvent('popup');
  await page.evaluate((html) => {
    window.open(URL.createObjectURL(new Blob([html], { type: 'text/html' })));
  }, `<p>opened</p><script>${script}</script>`);
  const opened = await opening;
  await expect(opened.getByText('opened')).toBeVisible();
  expect(await opened.locator('html').getAttribute('id')).toBeNull();
  for (const other of [tab, opened]) await other.close();
});

test('a press beside the list of files closes it, and Enter sends the message with the picked file', async ({
  client,
}) => {
  const page = await client.open('/chat', 'complete');
  await page.getByRole('textbox', { name: /输入公司名/ }).fill('看一下这份分析');
  await page.getByRole('button', { name: '添加文件' }).click();
  await page.getByRole('menuitem', { name: /^引用文件/ }).click();
  const search = page.getByRole('textbox', { name: '搜索要引用的文件' });
  await page.getByText('墨西哥五金工具市场分析.md').click();
  // The list is narrower than the text box above which it stands.
  const list = (await search.boundingBox())!;
  await page.mouse.click(list.x + list.width + 100, list.y + list.height);
  await expect(search).toBeHidden();
  await page.keyboard.press('Enter');
  await expect(page.getByRole('log')).toContainText('看一下这份分析');
});
