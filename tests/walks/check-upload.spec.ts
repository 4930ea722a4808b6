import { expect, test } from './client';

const TABLE = `公司名称,官网,国家
Aurora Lighting,aurora.example,意大利
,,意大利
Corona Lighting,corona.example,意大利
Aurora Lighting,aurora.example,意大利`;

test('corrects, selects and checks companies from a spreadsheet and keeps the rest for later', async ({
  client,
}) => {
  const page = await client.open('/bgcheck', 'complete');
  const press = (name: string | RegExp) => page.getByRole('button', { name }).click();

  await press('上传文件');
  const choosing = page.waitForEvent('filechooser');
  await press(/拖入图片或表格/);
  await (await choosing).setFiles({ name: '展会.csv', mimeType: 'text/csv', buffer: Buffer.from(TABLE) });
  await expect(page.getByText('可提交 2 家 · 已选 2 家')).toBeVisible();
  await press('编辑第 3 行');
  await page.keyboard.type('Borealis Lighting');
  await page.keyboard.press('Enter');
  await page.getByRole('checkbox', { name: '选择第 3 行' }).check();
  await page.getByRole('checkbox', { name: '取消选择第 4 行' }).uncheck();
  await press('提交并生成背调报告');
  await expect(page.getByText('Aurora Lighting（aurora.example）、Borealis Lighting')).toBeVisible();
  await press('确认并开始');

  // The second check is queued behind the first and can still be cancelled.
  const records = page.getByRole('list', { name: '背调记录' }).getByRole('listitem');
  await expect(records.nth(0)).toContainText('进行中');
  await press('取消Borealis Lighting');
  await expect(records.nth(1)).toContainText('已取消');

  await press('上传文件');
  await expect(page.getByText('可提交 1 家 · 已选 1 家')).toBeVisible();
});
