import { writeFileSync } from 'node:fs';
import { expect, test } from './client';

test('a draft with a file appears in a second window and is cleared there after sending', async ({
  client,
  context,
}, info) => {
  const first = await client.open('/chat', 'complete');
  const box = (page: typeof first) => page.getByRole('textbox').last();
  const file = info.outputPath('报价单.txt');
  writeFileSync(file, 'LED 9 W, 1.20 USD');
  const choosing = first.waitForEvent('filechooser');
  await first.getByRole('button', { name: '添加文件' }).click();
  await first.getByRole('menuitem', { name: /^上传文件/ }).click();
  await (await choosing).setFiles(file);
  await box(first).fill('看一下这份报价');
  await expect.poll(() => first.evaluate(() => Object.keys(localStorage).join())).toMatch(/draft\.with_/);

  const second = await context.newPage();
  await second.goto(first.url());
  await expect(box(second)).toHaveValue('看一下这份报价');
  await expect(second.getByText('报价单.txt')).toBeVisible();
  await box(first).press('Enter');
  await expect(box(second)).toHaveValue('');
  await expect(second.getByText('报价单.txt')).toBeHidden();
});
