import { expect, test, vi } from 'vitest';
import { openUpload } from './open-upload';

const URL_OF = 'https://files.example/chat-file-1-0-ab.xlsx';

test('saves a workbook under its own name; opens other files, and failed downloads, outside the client', async () => {
  URL.createObjectURL = () => 'blob:1';
  const saved: string[] = [];
  vi.spyOn(HTMLAnchorElement.prototype, 'click').mockImplementation(function (this: HTMLAnchorElement) {
    saved.push(this.download);
  });
  const opened = vi.spyOn(window, 'open').mockReturnValue(null);
  const fetched = vi.spyOn(globalThis, 'fetch').mockImplementation(async () => new Response('x'));
  await openUpload(URL_OF, 'Invoice #22?.XLSX', 'xlsx');
  await openUpload(URL_OF, '报价单', 'xlsx');
  expect(saved).toEqual(['Invoice #22?.XLSX', '报价单.xlsx']);
  expect(opened).not.toHaveBeenCalled();

  fetched.mockRejectedValue(new TypeError('offline'));
  await openUpload(URL_OF, 'Invoice #22.xlsx', 'xlsx');
  await openUpload('https://files.example/a.pdf', 'a.pdf', 'pdf');
  expect(saved).toHaveLength(2);
  expect(opened).toHaveBeenCalledTimes(2);
});
