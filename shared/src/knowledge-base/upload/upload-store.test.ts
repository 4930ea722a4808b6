import { expect, test, vi } from 'vitest';
import { mayLeave } from '@/testing/may-leave';
import { testService } from '../../../../service/testing';
import type { KbTask } from '../api/records';
import { CALLED_OFF, createKbUpload, ctaLabelOf, describeUpload } from './upload-store';
import { fileEntriesOf } from './walk-drop';

const service = testService();
const files = (...names: string[]) => fileEntriesOf(names.map((name) => new File([name], name)));

function choose(...names: string[]) {
  const taken: (KbTask | null)[] = [];
  const upload = createKbUpload((task) => taken.push(task));
  upload.add(files(...names));
  return { upload, taken, label: () => ctaLabelOf(upload.getState()) };
}

test('when only the reading is refused, only that is asked for again; other files are sent anew', async () => {
  service.signIn('complete');
  const { upload, taken, label } = choose('a.txt', 'b.txt');
  service.faults.add({ path: '/kb/enrich', status: 409, body: {}, times: 2 });
  expect(await upload.submit()).toBe(false);
  expect(upload.getState()).toMatchObject({ step: null, error: '澜策正在整理别的内容，等这一轮结束再补充' });
  expect(label()).toBe('重试建立知识库');
  await upload.submit();
  expect(service.sent('POST /kb/uploads')).toHaveLength(1);

  upload.add(files('c.txt'));
  expect(label()).toBe('用这些文件建库');
  expect(await upload.submit()).toBe(true);
  expect(service.sent('POST /kb/uploads')).toHaveLength(2);
  expect(taken).toMatchObject([{ mode: 'enrich' }]);
  expect(upload.getState()).toMatchObject({ selection: { accepted: [] }, uploadId: null, error: null });
});

test('files whose reading has begun although the answer was lost are not read twice', async () => {
  service.signIn('complete');
  const { upload, taken } = choose('a.txt');
  service.faults.add({ path: '/kb/enrich', cutAfter: 0, times: 1 });
  expect(await upload.submit()).toBe(true);
  expect(taken).toMatchObject([{ mode: 'enrich', status: 'created' }]);
  expect(upload.getState()).toMatchObject({ selection: { accepted: [] }, error: null });
});

test('files that are taken without a task have arrived, though nothing reads them yet', async () => {
  service.signIn('complete');
  const { upload, taken } = choose('a.txt');
  service.faults.add({ path: '/kb/enrich', status: 202, body: { data: null }, times: 1 });
  expect(await upload.submit()).toBe(true);
  expect(taken).toEqual([null]);
});

test('files that the service no longer has are sent again', async () => {
  service.signIn('complete');
  const { upload, label } = choose('a.txt');
  service.faults.add({ path: '/kb/enrich', status: 404, times: 1 });
  await upload.submit();
  expect(label()).toBe('用这些文件建库');
  expect(await upload.submit()).toBe(true);
});

test('while files go out nothing is added or taken away; refused, they stay chosen beside the reason', async () => {
  service.signIn('complete');
  const { upload } = choose('a.txt');
  service.faults.add({ path: '/kb/uploads', status: 500, times: 1 });
  const sending = upload.submit();
  upload.add(files('b.txt'));
  upload.clear();
  expect(await sending).toBe(false);
  expect(upload.getState()).toMatchObject({
    selection: { accepted: [{ path: 'a.txt' }] },
    error: '服务暂时不可用，请稍后重试',
    step: null,
  });
});

test('files of somebody who has signed out are not read for the next user', async () => {
  service.signIn('complete');
  const { upload, taken } = choose('a.txt');
  service.faults.add({ path: '/kb/uploads', slow: 30 });
  const begins = new Promise((resolve) => upload.subscribe(({ progress }) => progress && resolve(progress)));
  const sending = upload.submit();
  await begins;
  service.signIn('newcomer');
  expect(await sending).toBe(false);
  expect(service.sent('POST /kb/enrich')).toEqual([]);
  expect(taken).toEqual([]);
});

test('the page is only left after a question while files are going out', async () => {
  service.signIn('complete');
  const { upload } = choose('a.txt');
  const sending = upload.submit();
  expect(mayLeave()).toBe(false);
  await sending;
  expect(mayLeave()).toBe(true);
});

test('a file that was saved again after it was chosen is named; sending it can only fail', async () => {
  service.signIn('complete');
  const { upload } = choose('a.txt');
  const changed = new File(['b'], '报价 2026.xlsx');
  changed.slice = () => new Blob();
  upload.add(fileEntriesOf([changed]));
  const error = '「报价 2026.xlsx」选好后又有改动，或已被移走，请移除它再重新选择';
  expect(await upload.rebuild()).toMatchObject({ success: false, error });
  expect(await upload.submit()).toBe(false);
  expect(upload.getState()).toMatchObject({ error, step: null, selection: { accepted: { length: 2 } } });
  expect(service.sent('POST /kb/uploads')).toEqual([]);
});

test('nothing is sent while something stands in the way', async () => {
  service.signIn('complete');
  const { upload } = choose('a.txt', 'a.txt');
  expect(await upload.submit()).toBe(false);
  expect(await upload.rebuild()).toMatchObject({ success: false, status: 0 });
  expect(service.sent('POST /kb/uploads')).toHaveLength(0);
});

test('a rebuild that is called off while its files go out ends there; they stay chosen', async () => {
  service.signIn('complete');
  const { upload } = choose('a.txt');
  service.faults.add({ path: '/kb/rebuild/upload', slow: 60_000 });
  const rebuilding = upload.rebuild();
  await vi.waitFor(() => expect(upload.getState().progress).not.toBeNull());
  upload.callOffRebuild();
  expect(await rebuilding).toMatchObject({ success: false, reason: CALLED_OFF });
  expect(upload.getState()).toMatchObject({ step: null, selection: { accepted: { length: 1 } } });
});

test('of many files three are named', () => {
  expect(describeUpload(['a', 'b', 'c'])).toBe('已保存 a、b、c，澜策正在读取并写进知识库');
  expect(describeUpload(['a', 'b', 'c', 'd'])).toBe('已保存 a、b、c 等 4 个文件，澜策正在读取并写进知识库');
});
