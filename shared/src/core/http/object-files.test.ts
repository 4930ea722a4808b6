import { expect, it, vi } from 'vitest';
import { isAutoOpenSuspended } from '@/platform/auto-open';
import { canClosePage } from '@/testing/can-close-page';
import { testService } from '../../../../service/testing';
import { getGlobalAuthTokenStorage } from '../session/global-token-store';
import { buildPublicObjectUrl, objectPath } from './object-paths';
import { downloadNamedFile } from './download-named-file';
import { downloadFile } from './object-download';
import { uploadFile, uploadFileWithProgress } from './object-upload';
import { sendWithProgress } from './send-upload';
import { buildAgentResourcePath } from './upload-rules';

const service = testService({ as: 'complete' });

it('uploads a file whose name must be encoded and downloads it', async () => {
  const object = { bucket: 'avatars', path: 'users/u-complete/报价 #1?.txt' };
  const file = new File(['内容'], 'a.txt', { type: 'text/plain' });
  expect(await uploadFile({ ...object, file, options: { upsert: true } })).toMatchObject({ status: 200 });
  const read = await downloadFile(object);
  expect(read.error ?? new TextDecoder().decode(read.data)).toBe('内容');
  expect((await fetch(buildPublicObjectUrl(object.bucket, object.path))).status).toBe(200);
});

it.each([uploadFile, uploadFileWithProgress])(
  'keeps dialogs from opening until %o has ended',
  async (upload) => {
    const uploading = upload({ bucket: 'avatars', path: 'd.png', file: new Blob(['x']) });
    expect(isAutoOpenSuspended()).toBe(true);
    await uploading;
    expect(isAutoOpenSuspended()).toBe(false);
  },
);

it('reports a missing file and a broken connection', async () => {
  const missing = { bucket: 'avatars', path: 'none.png' };
  expect(await downloadFile(missing)).toEqual({ error: '下载失败', status: 404 });
  service.faults.add({ path: '/*', offline: true });
  expect(await uploadFile({ ...missing, file: new Blob(['x']) })).toMatchObject({ status: 500 });
});

it('does not take the login page of a hotel network for a successful transfer', async () => {
  const object = { bucket: 'avatars', path: 'c.png', file: new Blob(['x']) };
  service.faults.add({ path: '/*', notJson: true });
  expect(await uploadFile(object)).toMatchObject({ error: expect.any(String), status: 500 });
  expect(await uploadFileWithProgress(object)).toEqual({ error: '上传失败', status: 500 });
  expect(await downloadFile(object)).toMatchObject({ error: expect.any(String) });
  expect(await downloadNamedFile('/prospect/companies/export', {}, 'text/csv')).toMatchObject({ status: 0 });
});

it('takes an empty response for a success, even if it is labelled as a page', async () => {
  const { fetch } = globalThis;
  globalThis.fetch = async () => new Response('', { headers: { 'Content-Type': 'text/html' } });
  const object = { bucket: 'avatars', path: 'e.png', file: new Blob(['x']) };
  expect(await uploadFile(object)).toMatchObject({ status: 200 });
  globalThis.fetch = fetch;
});

it('reports integer percentages, and 100 only for a stored file', async () => {
  const file = new Blob(['abcd']);
  const upload = async () => {
    const seen: number[] = [];
    const onProgress = (percent: number) => void seen.push(percent);
    const result = await uploadFileWithProgress({ bucket: 'avatars', path: 'b.txt', file, onProgress });
    return { error: result.error, last: seen.at(-1), whole: seen.every(Number.isInteger) };
  };
  expect(await upload()).toEqual({ last: 100, whole: true });
  // The name is already in use.
  expect(await upload()).toEqual({ error: expect.any(String), last: 99, whole: true });
  service.faults.add({ path: '/*', offline: true });
  expect(await upload()).toEqual({ error: '上传失败', last: 50, whole: true });
});

it('reports a refusal that arrives with status 200', async () => {
  service.faults.add({ path: '/kb/uploads', body: { success: false, error: '空间已满' } });
  const response = await sendWithProgress('/kb/uploads', new FormData());
  expect(response).toMatchObject({ error: '空间已满', status: 400 });
});

it("does not return a user's file after he has signed out", async () => {
  const release = service.hold('GET /prospect/companies/export');
  const fetching = vi.spyOn(globalThis, 'fetch');
  const download = downloadNamedFile('/prospect/companies/export', { company_basic_ids: [141] });
  await vi.waitFor(() => expect(fetching).toHaveBeenCalled());
  await getGlobalAuthTokenStorage().clearAuthData();
  release();
  expect(await download).toMatchObject({ status: 401 });
});

it('ends an upload after two minutes without progress, and asks before the page closes during it', async () => {
  vi.useFakeTimers();
  service.faults.add({ path: '/*', slow: 3_600_000 });
  const form = new FormData();
  form.append('files', new File(['abcd'], 'a.txt'));
  const settled = vi.fn<(result: unknown) => void>();
  void sendWithProgress('/kb/uploads', form).then(settled);
  await vi.advanceTimersByTimeAsync(119_000);
  expect(settled).not.toHaveBeenCalled();
  expect(canClosePage()).toBe(false);
  await vi.advanceTimersByTimeAsync(1000);
  expect(settled).toHaveBeenCalledWith({ error: '上传失败', status: 500 });
  expect(canClosePage()).toBe(true);
});

it('keeps the address of an object inside its bucket', () => {
  const base = 'http://service.test/w/test/storage/v1/object';
  expect(new URL(objectPath('avatars', '../../secret'), base).pathname).toContain('/avatars/');
  expect(buildPublicObjectUrl('avatars', 'u1/a.png')).toBe(`${base}/public/avatars/u1/a.png`);
});

it.each([
  ['Logo.PNG', 'png'],
  ['README', 'readme'],
  ['', 'bin'],
])('stores %j with the extension .%s', (name, extension) =>
  expect(buildAgentResourcePath('u', name)).toMatch(new RegExp(`^u/agent/[0-9a-f-]{36}\\.${extension}$`)),
);
