import { gunzipSync } from 'node:zlib';
import { expect, test } from './client';

test('crash reports contain no names of files that the user has opened', async ({ client }) => {
  const page = await client.open('/terms', 'complete');
  // Only a tenth of the sessions sends traces, which describe pressed elements too.
  await page.addInitScript(() => {
    const random = Math.random;
    Math.random = () => random() / 20;
  });
  let reports = '';
  // Reports stay without a response: the browser counts answered ones a little longer than the reporter does, and then
  // refuses the next one for its size.
  await page.route('http://reports.example/**', (route) => {
    const data = route.request().postDataBuffer() ?? Buffer.alloc(0);
    reports += data[0] === 0x1f ? gunzipSync(data).toString() : data.toString();
  });
  await page.route(`${client.world}/`, async (route) => {
    const response = await route.fetch();
    const setting = '{"CRASH_REPORT_DSN":"http://key@reports.example/1",';
    await route.fulfill({
      response,
      body: (await response.text()).replace('{"SSE_BASE_URL"', `${setting}"SSE_BASE_URL"`),
    });
  });
  await page.goto(`${client.world}/#/terms`);
  await page.reload();
  await page.evaluate(() => (location.hash = '#/knowledge-base/files'));
  await page.getByPlaceholder('搜索文件名、目录或来源对话').last().fill('询盘 04');
  await page.getByRole('button', { name: /^打开预览 询盘 04/ }).click();
  await page.evaluate(() => console.error('something broke'));
  await expect.poll(() => reports).toContain('something broke');
  await page.evaluate(() => Object.defineProperty(document, 'visibilityState', { value: 'hidden' }));
  await expect
    .poll(async () => {
      // Only presses whose effect has been drawn are reported.
      await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')));
      return reports;
    })
    .toContain('inp.target');
  expect(reports).not.toContain('询盘');
});
