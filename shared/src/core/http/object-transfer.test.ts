import { expect, it } from 'vitest';
import { testService } from '../../../../service/testing';
import { buildAgentResourcePath, buildPublicObjectUrl, buildStorageUploadUrl } from './object-paths';
import { downloadFile, uploadFile, uploadFileWithProgress } from './object-transfer';

const service = testService({ as: 'complete' });

it('stores a file whose name has to be encoded and reads it back', async () => {
  const object = { bucket: 'avatars', path: 'users/u-complete/报价 #1?.txt' };
  const file = new File(['内容'], 'a.txt', { type: 'text/plain' });
  expect(await uploadFile({ ...object, file, options: { upsert: true } })).toMatchObject({ success: true });
  const read = await downloadFile(object);
  expect(new TextDecoder().decode(read.data)).toBe('内容');
  expect((await fetch(buildPublicObjectUrl(object.bucket, object.path))).status).toBe(200);
});

it('tells a missing file and a cut connection from success', async () => {
  const missing = { bucket: 'avatars', path: 'none.png' };
  expect(await downloadFile(missing)).toEqual({ success: false, error: '下载失败' });
  service.faults.add({ path: '/*', offline: true });
  expect(await uploadFile({ ...missing, file: new Blob(['x']) })).toMatchObject({ success: false });
});

it('reports whole percentages and 100 only for a stored file', async () => {
  const file = new Blob(['abcd']);
  const upload = async () => {
    const seen: number[] = [];
    const onProgress = (percent: number) => void seen.push(percent);
    const result = await uploadFileWithProgress({ bucket: 'avatars', path: 'b.txt', file, onProgress });
    return { success: result.success, last: seen.at(-1), whole: seen.every(Number.isInteger) };
  };
  expect(await upload()).toEqual({ success: true, last: 100, whole: true });
  // The name is taken now.
  expect(await upload()).toEqual({ success: false, last: 99, whole: true });
  service.faults.add({ path: '/*', offline: true });
  expect(await upload()).toEqual({ success: false, last: 50, whole: true });
});

it('never leaves the folder that a path names', () => {
  const base = 'http://service.test/w/test/storage/v1/object';
  expect(new URL(buildStorageUploadUrl('avatars', '../../secret', true)).pathname).toContain('/avatars/');
  expect(buildPublicObjectUrl('avatars', 'u1/a.png')).toBe(`${base}/public/avatars/u1/a.png`);
});

it.each([
  ['Logo.PNG', 'png'],
  ['README', 'readme'],
  ['', 'bin'],
])('%j is kept as .%s', (name, extension) =>
  expect(buildAgentResourcePath('u', name)).toMatch(new RegExp(`^u/agent/[0-9a-f-]{36}\\.${extension}$`)),
);
