import { expect, test } from 'vitest';
import { requestAs } from '../ask';
import { messagesOf } from '../chat/message-store';
import { createService } from '../core/service';

test('a guest reads the shared messages and their report, but no others', async () => {
  const service = createService();
  const [owner, guest] = [requestAs(service, 'complete'), requestAs(service)];
  // The chat has two reports; only the first is shared.
  const reports = messagesOf(service.world, 108).filter(({ report_key }) => report_key);
  const [shown, hidden] = reports;
  const body = { name: '报告', chat_id: 108, message_ids: [shown?.id] };
  const { group } = await (await owner('POST', '/sharing/messages', body)).json();

  const hash = encodeURIComponent(group.meta.hash);
  const read = await (await guest('GET', `/sharing?hash=${hash}`)).json();
  expect(read.messages.data).toEqual([shown]);
  const file = await (await guest('GET', `/sharing/file/${shown?.report_key}`)).json();
  expect(file.content).toMatch(/^# /);
  expect((await guest('GET', `/sharing/file/${hidden?.report_key}`)).status).toBe(404);

  expect((await owner('DELETE', `/sharing/${group.id}`)).status).toBe(200);
  expect((await guest('GET', `/sharing?hash=${hash}`)).status).toBe(404);
  expect((await guest('GET', `/sharing/file/${shown?.report_key}`)).status).toBe(404);
});

test('a guest opens a shared list of prospects with its companies', async () => {
  const service = createService();
  const [owner, guest] = [requestAs(service, 'complete'), requestAs(service)];
  const ids = messagesOf(service.world, 101).map(({ id }) => id);
  const body = { name: '客户', chat_id: 101, message_ids: ids };
  const { group } = await (await owner('POST', '/sharing/messages', body)).json();
  const hash = encodeURIComponent(group.meta.hash);
  const list = await (await guest('GET', `/sharing/prospect-companies?hash=${hash}&page_size=200`)).json();
  expect(list).toMatchObject({ total: 42 });
  const one = await guest('GET', `/sharing/prospect/companies/${list.data[0].id}?hash=${hash}`);
  expect((await one.json()).data).toEqual(list.data[0]);
});
