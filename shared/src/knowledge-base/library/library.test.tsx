import { act, fireEvent, render, screen, waitFor, within } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { beforeEach, expect, test, vi } from 'vitest';
import { chats } from '../../../../service/chat/seed';
import { addReport, files } from '../../../../service/files/seed';
import { kbFiles } from '../../../../service/knowledge-base/seed';
import { testService } from '../../../../service/testing';
import { saveFileFocus } from '@/routing/file-focus';
import {
  getPendingFileReferences,
  setPendingFileReferences,
} from '@/conversation/library/file-reference-draft';
import { Toast } from '@/platform/toast';
import { ClientStores } from '@/testing/client-stores';
import { startRouter } from '@/testing/start-router';
import { pressLabel as press, pressText, user } from '@/testing/user';
import KnowledgeBasePage from '../page/KnowledgeBasePage';
// Loads the lazy screen before the first test, which would otherwise have to wait for it.
import './FilesView';
import { FileContent } from './preview/FileContent';

const service = testService({ as: 'complete' });
const objectUrlBlobs: Blob[] = [];
beforeEach(() => {
  objectUrlBlobs.length = 0;
  setPendingFileReferences(null);
  vi.spyOn(console, 'error').mockReturnValue();
  URL.createObjectURL = (file) => `blob:${objectUrlBlobs.push(file as Blob)}`;
  URL.revokeObjectURL = () => {};
});

const show = () => {
  startRouter('/knowledge-base/files');
  render(<KnowledgeBasePage />, { wrapper: ClientStores });
};
// With this many rows, queries by role take seconds.

const openImageMenu = () => user.click(screen.getAllByLabelText('image.png 的操作')[1]!);
test('the number of files is unknown, not 0, until it was loaded', async () => {
  const finishLoading = service.hold('GET /files/library');
  show();
  expect((await screen.findByLabelText('筛选 全部')).textContent).toBe('全部—');
  finishLoading();
  await waitFor(() => expect(screen.getByLabelText('筛选 全部').textContent).toMatch(/^全部\d+$/));
});

test('opens a linked file once', async () => {
  saveFileFocus({ kbPath: '/wiki/公司介绍.md', name: '公司介绍.md' });
  show();
  expect(within(await screen.findByLabelText('文件预览')).getByText('公司介绍.md')).toBeTruthy();
  await user.keyboard('{Escape}');
  await press('刷新文件列表');
  expect(screen.queryByLabelText('文件预览')).toBeNull();
});

test('finds a linked file on a later page of files with the same name', async () => {
  const records = service.world.get(files);
  const [first] = records.filter(({ source }) => source === 'attachment');
  const named = (id: number, created_at: string) => ({
    ...first!,
    id,
    created_at,
    meta: { ...first!.meta, file_name: 'image.png' },
  });
  for (let id = 9001; id <= 9055; id++) records.push(named(id, '2026-01-02T00:00:00Z'));
  records.push(named(9000, '2026-01-01T00:00:00Z'));
  saveFileFocus({ fileId: 9000, name: 'image.png' });
  show();
  await screen.findByLabelText('文件预览');
});

test('a deleted linked file leaves its name as the search text, which can be cleared', async () => {
  saveFileFocus({ fileId: 99_999, name: '没有了.pdf' });
  show();
  await pressText('清空搜索');
  await screen.findByLabelText(/^打开预览 询盘 04/);
  for (const field of screen.getAllByPlaceholderText('搜索文件名、目录或来源对话'))
    expect((field as HTMLInputElement).value).toBe('');
});

test('changing a filter clears the selection; selected files are referenced in the target chat', async () => {
  show();
  await press(/^选择 询盘 04/);
  const finishLoading = service.hold('GET /files/library');
  await press('筛选 其他');
  screen.getByLabelText('正在读取文件');
  expect(screen.queryByLabelText(/^选择 询盘 04/)).toBeNull();
  finishLoading();
  await press(/^选择 工厂视频/);
  await press(/^选择 Bluefjord AS/);
  expect(screen.getByText('已选 2 项')).toBeTruthy();
  await press(/^批量引用/);
  const picker = within(await screen.findByRole('dialog'));
  await user.click(await picker.findByText(/^Nordwind/));
  await user.click(picker.getByText('引用'));
  expect(getPendingFileReferences()).toMatchObject({
    target: { kind: 'existing', name: expect.stringContaining('Nordwind') },
    files: [{ origin_file_name: 'Bluefjord AS 海关数据.json' }],
  });
  expect(window.location.href).toMatch(/\/chat\/\d+$/);
});

test('a preview closed by a filter stays closed when the filter is removed', async () => {
  show();
  await press(/^打开预览 询盘 04/);
  await screen.findByLabelText('文件预览');
  await press('筛选 其他');
  await waitFor(() => expect(screen.queryByLabelText('文件预览')).toBeNull());
  await press('筛选 全部');
  await screen.findByLabelText(/^打开预览 询盘 04/);
  expect(screen.queryByLabelText('文件预览')).toBeNull();
});

test('shows no empty state if the library fails to load', async () => {
  service.faults.add({ path: '/files/library', status: 503 });
  show();
  await screen.findByText('重试');
  expect(screen.getByLabelText('报告 · —').textContent).not.toContain('项');
});

test('files stay listed if they cannot be loaded again, but not below other filters', async () => {
  show();
  await screen.findByLabelText(/^打开预览 询盘 04/);
  service.faults.add({ path: '/files/library', status: 503 });
  await press('刷新文件列表');
  await screen.findByText('未能更新，显示的是上次的内容');
  screen.getByLabelText(/^打开预览 询盘 04/);
  await press('筛选 其他');
  await screen.findByText(/（状态 503）$/);
  expect(screen.queryByLabelText(/^打开预览/)).toBeNull();
});

test('a failed deletion can be retried; a deleted file is deselected', async () => {
  show();
  await press(/^选择 询盘 04/);
  await press(/^询盘 04.* 的操作$/);
  await pressText('删除');
  // The client gives up after two attempts if the device is offline.
  const onLine = vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(false);
  service.faults.add({ path: '/files/:id', method: 'DELETE', offline: true, times: 2 });
  await pressText('确认删除');
  await waitFor(() =>
    expect(Toast.getState().message?.text1).toMatch(/^删除「询盘 04.*」失败（网络异常），请/),
  );
  onLine.mockRestore();
  service.faults.add({ path: '/files/library', slow: 5000 });
  await pressText('确认删除');
  await waitFor(() => expect(screen.queryByLabelText(/^打开预览 询盘 04/)).toBeNull());
  expect(screen.getByLabelText<HTMLInputElement>('全选本页').indeterminate).toBe(false);
  // The list is still reloading.
  await press(/^询盘 03.* 的操作$/);
  await pressText('删除');
  screen.getByText('确认删除');
});

test('deleting a file that no longer exists counts as success', async () => {
  show();
  await press(/^询盘 04.* 的操作$/);
  await pressText('删除');
  const all = service.world.get(files);
  all.splice(
    all.findIndex(({ meta }) => meta.file_name.startsWith('询盘 04')),
    1,
  );
  await pressText('确认删除');
  await waitFor(() => expect(Toast.getState().message?.text1).toMatch(/^已删除「询盘 04/));
  expect(screen.queryByText('确认删除')).toBeNull();
});

test('shows a file named .pdf only as a PDF, and not at all if it is another format', async () => {
  const path = '/files/:id/download';
  service.faults.add({ path, body: 'PK a renamed document', times: 1 });
  const item = { uid: 'x', name: 'x.pdf', source: 'other', file: { fileId: 1, key: 'x' } } as const;
  const { unmount } = render(<FileContent item={item} />, { wrapper: ClientStores });
  await screen.findByText('PDF 暂时读取失败，可下载后查看');
  unmount();
  service.faults.add({ path, body: '<!--%PDF-1.4--><script>alert(1)</script>' });
  render(<FileContent item={item} />, { wrapper: ClientStores });
  const frame = await screen.findByTitle<HTMLIFrameElement>('x.pdf');
  expect(objectUrlBlobs[Number.parseInt(frame.src.replace('blob:', ''), 10) - 1]?.type).toBe(
    'application/pdf',
  );
});

test('an empty text is not shown as a failure', async () => {
  service.faults.add({ path: '/kb/read', body: { data: { content: '' } } });
  const item = { uid: 'x', name: 'x.md', source: 'kb', kb: { path: '/wiki/x.md' } } as const;
  render(<FileContent item={item} />, { wrapper: ClientStores });
  await screen.findByText('文件内容为空');
});

test('keeps customs records if they cannot be loaded again', async () => {
  const file = { fileId: 1, key: 'x', type: 'tendata', tendataId: 1 };
  const item = { uid: 'x', name: 'x.json', source: 'other', file } as const;
  service.faults.add({ path: '/tendata/:id', body: { data: {} }, times: 1 });
  const { rerender } = render(<FileContent item={item} />, { wrapper: ClientStores });
  await waitFor(() => expect(screen.queryByText('正在读取 Tendata 数据…')).toBeNull());
  rerender(<p />);
  service.faults.add({ path: '/tendata/:id', offline: true });
  rerender(<FileContent item={item} />);
  await waitFor(() => expect(console.error).toHaveBeenCalled());
  await act(async () => undefined);
  expect(screen.queryByText(/^Tendata 数据暂时读取失败/)).toBeNull();
});

test('lists older files if the newest cannot be referenced', async () => {
  const all = service.world.get(files);
  const archive = { ...all[0]!, created_at: service.world.time() };
  for (let n = 0; n < 30; n += 1)
    all.push({
      ...archive,
      id: 9000 + n,
      meta: { ...archive.meta, file_name: `${n}.zip`, mime_type: 'application/zip' },
    });
  show();
  await user.type((await screen.findAllByPlaceholderText('搜索文件名、目录或来源对话'))[0]!, 'Bluefjord');
  await press(/^选择 Bluefjord AS/);
  await press(/^批量引用/);
  await pressText('＋ 添加其他文件');
  expect((await screen.findAllByText('添加')).length).toBeGreaterThan(5);

  // Removed files are not referenced.
  await user.click(screen.getAllByText('添加')[0]!);
  const added = screen.getAllByLabelText(/^移除 /)[1]!.getAttribute('aria-label');
  await press(/^移除 Bluefjord AS/);
  await pressText('引用');
  const names = getPendingFileReferences()?.files.map(({ origin_file_name }) => `移除 ${origin_file_name}`);
  expect(names).toEqual([added]);
});

test('a long export stops blocking the client after a while; a failed or empty one is reported', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'], shouldAdvanceTime: true });
  const fakeTimeUser = userEvent.setup({ advanceTimers: vi.advanceTimersByTimeAsync });
  let releaseRequest: (() => void) | undefined;
  const released = new Promise<void>((resolve) => (releaseRequest = resolve));
  const { fetch } = globalThis;
  globalThis.fetch = async (input, init) => {
    if ((input as string).endsWith('/md-to-pdf')) await released;
    return fetch(input, init);
  };
  addReport(service.world, service.world.get(chats)[0]!, { key: 'empty', name: '空报告', markdown: ' ' });
  show();
  await fakeTimeUser.click(await screen.findByLabelText('筛选 报告'));
  // The newest comes first.
  const [empty, written] = await screen.findAllByLabelText(/^打开预览/);
  const exportReport = async (report = written) => {
    fireEvent.contextMenu(report!);
    await fakeTimeUser.click(await screen.findByText('导出为 PDF'));
  };
  await exportReport();
  await screen.findByText('正在导出 PDF，请稍候…');
  await act(() => vi.advanceTimersByTimeAsync(20_000));
  expect(screen.queryByText('正在导出 PDF，请稍候…')).toBeNull();
  releaseRequest?.();
  await waitFor(() => expect(Toast.getState().message?.text1).toBe('已导出 PDF'));
  await exportReport(empty);
  await waitFor(() => expect(Toast.getState().message?.text1).toBe('当前没有可导出的内容'));
  service.faults.add({ path: '/files/md-to-pdf', status: 500 });
  await exportReport();
  await waitFor(() => expect(Toast.getState().message?.text1).toBe('导出 PDF 失败，请稍后再试'));
  expect(screen.queryByText('正在导出 PDF，请稍候…')).toBeNull();
});

test('the confirmation distinguishes files with the same name, and only the right one is deleted', async () => {
  const all = service.world.get(files);
  const [first] = all.filter(({ source }) => source === 'attachment');
  const pasted = [9001, 9002].map((id) => ({
    ...first!,
    id,
    created_at: `2020-01-0${id - 9000}T11:00:00Z`,
    meta: { ...first!.meta, file_name: 'image.png' },
  }));
  service.world.set(files, [...all.slice(0, 3), ...pasted]);
  show();
  const field = await screen.findAllByPlaceholderText('搜索文件名、目录或来源对话');
  await user.type(field[0]!, 'image.png');
  await waitFor(() => expect(screen.getAllByLabelText('image.png 的操作')).toHaveLength(2));
  await waitFor(() => expect(screen.getAllByLabelText(/^打开预览/)).toHaveLength(2));
  service.faults.add({ path: '/files/:id/download', status: 500, times: 1 });
  await openImageMenu();
  await pressText('下载');
  await waitFor(() => expect(Toast.getState().message?.text1).toBe('「image.png」下载失败，请稍后重试'));
  const finishDownload = service.hold('GET /files/:id/download');
  for (const _ of [1, 2]) {
    await openImageMenu();
    await pressText('下载');
  }
  await waitFor(() => expect(Toast.getState().message?.text1).toBe('上一个文件还在下载，请稍候'));
  finishDownload();
  await openImageMenu();
  await pressText('删除');
  await screen.findByText(/将删除「image.png」（.*2020\D0?1\D0?1\D.*）/);
  await pressText('确认删除');
  await waitFor(() => expect(service.world.get(files).map(({ id }) => id)).not.toContain(9001));
  expect(service.world.get(files)).toHaveLength(4);
});

test('filters by folder; favourites and downloads apply to the selected files', async () => {
  const starred = () =>
    service.world
      .get(kbFiles)
      .filter(({ path, is_favorite }) => is_favorite && path.startsWith('/src/uploads/产品/'))
      .map(({ path }) => path.split('/').at(-1));
  const attachment = service.world.get(files).find(({ meta }) => meta.file_name.startsWith('询盘 04'))!;
  attachment.favorite_item_id = null;
  const waitForFavorite = (isOn: boolean) =>
    waitFor(() => expect(attachment.favorite_item_id !== null).toBe(isOn));
  show();
  await press(/^收藏 询盘 04/);
  await waitForFavorite(true);
  await press(/^取消收藏 询盘 04/);
  await waitForFavorite(false);
  await waitFor(() => expect(Toast.getState().message?.text1).toMatch(/^已取消收藏「询盘 04/));
  await press(/^选择 询盘 04/);
  await press('收藏已选的 1 个文件');
  await waitForFavorite(true);
  await waitFor(() => expect(Toast.getState().message?.text1).toBe('已收藏 1 个文件'));

  await press('筛选 档案文件');
  await press('上传资料，2 项');
  await waitFor(() => expect(screen.getAllByLabelText(/^打开预览/)).toHaveLength(2));
  await press('取消收藏 出口报价表.xlsx');
  await waitFor(() => expect(starred()).toEqual([]));
  service.faults.add({ path: '/favorite/kb', status: 500, times: 1 });
  await press('收藏 出口报价表.xlsx');
  await waitFor(() => expect(Toast.getState().message?.text1).toMatch(/^收藏「出口报价表.xlsx」失败/));
  await press('收藏 出口报价表.xlsx');
  await waitFor(() => expect(starred()).toEqual(['出口报价表.xlsx']));
  await press('取消收藏 出口报价表.xlsx');
  await waitFor(() => expect(starred()).toEqual([]));

  await press('选择 LED 灯具目录.pdf');
  service.faults.add({ path: '/favorite/kb', status: 500, times: 1 });
  await press('收藏已选的 1 个文件');
  await waitFor(() => expect(Toast.getState().message?.text1).toBe('收藏失败（500），请稍后重试'));
  await press('收藏已选的 1 个文件');
  await waitFor(() => expect(starred()).toEqual(['LED 灯具目录.pdf']));
  await press('批量下载已选的 1 个文件');
  await waitFor(() =>
    expect(service.sent('POST /files/batch-download')).toEqual([
      { items: [{ source: 'kb', kbPath: '/src/uploads/产品/LED 灯具目录.pdf' }] },
    ]),
  );
  service.faults.add({ path: '/files/batch-download', status: 500, times: 1 });
  await press('批量下载已选的 1 个文件');
  await waitFor(() => expect(Toast.getState().message?.text1).toBe('批量下载失败，请稍后重试'));
});

test('shows the last page if the current one no longer exists', async () => {
  Element.prototype.scrollTo = () => {};
  show();
  await screen.findByLabelText(/^打开预览 询盘 04/);
  await press('下一页');
  await waitFor(() => expect(screen.queryByLabelText(/^打开预览 询盘 04/)).toBeNull());
  service.world.set(files, []);
  await press('刷新文件列表');
  await screen.findByLabelText('打开预览 LED 筒灯.md');
});
