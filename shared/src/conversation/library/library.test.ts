import { beforeEach, expect, test, vi } from 'vitest';
import { getGlobalAuthTokenStorage } from '@/core/session';
import { testService } from '../../../../service/testing';
import { downloadLibraryBatch, downloadLibraryFile, exportReportFile, readFileName } from './download';
import { fetchFileBlob } from './file-bytes';
import { getFileLibrary, setFileFavorites } from './file-library';
import { toSafeFileName } from './safe-file-name';
import { getRecentChats } from './recent-chats';
import type { FileLibraryItem } from './types';

const service = testService({ as: 'complete' });
const saved: string[] = [];
beforeEach(() => {
  vi.spyOn(console, 'error').mockReturnValue();
  saved.length = 0;
  URL.createObjectURL = () => 'blob:file';
  URL.revokeObjectURL = () => {};
  vi.spyOn(HTMLAnchorElement.prototype, 'click').mockImplementation(function click(this: HTMLAnchorElement) {
    saved.push(this.download);
  });
});
const report = async (): Promise<FileLibraryItem> => {
  const response = await getFileLibrary({ source: 'report', limit: 1 });
  if (response.error !== undefined) throw new Error(response.error);
  return response.data.items[0]!;
};

test('sends only filters with a value, and keeps the error code', async () => {
  const all = { source: 'all', kind: 'all', kbKind: 'all', sort: '', q: '  ' };
  expect(await getFileLibrary(all)).toMatchObject({ data: { items: expect.any(Array) }, status: 200 });
  const fetching = vi.spyOn(globalThis, 'fetch');
  await getFileLibrary({ ...all, offset: 0, q: ' 报告 ', favoriteOnly: true });
  const url = new URL(fetching.mock.calls.at(-1)?.[0] as string);
  expect(Object.fromEntries(url.searchParams)).toEqual({ q: '报告', offset: '0', favorite_only: 'true' });
  service.faults.add({ path: '/files/library', status: 400, code: 52_150 });
  expect(await getFileLibrary()).toMatchObject({ error: '服务暂时不可用', errorCode: 52_150 });
});

test('lists files without counts, and skips empty warnings', async () => {
  const body = { data: { items: [{ uid: 'a', name: '报告.md' }], counts: null, warnings: [null] } };
  service.faults.add({ path: '/files/library', body, times: 1 });
  expect(await getFileLibrary()).toMatchObject({
    data: { items: [{ uid: 'a' }], counts: {}, warnings: [] },
  });
});

test('a download is saved under a file name without a path', async () => {
  const item = await report();
  expect(await downloadLibraryFile({ ...item, name: String.raw`..\..\启动/报告.md` })).toBe(true);
  expect(await exportReportFile({ ...item, name: '报告.md' }, 'pdf')).toBe('ok');
  expect(await downloadLibraryBatch([item])).toBe(true);
  expect(saved).toHaveLength(3);
  expect(saved[0]).toBe('报告.md');
  for (const name of saved) expect(name).not.toMatch(/[/\\]/);
});

test('a profile page is saved as Markdown, a source as the original file', async () => {
  const response = await getFileLibrary({ source: 'kb', q: 'LED' });
  const items = response.error === undefined ? response.data.items : [];
  const save = vi.spyOn(URL, 'createObjectURL');
  for (const name of ['LED 筒灯.md', 'LED 灯具目录.pdf'])
    expect(await downloadLibraryFile(items.find((item) => item.name === name)!)).toBe(true);
  const starts = save.mock.calls.map(async ([file]) => (await (file as Blob).text()).slice(0, 4));
  expect(await Promise.all(starts)).toEqual(['# LE', '%PDF']);
});

test("an administrator saves a member's page, not the own one with the same path", async () => {
  service.signIn('admin');
  const response = await getFileLibrary({ source: 'kb', q: 'company-profile', ownerUserId: 'u-quota' });
  const page = response.error === undefined ? response.data.items[0]! : undefined;
  expect(await downloadLibraryFile(page!, 'u-quota')).toBe(true);
  expect(service.requests.at(-1)).toMatchObject({
    path: '/kb/read',
    query: expect.stringContaining('ownerUserId=u-quota') as string,
  });
});

test('the login page of a network is not saved as the requested file', async () => {
  const item = await report();
  service.faults.add({ path: '/files/*', notJson: true });
  expect(await downloadLibraryBatch([item])).toBe(false);
  expect(await downloadLibraryFile({ ...item, name: '报价.xlsx' })).toBe(false);
  expect(await downloadLibraryFile({ ...item, name: '展会.html' })).toBe(true);
});

test('saves nothing if the download is forbidden or fails', async () => {
  const item = await report();
  const locked = { ...item, capabilities: { download: false } };
  const before = service.requests.length;
  expect(await downloadLibraryFile(locked)).toBe(false);
  expect(await downloadLibraryBatch([locked])).toBe(false);
  expect(await downloadLibraryFile({ ...item, file: null })).toBe(false);
  expect(service.requests).toHaveLength(before);
  service.faults.add({ path: '/files/:id/download', offline: true });
  expect(await downloadLibraryFile(item)).toBe(false);
  await expect(exportReportFile(item, 'pdf')).rejects.toThrow('could not be read');
  expect(saved).toEqual([]);
});

test("does not return a user's file after he has signed out", async () => {
  const item = await report();
  const release = service.hold('GET /files/:id/download');
  const fetching = vi.spyOn(globalThis, 'fetch');
  const download = fetchFileBlob(item.file!.fileId!, item);
  await vi.waitFor(() => expect(fetching).toHaveBeenCalled());
  await getGlobalAuthTokenStorage().clearAuthData();
  release();
  expect(await download).toBeNull();
});

test.each([
  [`attachment; filename="a.zip"; filename*=UTF-8''%E6%96%87%E4%BB%B6.zip`, '文件.zip'],
  [`attachment; FILENAME*=utf-8''%E6`, ''],
  ['attachment; filename=a b.zip ; x=1', 'a b.zip'],
  ['attachment', ''],
  [null, ''],
])('reads from %s the name "%s"', (disposition, name) => expect(readFileName(disposition)).toBe(name));

test.each([
  ['/etc/passwd', 'passwd'],
  ['..', 'fallback'],
  ['a/..', 'fallback'],
  ['Nordlux A/S 报告.pdf', 'Nordlux A_S 报告.pdf'],
  ['报告\u202Efdp.exe', '报告fdp.exe'],
  [' ', 'fallback'],
])('%j is saved as "%s"', (name, safe) => expect(toSafeFileName(name, 'fallback')).toBe(safe));

test('favourites are sent without duplicates; an empty list sends no request', async () => {
  expect(await setFileFavorites([])).toEqual({ status: 200 });
  await setFileFavorites([3, 3, 3]);
  expect(service.sent('POST /favorite/files')).toEqual([{ file_ids: [3] }]);
});

test('recent chats: at most the requested number, each with a name', async () => {
  expect((await getRecentChats(3)).data).toHaveLength(3);
  expect((await getRecentChats(0)).data).toEqual([]);
  service.signIn('admin');
  const names = JSON.stringify(await getRecentChats());
  expect(names).toContain('意大利厨具进口商');
  expect(names, "a colleague's").not.toContain('法国园艺工具进口商');
  service.faults.add({ path: '/chats', status: 500 });
  expect(await getRecentChats()).toMatchObject({ error: '服务暂时不可用', status: 500 });
});
