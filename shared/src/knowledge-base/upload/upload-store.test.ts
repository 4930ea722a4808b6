/*
 * Runs the upload store against a simulated service whose faults make chosen requests fail, stall
 * or lose their response. The tests sign a user in, fill a selection through `select`, then submit
 * or rebuild. They compare three results: the store's state, the requests that the service
 * received and the tasks passed to the callback. The last test checks only the text of the success
 * message.
 */
import { expect, test, vi } from 'vitest';
import { canClosePage } from '@/testing/can-close-page';
import { testService } from '../../../../service/testing';
import type { KbTask } from '../api/records';
import { CANCELLED, createKbUpload, ctaLabelOf, describeUpload } from './upload-store';
import { fileEntriesOf } from './walk-drop';

const service = testService();
const files = (...names: string[]) => fileEntriesOf(names.map((name) => new File([name], name)));

/**
 * `accepted` gets one item per callback call, even for null, so an empty array means that the
 * callback never ran. `label` reads the state anew at each call.
 */
function select(...names: string[]) {
  const accepted: (KbTask | null)[] = [];
  const upload = createKbUpload((task) => accepted.push(task));
  upload.add(files(...names));
  return { upload, accepted, label: () => ctaLabelOf(upload.getState()) };
}

test('after a refused build, a retry does not upload the same files again; changed files are uploaded', async () => {
  service.signIn('complete');
  const { upload, accepted, label } = select('a.txt', 'b.txt');
  // Two refusals cover the first submit and its retry, so the third submit gets through.
  service.faults.add({ path: '/kb/enrich', status: 409, body: {}, times: 2 });
  expect(await upload.submit()).toBe(false);
  expect(upload.getState()).toMatchObject({ step: null, error: '澜策正在整理别的内容，等这一轮结束再补充' });
  // The retry label shows that `uploadId` survived the refusal. The next submit therefore goes
  // straight to the build, and the upload count stays at one.
  expect(label()).toBe('重试建立知识库');
  await upload.submit();
  expect(service.sent('POST /kb/uploads')).toHaveLength(1);

  // Adding a file resets `uploadId`, so the label changes back and the next submit sends a second
  // upload with all three files.
  upload.add(files('c.txt'));
  expect(label()).toBe('用这些文件建库');
  expect(await upload.submit()).toBe(true);
  expect(service.sent('POST /kb/uploads')).toHaveLength(2);
  expect(accepted).toMatchObject([{ mode: 'enrich' }]);
  expect(upload.getState()).toMatchObject({ selection: { accepted: [] }, uploadId: null, error: null });
});

test('does not start a second build after a lost response', async () => {
  service.signIn('complete');
  const { upload, accepted } = select('a.txt');
  // The store requests the build once per submit, so recovering from the lost response is up to
  // `enrichKnowledgeBase`.
  service.faults.add({ path: '/kb/enrich', cutAfter: 0, times: 1 });
  expect(await upload.submit()).toBe(true);
  expect(accepted).toMatchObject([{ mode: 'enrich', status: 'created' }]);
  expect(upload.getState()).toMatchObject({ selection: { accepted: [] }, error: null });
});

test('counts a response without a task as success', async () => {
  service.signIn('complete');
  const { upload, accepted } = select('a.txt');
  service.faults.add({ path: '/kb/enrich', status: 202, body: { data: null }, times: 1 });
  expect(await upload.submit()).toBe(true);
  // One null differs from an empty array: the callback ran, but without a task to follow.
  expect(accepted).toEqual([null]);
});

test('uploads again the files that the service has deleted', async () => {
  service.signIn('complete');
  const { upload, label } = select('a.txt');
  // A 404 clears `uploadId` but keeps the selection, so the second submit can upload the same file
  // again.
  service.faults.add({ path: '/kb/enrich', status: 404, times: 1 });
  await upload.submit();
  expect(label()).toBe('用这些文件建库');
  expect(await upload.submit()).toBe(true);
});

test('locks the selection during an upload and keeps it after a failure', async () => {
  service.signIn('complete');
  const { upload } = select('a.txt');
  service.faults.add({ path: '/kb/uploads', status: 500, times: 1 });
  const sending = upload.submit();
  // `submit` sets `step` before its first await, so this add and the clear after it are already
  // ignored.
  upload.add(files('b.txt'));
  upload.clear();
  expect(await sending).toBe(false);
  expect(upload.getState()).toMatchObject({
    selection: { accepted: [{ path: 'a.txt' }] },
    error: '服务暂时不可用，请稍后重试',
    step: null,
  });
});

test("does not build from a signed-out user's files for the next user", async () => {
  service.signIn('complete');
  const { upload, accepted } = select('a.txt');
  service.faults.add({ path: '/kb/uploads', slow: 30 });
  // Progress first appears after `submit` has read the user. Waiting for it places the next
  // sign-in between the two user checks; an earlier sign-in could make both see the newcomer.
  const started = new Promise((resolve) => upload.subscribe(({ progress }) => progress && resolve(progress)));
  const sending = upload.submit();
  await started;
  service.signIn('newcomer');
  expect(await sending).toBe(false);
  expect(service.sent('POST /kb/enrich')).toEqual([]);
  expect(accepted).toEqual([]);
});

test('asks for confirmation before the page is left during an upload', async () => {
  service.signIn('complete');
  const { upload } = select('a.txt');
  const sending = upload.submit();
  // The page is held before the first await of `submit` and released before its promise settles,
  // so neither check needs a delay.
  expect(canClosePage()).toBe(false);
  await sending;
  expect(canClosePage()).toBe(true);
});

test('names a file that was changed after its selection, and uploads nothing', async () => {
  service.signIn('complete');
  const { upload } = select('a.txt');
  const changed = new File(['b'], '报价 2026.xlsx');
  // The file still reports a size of one byte while its slices are empty, which counts as a change
  // after selection.
  changed.slice = () => new Blob();
  upload.add(fileEntriesOf([changed]));
  const error = '「报价 2026.xlsx」选好后又有改动，或已被移走，请移除它再重新选择';
  // `rebuild` returns the error to its caller without storing it; `submit` below puts the same
  // text into the state.
  expect(await upload.rebuild()).toMatchObject({ success: false, error });
  expect(await upload.submit()).toBe(false);
  expect(upload.getState()).toMatchObject({ error, step: null, selection: { accepted: { length: 2 } } });
  expect(service.sent('POST /kb/uploads')).toEqual([]);
});

test('uploads nothing while the selection has errors', async () => {
  service.signIn('complete');
  // The first a.txt is accepted and the second becomes an error, so the selection is not ready
  // despite having a file.
  const { upload } = select('a.txt', 'a.txt');
  expect(await upload.submit()).toBe(false);
  expect(await upload.rebuild()).toMatchObject({ success: false, status: 0 });
  expect(service.sent('POST /kb/uploads')).toHaveLength(0);
});

test('cancels a rebuild during its upload and keeps the selection', async () => {
  service.signIn('complete');
  const { upload } = select('a.txt');
  // The long delay keeps the request open, so the rebuild can end in time only through the
  // cancellation.
  service.faults.add({ path: '/kb/rebuild/upload', slow: 60_000 });
  const rebuilding = upload.rebuild();
  await vi.waitFor(() => expect(upload.getState().progress).not.toBeNull());
  upload.cancelRebuild();
  expect(await rebuilding).toMatchObject({ success: false, reason: CANCELLED });
  expect(upload.getState()).toMatchObject({ step: null, selection: { accepted: { length: 1 } } });
});

test('names at most three files', () => {
  expect(describeUpload(['a', 'b', 'c'])).toBe('已保存 a、b、c，澜策正在读取并写进知识库');
  expect(describeUpload(['a', 'b', 'c', 'd'])).toBe('已保存 a、b、c 等 4 个文件，澜策正在读取并写进知识库');
});
