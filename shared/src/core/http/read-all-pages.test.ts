import { expect, it } from 'vitest';
import { testService } from '../../../../service/testing';
import { deleteChat } from '@/navigation/api';
import { apiCall } from './api-call';
import { readAllPages } from './read-all-pages';

const service = testService({ as: 'complete' });

const readChats = (beforePage?: (number: number) => Promise<void>) =>
  readAllPages(
    async (number) => {
      await beforePage?.(number);
      return apiCall<{ data?: { id: number }[]; total?: number }>(
        '/chats',
        {},
        { page: number, pageSize: 2 },
      );
    },
    ({ data, total }) => ({ items: data, total, size: 2 }),
  );

it.each([null, [], 'nothing', {}, { data: null }, { data: { id: 1 } }, { data: '[]' }])(
  '%j is an error, not an empty list',
  async (body) => {
    service.faults.add({ path: '/chats', body });
    expect(await readChats()).toEqual({ items: [], failure: { error: '加载失败', status: 200 } });
  },
);

/** One response with these records, of a list that claims to be longer. */
const page = (...data: unknown[]) => ({ path: '/chats', times: 1, body: { data, total: 1e9 } });
it('skips invalid records, keeps the items read before a failure, and ends at an empty page', async () => {
  service.faults.add(page({ id: 1 }, null, 'x'));
  service.faults.add({ path: '/chats', times: 1, error: '服务繁忙', status: 503 });
  expect(await readChats()).toMatchObject({
    items: [{ id: 1 }],
    failure: { error: '服务繁忙', status: 503 },
  });
  service.faults.add(page({ id: 1 }));
  service.faults.add(page());
  expect(await readChats()).toEqual({ items: [{ id: 1 }] });
});

it('does not miss a chat when another one is deleted during the reading', async () => {
  const before = await readChats();
  const read = await readChats(async (number) => {
    if (number === 3) await deleteChat(before.items[0]?.id ?? 0);
  });
  expect(before.items.length).toBeGreaterThan(6);
  expect(read.items.map(({ id }) => id)).toEqual(before.items.map(({ id }) => id));
});

it('ends when the total differs between pages', async () => {
  let requests = 0;
  const read = await readAllPages(
    async (number) => {
      if ((requests += 1) > 9) throw new Error('endless loop');
      return { data: { number }, status: 200 };
    },
    ({ number }) => ({ items: [{ id: number }], total: number === 1 ? 4 : 0, size: 2 }),
  );
  expect(read.items).toEqual([{ id: 1 }, { id: 2 }]);
});
