import { readFile } from 'node:fs/promises';
import type { Page } from '@playwright/test';
import { expect, test } from './client';

const panel = (page: Page) => page.getByRole('complementary', { name: '结果面板' });
const text = (page: Page) => page.getByRole('region', { name: '德国灯具市场全书' });
const contents = (page: Page) => page.getByRole('navigation', { name: '本页目录' });

/** How far a chapter stands below the upper edge of the text. */
const placeOf = (page: Page, chapter: string, which = 0) =>
  text(page).evaluate(
    (box, [name, at]) => {
      const found = [...box.querySelectorAll('h2, h3')].filter((heading) => heading.textContent === name);
      return Math.round(found[at]!.getBoundingClientRect().top - box.getBoundingClientRect().top);
    },
    [chapter, which] as const,
  );

test('a long report is read by its chapters, over the whole window and beside the chat, and saved', async ({
  client,
}) => {
  const page = await client.open('/chat/140', 'many');
  await page.getByRole('button', { name: /德国灯具市场全书/ }).click();

  // Beside the chat there is room for bars alone; the wheel leads to those of later chapters.
  const bars = contents(page).getByRole('button');
  await expect(bars).toHaveCount(20);
  await bars.nth(10).hover();
  await page.mouse.wheel(0, 1200);
  await page.getByRole('button', { name: '跳转到：12. 进入计划' }).click();
  await expect.poll(() => placeOf(page, '12. 进入计划')).toBe(64);

  // The last part of the tenth subject; the whole window begins where the panel was left, and the other way round.
  await panel(page).getByRole('button', { name: '全屏' }).click();
  await expect.poll(() => placeOf(page, '12. 进入计划')).toBeLessThan(80);
  const entries = contents(page).getByRole('button');
  await expect(entries).toHaveCount(60);
  await entries.nth(49).click();
  await expect.poll(() => placeOf(page, '小结', 9)).toBe(64);
  await expect(entries.nth(49)).toHaveAttribute('aria-current', 'true');
  await page.keyboard.press('Escape');
  await expect(page.getByRole('dialog')).toHaveCount(0);
  await expect.poll(() => placeOf(page, '小结', 9).then(Math.abs)).toBeLessThan(80);

  const saved = page.waitForEvent('download');
  await panel(page).getByRole('button', { name: '导出为 PDF' }).click();
  const file = await saved;
  expect(file.suggestedFilename()).toBe('德国灯具市场全书.pdf');
  expect((await readFile(await file.path())).subarray(0, 5).toString()).toBe('%PDF-');
  await expect(page.getByText('已导出 PDF')).toBeVisible();
});

test('a diagram is a picture in an exported document', async ({ client }) => {
  const page = await client.open('/chat/140', 'many');
  const content = '# 份额\n\n```mermaid\npie\n  "德国" : 40\n  "法国" : 60\n```';
  await page.route('**/background-check/reports/content*', (route) =>
    route.fulfill({ json: { data: { content } } }),
  );
  await page.getByRole('button', { name: /德国灯具市场全书/ }).click();
  const sent = page.waitForRequest('**/files/md-to-docx');
  await panel(page).getByRole('button', { name: '导出为 Word' }).click();
  expect((await sent).postDataJSON().markdown).toMatch(
    /# 份额\n\n!\[\]\(data:image\/jpeg;base64,[\w+/=]{1000,}\)$/,
  );
  await expect(page.getByText('已导出 Word')).toBeVisible();
});
