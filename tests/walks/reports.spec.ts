import { readFile } from 'node:fs/promises';
import type { Page } from '@playwright/test';
import { expect, test } from './client';

const panel = (page: Page) => page.getByRole('complementary', { name: '结果面板' });
const text = (page: Page) => page.getByRole('region', { name: '德国照明市场全书' });
/** Opens it from its card; the chat has the same name. */
const openReport = (page: Page) =>
  page
    .getByRole('log')
    .getByRole('button', { name: /德国照明市场全书/ })
    .click();
const contents = (page: Page) => page.getByRole('navigation', { name: '本页目录' });

/** Distance from the top of the visible text to a chapter's heading. */
const placeOf = (page: Page, chapter: string, which = 0) =>
  text(page).evaluate(
    (box, [name, at]) => {
      const found = [...box.querySelectorAll('h2, h3')].filter((heading) => heading.textContent === name);
      return Math.round(found[at]!.getBoundingClientRect().top - box.getBoundingClientRect().top);
    },
    [chapter, which] as const,
  );

test('navigates a long report by chapter, in the panel and in full screen, and exports it', async ({
  client,
}) => {
  const page = await client.open('/chat/140', 'many');
  await openReport(page);

  // In the panel the table of contents is a scrollable column of bars without text.
  const bars = contents(page).getByRole('button');
  await expect(bars).toHaveCount(20);
  await bars.nth(10).hover();
  await page.mouse.wheel(0, 1200);
  await page.getByRole('button', { name: '跳转到：12. 进入计划' }).click();
  await expect.poll(() => placeOf(page, '12. 进入计划')).toBe(64);

  // Panel and full screen share the reading position. Entry 49 is the last section of chapter 10.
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
  expect(file.suggestedFilename()).toBe('德国照明市场全书.pdf');
  expect((await readFile(await file.path())).subarray(0, 5).toString()).toBe('%PDF-');
  await expect(page.getByText('已导出 PDF')).toBeVisible();
});

test('diagrams are exported as images', async ({ client }) => {
  const page = await client.open('/chat/140', 'many');
  const content = '# 份额\n\n```mermaid\npie\n  "德国" : 40\n  "法国" : 60\n```';
  await page.route('**/background-check/reports/content*', (route) =>
    route.fulfill({ json: { data: { content } } }),
  );
  await openReport(page);
  const sent = page.waitForRequest('**/files/md-to-docx');
  await panel(page).getByRole('button', { name: '导出为 Word' }).click();
  expect((await sent).postDataJSON().markdown).toMatch(
    /# 份额\n\n!\[\]\(data:image\/jpeg;base64,[\w+/=]{1000,}\)$/,
  );
  await expect(page.getByText('已导出 Word')).toBeVisible();
});
