import { beforeEach, expect, test, vi } from 'vitest';
import { getAgentSchedule, updateAgentSchedule } from '@/agents/calls/agents';
import type { AgentSchedule } from '@/agents/model/schedule';
import { createEmailAccount, listEmailAccounts } from '@/mailbox/api';
import { connectOutreachEmailAccount, listOutreachEmailAccounts } from '@/outreach/calls/accounts';
import { updateProspectLifecycle } from '@/prospects/data/calls/companies';
import {
  createProspectSeaGroup,
  listProspectSeaGroups,
  updateProspectSeaGroup,
} from '@/prospects/data/calls/sea-groups';
import { createProspectTag, getProspectTags } from '@/prospects/data/calls/tags';
import { testService } from '../../../../service/testing';
import type { ApiResult } from './api-result';
import { resolveOutcome } from './lost-response';

const service = testService({ as: 'complete' });
beforeEach(() => void vi.spyOn(console, 'error').mockReturnValue());

const email = 'late@lanche.example';
const imap = { imap_host: 'imap.lanche.example', imap_port: 993, imap_user: email, imap_password: 'secret' };
const smtp = { smtp_host: 'smtp.lanche.example', smtp_port: 465, smtp_user: email, smtp_password: 'secret' };

test.each<[string, () => Promise<ApiResult>, () => Promise<ApiResult<readonly unknown[]>>]>([
  ['/prospect/sea-groups', () => createProspectSeaGroup('新分组'), listProspectSeaGroups],
  ['/prospect/tags', () => createProspectTag({ name: '新标签', sort_order: 9 }), getProspectTags],
  [
    '/email-account',
    () => createEmailAccount({ email_provider_id: 1, email, imap_username: email, imap_secret: 'secret' }),
    listEmailAccounts,
  ],
  [
    '/email-imap/accounts/connect',
    () => connectOutreachEmailAccount({ email_address: email, imap_encryption: 'SSL', ...imap, ...smtp }),
    listOutreachEmailAccounts,
  ],
])('finds what POST %s has created after a lost response, and only then', async (path, create, list) => {
  const before = (await list()).data as unknown[];
  const requestLost = { path, method: 'POST', offline: true, times: 1 };
  const responseLost = { path, method: 'POST', cutAfter: 0, times: 1 };
  service.faults.add(requestLost);
  expect((await create()).error).toBeTruthy();
  service.faults.add(responseLost);
  expect((await create()).error).toBeUndefined();
  expect((await list()).data).toHaveLength(before.length + 1);
});

test('finds what was created after an empty response', async () => {
  service.faults.add({
    path: '/prospect/tags',
    method: 'POST',
    afterwards: true,
    body: { data: null },
    times: 1,
  });
  expect(await createProspectTag({ name: '新标签', sort_order: 9 })).toMatchObject({
    data: { name: '新标签' },
  });
});

test.each([
  { success: false, error: '小鱼干不足' },
  { code: 40001, error: '小鱼干不足', data: null },
])('reads the error in a response with status 200: %o', async (body) => {
  service.faults.add({ path: '/prospect/tags', method: 'POST', body, times: 1 });
  const response = await createProspectTag({ name: '新标签', sort_order: 9 });
  expect(response).toMatchObject({ error: '小鱼干不足', status: 400 });
});

test('finds the result of a change once the connection is back', async () => {
  service.faults.add({ path: '/prospect/tags', method: 'POST', cutAfter: 0, times: 1 });
  service.faults.add({ path: '/prospect/tags', method: 'GET', offline: true, times: 1 });
  expect(await createProspectTag({ name: '新标签', sort_order: 9 })).toMatchObject({
    data: { name: '新标签' },
  });
});

test('finds the result of a change although its connection stays broken for five seconds', async () => {
  vi.useFakeTimers();
  service.faults.add({ path: '/prospect/tags', method: 'POST', slow: 1000, cutAfter: 0, times: 1 });
  const created = createProspectTag({ name: '新标签', sort_order: 9 });
  await vi.waitFor(() => expect(service.sent('POST /prospect/tags')).toHaveLength(1));
  const heal = service.faults.add({ path: '/prospect/tags', method: 'GET', offline: true });
  await vi.advanceTimersByTimeAsync(5000);
  heal();
  await vi.advanceTimersByTimeAsync(5000);
  vi.useRealTimers();
  expect(await created).toMatchObject({ data: { name: '新标签' } });
});

test('repeats idempotent changes', async () => {
  service.faults.add({ path: '/prospect/companies/batch/trash', cutAfter: 0, times: 1 });
  expect(await updateProspectLifecycle('trash', [141])).toMatchObject({ data: { updated_ids: [141] } });
  const [group] = (await listProspectSeaGroups()).data as { id: number }[];
  service.faults.add({ path: '/prospect/sea-groups/:id', method: 'PUT', cutAfter: 0, times: 1 });
  expect(await updateProspectSeaGroup(group!.id, { name: '老客户' })).toMatchObject({
    data: { name: '老客户' },
  });
});

test('finds a successful change when the repeated request was rejected as too busy', async () => {
  const path = '/agents/:id/schedule';
  const schedule = (await getAgentSchedule(21)).data as AgentSchedule;
  service.faults.add({ path, method: 'PUT', afterwards: true, offline: true, times: 1 });
  service.faults.add({ path, method: 'PUT', status: 429, times: 1 });
  const changed = { ...schedule, enabled: !schedule.enabled };
  expect(await updateAgentSchedule(21, changed)).toMatchObject({ data: { enabled: changed.enabled } });
});

test.each([
  ['ten seconds later', () => vi.advanceTimersByTimeAsync(12_000)],
  // When it wakes up, all timers are due at once.
  ['while the device sleeps', async () => vi.advanceTimersByTime(3_600_000)],
])('after a 504, finds a change that the service makes %s', async (_, pass) => {
  vi.useFakeTimers();
  let stored = 'old';
  setTimeout(() => (stored = 'new'), 10_000);
  const outcome = resolveOutcome(
    { error: 'Gateway Timeout', status: 504 },
    async () => ({ data: stored, status: 200 }),
    (now) => (now === 'new' ? now : undefined),
  );
  await vi.advanceTimersByTimeAsync(1000);
  await pass();
  await vi.advanceTimersByTimeAsync(1000);
  vi.useRealTimers();
  expect(await outcome).toEqual({ data: 'new', status: 200 });
});
