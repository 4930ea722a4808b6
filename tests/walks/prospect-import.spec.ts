import { xlsx } from '../../service/files/xlsx';
import { expect, test } from './client';

const ROWS = [
  ['公司名称', '官网', '国家', '联系人', '邮箱'],
  ...['Aurora', 'Borealis', 'Corona', 'Dusk'].map((name) => [
    `${name} Lighting`,
    `https://www.${name.toLowerCase()}.example`,
    '意大利',
    `${name} Rossi`,
    `hi@${name.toLowerCase()}.example`,
  ]),
];

test('imports half of a workbook, the rest after a reload, and adds the companies to the outreach pool', async ({
  client,
}) => {
  const page = await client.open('/customer', 'complete');
  const dialog = page.getByRole('dialog', { name: '导入潜客' });
  const press = (name: string | RegExp) => page.getByRole('button', { name }).click();

  await press('导入潜客');
  const choosing = page.waitForEvent('filechooser');
  await press('选择文件');
  await (await choosing).setFiles({ name: '展会.xlsx', mimeType: '', buffer: Buffer.from(xlsx(ROWS)) });
  await press('开始解析');
  await expect(dialog.getByText('识别到 4 家公司')).toBeVisible();
  // Select rows with the keyboard.
  await page.getByRole('checkbox', { name: '选择 Aurora Lighting' }).focus();
  await page.keyboard.press('Space');
  await page.keyboard.press('ArrowDown');
  await page.keyboard.press('Space');
  await press('导入 2 条潜客');
  await press('确认导入');
  await expect(dialog.getByText('新增 2 · 更新 0 · 跳过 0 · 本次扣 2 小鱼干')).toBeVisible();

  await page.reload();
  await press('导入潜客');
  await dialog.getByRole('button', { name: '去导入 展会.xlsx' }).click();
  await expect(dialog.getByText('已处理 2 / 共 4 · 已选 2 家')).toBeVisible();
  await press('导入 2 条潜客');
  await press('确认导入');
  await press('完成');

  await page.getByPlaceholder(/^搜索公司名/).fill('Rossi');
  await expect(page.locator('[data-company]')).toHaveCount(4);
  await press('批量操作');
  await page.getByRole('checkbox', { name: /全选/ }).check();
  await press('加入触达池');
  await page.getByRole('dialog').getByText('Luna').click();
  await press('确认加入');
  await expect(page.getByText('已加入触达池并启动（4）')).toBeVisible();
  await expect(page.getByRole('listitem').getByText('触达 · Luna')).toHaveCount(4);
});
