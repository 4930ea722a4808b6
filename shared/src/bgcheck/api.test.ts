import { expect, test, vi } from 'vitest';
import { testService } from '../../../service/testing';
import {
  cancelBackgroundCheckTask,
  cancelBackgroundCheckTaskItem,
  confirmBackgroundCheckTask,
  createBackgroundCheckTask,
  createCheckToken,
  getBackgroundCheckQueue,
  getBackgroundCheckTask,
  getBackgroundCheckUpload,
  listBackgroundCheckCompanies,
  listBackgroundCheckUploads,
  retryBackgroundCheckTask,
  uploadBackgroundCheckSheet,
} from './api';
import type { BackgroundCheckRecord, BackgroundCheckTask, NewBackgroundCheckTask } from './types';

const service = testService({ as: 'complete' });

test('reports a queue of unknown capacity as unavailable, not as full', async () => {
  const known = { queue_limit: '20', used_companies: 3, remaining_companies: 17, task_company_limit: 20 };
  service.faults.add({ path: '/background-check/queue', body: { data: known }, times: 1 });
  expect(await getBackgroundCheckQueue()).toMatchObject({ data: { queue_limit: 20, tasks: [] } });
  service.faults.add({
    path: '/background-check/queue',
    body: { data: { ...known, remaining_companies: null } },
  });
  expect(await getBackgroundCheckQueue()).toMatchObject({ error: '背调队列状态暂不可用' });
});

test('skips invalid records and lists the others', async () => {
  const items = [
    null,
    { record_id: 1, company_name: 1688, domain: {} },
    { record_id: 2 },
    { company_name: 'A' },
  ];
  service.faults.add({ path: '/background-check/companies', body: { data: { items, total: 4 } } });
  expect(await listBackgroundCheckCompanies({ page: 1, page_size: 20 })).toMatchObject({
    data: {
      items: [
        { record_id: 1, company_name: '1688', domain: null },
        { record_id: 2, company_name: '' },
      ],
    },
  });
});

test('skips invalid uploads and lists the others', async () => {
  const items = [null, { upload_id: 'a', remaining_count: 2, file_name: 2026 }, { upload_id: 'b' }];
  service.faults.add({ path: '/background-check/uploads', body: { data: { items } } });
  expect(await listBackgroundCheckUploads()).toMatchObject({ data: [{ upload_id: 'a', file_name: '2026' }] });
});

test('reads cards without a company name and tables without a row count', async () => {
  const items = [{ company_name: null, email: 'a@b.example' }];
  service.faults.add({ path: '/background-check/tasks/1', body: { data: { task: { id: 1 }, items } } });
  expect(await getBackgroundCheckTask(1)).toMatchObject({ data: { items: [{ company_name: '' }] } });
  const rows = [{ row_no: 1, company_name: 'A' }];
  const sheet = { upload_id: 'u', rows, stats: null, submitted_row_nos: ['1'] };
  service.faults.add({ path: '/background-check/uploads/u', body: { data: sheet } });
  expect(await getBackgroundCheckUpload('u')).toMatchObject({
    data: { stats: { total: 1 }, warnings: [], submitted_row_nos: [1] },
  });
});

const start = async (task: Pick<NewBackgroundCheckTask, 'source' | 'companies' | 'card_files'>) => {
  const { data } = await createBackgroundCheckTask({
    ...task,
    client_token: createCheckToken(),
    confirmed: true,
  });
  return (data as BackgroundCheckTask).task.id;
};

test('a cancellation and a retry succeed although the response is lost, but not if the service is unreachable', async () => {
  vi.spyOn(console, 'error').mockReturnValue();
  const company = {
    source: 'info',
    companies: [{ company_name: 'Alpha GmbH' }, { company_name: 'Beta GmbH' }],
  } satisfies Partial<NewBackgroundCheckTask>;
  // The first one is checked, the second one waits.
  await start(company);
  const queued = await start(company);
  const cards = await start({
    source: 'card',
    card_files: [{ key: 'chat-image/card.png', mime_type: 'image/png' }],
  });
  for (const change of [
    () => cancelBackgroundCheckTaskItem(queued, 0),
    () => cancelBackgroundCheckTaskItem(queued, 1),
    () => retryBackgroundCheckTask(queued),
    () => cancelBackgroundCheckTask(cards),
  ]) {
    const post = { path: '/background-check/tasks/*', method: 'POST', times: 1, offline: true };
    service.faults.add(post);
    expect((await change()).error).toBeTruthy();
    service.faults.add({ ...post, afterwards: true });
    expect(await change()).toMatchObject({ status: 200 });
  }
});

const upload = (name: string) => uploadBackgroundCheckSheet(new File([`公司名称\n${name}`], 'a.csv'));
test('a table whose upload lost its response is found, with its rows; an older one of the same name is not', async () => {
  vi.spyOn(console, 'error').mockReturnValue();
  const post = { path: '/background-check/uploads', method: 'POST', times: 1 };
  service.faults.add({ ...post, cutAfter: 0 });
  const { data } = await upload('Alpha GmbH');
  expect(data).toMatchObject({ rows: [{ company_name: '公司名称' }, { company_name: 'Alpha GmbH' }] });
  service.faults.add({ ...post, offline: true });
  expect((await upload('Beta GmbH')).error).toBeTruthy();
});

test('confirms cards despite a lost response; confirmed cards cannot be cancelled, nor cancelled ones confirmed', async () => {
  // The sample data contains a card that awaits its confirmation.
  const { data } = await listBackgroundCheckCompanies({ page: 1, page_size: 20 });
  const [card] = (data as { items: BackgroundCheckRecord[] }).items;
  expect(card?.task_status).toBe('awaiting_confirm');
  const id = Number(card?.task_id);
  // Another device may have confirmed them, so nothing is cancelled while that is unknown.
  const endFault = service.faults.add({ path: '/background-check/tasks/:id', method: 'GET', status: 503 });
  expect((await cancelBackgroundCheckTask(id)).error).toBeTruthy();
  expect(service.sent(`POST /background-check/tasks/${id}/cancel`)).toEqual([]);
  endFault();
  const confirmation = { path: '/background-check/tasks/:id/confirm', times: 1 };
  service.faults.add({ ...confirmation, offline: true });
  expect((await confirmBackgroundCheckTask(id, [{ company_name: 'Nordwind' }])).error).toBeTruthy();
  service.faults.add({ ...confirmation, cutAfter: 0 });
  const confirmed = await confirmBackgroundCheckTask(id, [{ company_name: 'Nordwind' }]);
  expect(confirmed.data).toMatchObject({ items: [{ status: 'running' }] });
  expect((await cancelBackgroundCheckTask(id)).data).toEqual(confirmed.data);

  const cancelled = await start({
    source: 'card',
    card_files: [{ key: 'chat-image/card.png', mime_type: 'image/png' }],
  });
  await cancelBackgroundCheckTask(cancelled);
  service.faults.add({ ...confirmation, offline: true });
  expect((await confirmBackgroundCheckTask(cancelled, [{ company_name: 'Nordwind' }])).error).toBeTruthy();
});
