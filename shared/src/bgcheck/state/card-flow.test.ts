import { expect, test, vi } from 'vitest';
import { testService } from '../../../../service/testing';
import { Toast } from '@/platform/toast';
import { cancelBackgroundCheckTask, confirmBackgroundCheckTask, listBackgroundCheckCompanies } from '../api';
import { createCardFlow } from './card-flow';
import type { SliceContext } from './types';

const service = testService({ as: 'complete' });

test('does not create a task for another user who signs in during the upload', async () => {
  const file = new File(['x'], '名片.png', { type: 'image/png' });
  const images = [{ uri: 'blob:1', fileName: file.name, type: file.type, fileSize: 1, file }];
  let userId = 'one';
  const flow = createCardFlow({
    get: () => ({ images, note: '', cardStage: null }),
    set: () => undefined,
    dependencies: { userId: () => userId },
    isMounted: () => true,
  } as unknown as SliceContext);
  const reading = flow.recognizeCardImages();
  userId = 'two';
  await reading;
  expect(service.sent('POST /background-check/tasks')).toEqual([]);
});

test('reports a file that was changed after it was selected, instead of a network error', async () => {
  const shown = vi.spyOn(Toast, 'show');
  service.faults.add({ path: '/storage/*', method: 'POST', offline: true });
  const file = new File(['x'], '名片.png', { type: 'image/png' });
  file.slice = () => new Blob();
  const images = [{ uri: 'blob:2', fileName: file.name, type: file.type, fileSize: 1, file }];
  const part = { get: () => ({ images, note: '', cardStage: null }), set: () => undefined };
  const dependencies = { userId: () => 'one' };
  await createCardFlow({
    ...part,
    dependencies,
    isMounted: () => true,
  } as unknown as SliceContext).recognizeCardImages();
  expect(shown.mock.lastCall?.[0].text1).toMatch(/^「名片.png」选好后又有改动/);
});

test('confirms cards despite a lost response; confirmed cards can no longer be cancelled', async () => {
  const { data } = await listBackgroundCheckCompanies({ page: 1, page_size: 20 });
  const [card] = (data as { items: { task_id: number; task_status: string }[] }).items;
  expect(card?.task_status).toBe('awaiting_confirm');
  const id = Number(card?.task_id);
  // Another device may have confirmed them, so nothing is cancelled while that is unknown.
  const mend = service.faults.add({ path: '/background-check/tasks/:id', method: 'GET', status: 503 });
  expect((await cancelBackgroundCheckTask(id)).error).toBeTruthy();
  expect(service.sent(`POST /background-check/tasks/${id}/cancel`)).toEqual([]);
  mend();
  service.faults.add({ path: '/background-check/tasks/:id/confirm', cutAfter: 0, times: 1 });
  const confirmed = await confirmBackgroundCheckTask(id, [{ company_name: 'Nordwind' }]);
  expect(confirmed.data).toMatchObject({ items: [{ status: 'running' }] });
  expect((await cancelBackgroundCheckTask(id)).data).toEqual(confirmed.data);
});
