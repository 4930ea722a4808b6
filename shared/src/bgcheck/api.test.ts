import { expect, test } from 'vitest';
import { testService } from '../../../service/testing';
import { getBackgroundCheckQueue, listBackgroundCheckCompanies } from './api';

const service = testService({ as: 'complete' });

test('a queue whose room nobody knows is not taken for a full one', async () => {
  const known = { queue_limit: '20', used_companies: 3, remaining_companies: 17, task_company_limit: 20 };
  service.faults.add({ path: '/background-check/queue', body: { data: known }, times: 1 });
  expect(await getBackgroundCheckQueue()).toMatchObject({ data: { queue_limit: 20, tasks: [] } });
  service.faults.add({
    path: '/background-check/queue',
    body: { data: { ...known, remaining_companies: null } },
  });
  expect(await getBackgroundCheckQueue()).toMatchObject({ error: '背调队列状态暂不可用' });
});

test('an odd record leaves the other checked companies in the list', async () => {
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
