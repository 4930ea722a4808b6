import { expect, test } from './client';

for (const [width, height] of [
  [1400, 1000],
  [800, 600],
] as const)
  test(`searches, previews, stars, downloads, deletes and sends files, at ${width} px`, async ({
    client,
  }) => {
    const page = await client.open('/knowledge-base/files', 'complete');
    page.setDefaultTimeout(8000);
    await page.setViewportSize({ width, height });
    const button = (name: string | RegExp) => page.getByRole('button', { name });
    const menu = async (file: string, action: string) => {
      await button(`${file} 的操作`).click();
      await page
        .getByRole('option', { name: action })
        .or(page.getByRole('menuitem', { name: action }))
        .click();
    };
    const rows = page.getByRole('table', { name: '文件' }).getByRole('row');
    await expect(rows).toHaveCount(51, { timeout: 15_000 });

    // Select three files and star the fourth, with the keyboard only.
    await page.getByRole('checkbox', { name: '全选本页' }).focus();
    for (const key of [
      'ArrowDown',
      'Space',
      'ArrowDown',
      'Space',
      'ArrowDown',
      'Space',
      'ArrowDown',
      'ArrowRight',
    ])
      await page.keyboard.press(key);
    await expect(page.getByText('已选 3 项')).toBeVisible();
    await page.keyboard.press('ArrowRight');
    await page.keyboard.press('Enter');
    await expect(page.getByText(/^已收藏「/)).toBeVisible();
    await expect(page.getByText('已选 3 项')).toBeVisible();

    const [archive] = await Promise.all([page.waitForEvent('download'), button(/^批量下载/).click()]);
    expect(archive.suggestedFilename()).toMatch(/\.zip$/);

    // Paging clears the selection, and filters update the count.
    await button('下一页').click();
    await expect(page.getByText('已选 3 项')).toHaveCount(0);
    await button('下一页').click();
    await expect(rows).toHaveCount(25);
    await page.getByRole('tab', { name: '筛选 档案文件' }).click();
    await page.getByRole('tab', { name: '按企业档案类型筛选 图片' }).click();
    await expect(rows).toHaveCount(4);
    await expect(page.getByText(/共 3 条/)).toBeVisible();

    await page.getByRole('tab', { name: '筛选 报告' }).click();
    const [document] = await Promise.all([
      page.waitForEvent('download'),
      menu('汉堡市场周报 01.md', '导出为 Word'),
    ]);
    expect(document.suggestedFilename()).toBe('汉堡市场周报 01.docx');
    await button('打开预览 汉堡市场周报 01.md').click();
    await expect(page.getByText('户外照明的询盘多了两成。')).toBeVisible();
    // In a small window the report covers the list.
    if (width < 900) await button('关闭面板').click();
    await menu('汉堡市场周报 01.md', '删除');
    await button('确认删除').click();
    await expect(page.getByText('已删除「汉堡市场周报 01.md」')).toBeVisible();
    await expect(button('打开预览 汉堡市场周报 01.md')).toHaveCount(0);
    await expect(page.getByText('户外照明的询盘多了两成。')).toHaveCount(0);

    // Attach three files to a chat and open one of them from there.
    await page.getByRole('tab', { name: '筛选 全部' }).click();
    await page.getByPlaceholder('搜索文件名、目录或来源对话').last().fill('询盘 0');
    await expect(rows).toHaveCount(10);
    for (const number of ['01', '02', '03'])
      await page.getByRole('checkbox', { name: `选择 询盘 ${number}` }).check();
    await button(/^批量引用/).click();
    await expect(page.getByText('最近对话')).not.toBeInViewport();
    await page.getByText('引用到', { exact: true }).hover();
    await page.mouse.wheel(0, 400);
    await expect(page.getByText('最近对话')).toBeInViewport();
    await button('引用').last().click();
    await expect(page).toHaveURL(/#\/chat$/);
    const composer = page.getByRole('textbox', { name: /消息|输入|问/ }).last();
    await composer.fill('比较这三份询盘');
    await composer.press('Enter');
    const sent = page.getByText('询盘 02 里昂.pdf');
    await expect(page).toHaveURL(/#\/chat\/\d+/);
    // Wait for the end of the answer, because the question moves while the answer grows.
    await expect(button('停止')).toHaveCount(0);
    await sent.first().click();
    await expect(
      page.getByRole('dialog', { name: '文件预览' }).getByText('询盘 02 里昂.pdf').first(),
    ).toBeVisible();
  });
