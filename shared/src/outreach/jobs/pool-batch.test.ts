import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { SECOND } from '../../../../service/core/clock';
import { poolOf } from '../../../../service/outreach/pool/members';
import { testService } from '../../../../service/testing';
import { apiCall, jsonRequest } from '@/core/http';
import { listOutreachPoolBatches } from '../calls/batches';
import type { OutreachPoolBatchItem } from '../model/pool-batch';
import { summarizeBatchItems, type OutreachPoolBatchResult } from './batch-counts';
import { formatPoolBatchToast } from './batch-toast';
import { runOutreachPoolBatch } from './pool-batch';
import { runPoolFillGenerate } from './pool-fill';

const service = testService({ as: 'complete' });
const BATCHES = '/agents/:id/outreach-pool/batch';
const FILL = '/agents/:id/reviews/generate';
beforeEach(() => void vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] }));
afterEach(() => vi.useRealTimers());

const ids = () =>
  poolOf(service.world, 21)
    .slice(-3)
    .map(({ company_basic_id }) => company_basic_id);
/** The service's clock goes with the client's. */
async function through<Result>(run: Promise<Result>): Promise<Result> {
  const state = { isOver: false };
  const end = run.finally(() => (state.isOver = true));
  end.catch(() => {});
  while (!state.isOver) {
    await vi.advanceTimersByTimeAsync(SECOND);
    service.clock.advance(SECOND);
  }
  return end;
}

test('a batch is followed to its end', async () => {
  const onProgress = vi.fn();
  const run = runOutreachPoolBatch(21, { action: 'pause', company_basic_ids: ids() }, { onProgress });
  expect(await through(run)).toMatchObject({ finished: true, total: 3, succeeded: 3, failed: 0 });
  expect(onProgress.mock.calls.length).toBeGreaterThan(2);
});

const isSent = (times = 1) =>
  vi.waitFor(() => expect(service.sent('POST /agents/21/outreach-pool/batch')).toHaveLength(times), {
    timeout: 5000,
  });

test('a request that the browser repeats by itself starts no second batch', async () => {
  await through(runOutreachPoolBatch(21, { action: 'pause', company_basic_ids: ids() }));
  const [body] = service.sent('POST /agents/21/outreach-pool/batch');
  await apiCall('/agents/21/outreach-pool/batch', jsonRequest('POST', body));
  expect((await listOutreachPoolBatches(21)).data).toMatchObject({ items: [{ total: 3 }] });
});

test('a batch is done although its progress could not be read for a while', async () => {
  const run = runOutreachPoolBatch(21, { action: 'pause', company_basic_ids: ids() });
  await isSent();
  service.faults.add({ path: BATCHES, method: 'GET', status: 503, times: 30 });
  expect(await through(run)).toMatchObject({ finished: true, succeeded: 3 });
});

test('progress that cannot be read at all leaves a batch unfinished, and says what is known to be done', async () => {
  const run = runOutreachPoolBatch(21, { action: 'pause', company_basic_ids: ids() });
  await isSent();
  service.faults.add({ path: BATCHES, method: 'GET', status: 500 });
  const result = await through(run);
  expect(result).toMatchObject({ finished: false, succeeded: 0 });
  expect(formatPoolBatchToast('暂停触达', result).message).toContain('操作仍在后台继续');
});

test.each([true, false])('a batch that the list has lost is over after five readings', async (isBegun) => {
  service.faults.add({ path: BATCHES, method: 'GET', status: 200, body: { data: { batches: [] } } });
  const empty = { batch_id: 'b', action: 'pause', status: 'queued', total: 3, items: null };
  if (!isBegun) service.faults.add({ path: BATCHES, method: 'POST', status: 202, body: { data: empty } });
  const run = runOutreachPoolBatch(21, { action: 'pause', company_basic_ids: ids() });
  expect(await through(run)).toMatchObject({
    finished: true,
    failed: 3,
    error: '批量进度已中断，请刷新后确认结果',
  });
});

test('a batch whose acceptance was lost on the way is followed all the same', async () => {
  service.faults.add({ path: BATCHES, method: 'POST', cutAfter: 0 });
  const run = runOutreachPoolBatch(21, { action: 'pause', company_basic_ids: ids() });
  expect(await through(run)).toMatchObject({ finished: true, succeeded: 3 });
});

test('a batch is found again although it was over before the line came back', async () => {
  const request = { action: 'pause', company_basic_ids: ids() } as const;
  // One of yesterday is not taken for it.
  await through(runOutreachPoolBatch(21, request));
  service.faults.add({ path: BATCHES, method: 'POST', status: 503, times: 1 });
  expect(await through(runOutreachPoolBatch(21, request))).toMatchObject({ batchId: '', failed: 3 });

  service.faults.add({ path: BATCHES, method: 'POST', cutAfter: 0 });
  const run = runOutreachPoolBatch(21, request);
  await isSent(3);
  const lineIsBack = service.faults.add({ path: BATCHES, method: 'GET', offline: true, times: 4 });
  expect(await through(run)).toMatchObject({ finished: true, succeeded: 3 });
  lineIsBack();
});

test('without the list of earlier batches nothing is handed over, unless there were none', async () => {
  const heal = service.faults.add({ path: BATCHES, method: 'GET', status: 503 });
  const run = () => runOutreachPoolBatch(21, { action: 'pause', company_basic_ids: ids() });
  expect(await through(run())).toMatchObject({ isStopped: true, succeeded: 0 });
  expect(service.sent('POST /agents/21/outreach-pool/batch')).toEqual([]);
  heal();
  service.faults.add({ path: BATCHES, method: 'GET', body: { data: null }, times: 1 });
  expect(await through(run())).toMatchObject({ succeeded: ids().length });
});

test('whoever leaves hears no more of it; what is not accepted has failed', async () => {
  const leaving = new AbortController();
  const request = { action: 'pause', company_basic_ids: ids() } as const;
  const options = { signal: leaving.signal, onProgress: () => leaving.abort() };
  const run = runOutreachPoolBatch(21, { ...request, company_basic_ids: ids() }, options);
  await expect(through(run)).rejects.toMatchObject({ name: 'AbortError' });
  service.faults.add({ path: BATCHES, method: 'POST', status: 500 });
  expect(await runOutreachPoolBatch(21, { ...request, action: 'resume' })).toMatchObject({
    batchId: '',
    finished: true,
    failed: 3,
  });
});

test('a search for companies survives four failures in a row, not five', async () => {
  service.faults.add({ path: `${FILL}/status`, status: 500, times: 4 });
  expect(await through(runPoolFillGenerate(21))).toMatchObject({ status: 'done', skippedReason: '' });
  service.faults.add({ path: `${FILL}/status`, status: 500, times: 5 });
  expect(await through(runPoolFillGenerate(21))).toMatchObject({ status: 'failed', recommendedCount: 0 });
});

const items = (count: number, item: Omit<OutreachPoolBatchItem, 'company_basic_id'>) =>
  Array.from({ length: count }, (_, id) => ({ company_basic_id: id, ...item }));
const done = (count: number) => items(count, { item_status: 'succeeded' });
const poor = (count: number) => items(count, { item_status: 'failed', error: 'insufficient_points' });
const lacking = (reason: string) => items(1, { item_status: 'not_ready', ok: false, reason });
const open = (count: number) => items(count, { item_status: 'queued' });

test.each<[string, OutreachPoolBatchItem[], Partial<OutreachPoolBatchResult>, string, string]>([
  ['批准', done(3), {}, 'success', '已批准 3 家'],
  ['批准', done(1), {}, 'success', '已批准'],
  ['批准', poor(1), {}, 'error', '小鱼干不足，请充值'],
  ['批准', poor(3), {}, 'error', '3 家因小鱼干不足未批准'],
  ['批准', [...done(2), ...poor(1)], {}, 'warning', '批准完成：成功 2，1 家因小鱼干不足未批准'],
  [
    '批准',
    [...done(2), ...lacking('paused_agent'), ...lacking('?')],
    {},
    'warning',
    '已批准 2 家，1 家助手已暂停，请先开启助手工作，1 家任务还没就绪，请稍后重试',
  ],
  ['退回公海', [...done(4), ...items(1, { ok: false })], {}, 'warning', '退回公海完成：成功 4，失败 1'],
  ['退回公海', items(2, { ok: false }), {}, 'error', '退回公海失败（2 家）'],
  [
    '立即发送',
    [...done(40), ...open(60)],
    { finished: false, error: '断了' },
    'warning',
    '已立即发送 40 家，其余仍在处理，请稍后刷新查看',
  ],
  [
    '立即发送',
    [...done(40), ...open(60)],
    { error: '停了' },
    'warning',
    '已立即发送 40 家，其余 60 家未处理',
  ],
  ['批准', open(2), { finished: false, error: '断了' }, 'error', '断了'],
])('%s, %j %j', (verb, told, more, kind, message) => {
  const { pending: _, ...counts } = summarizeBatchItems(told);
  const result = {
    batchId: 'b',
    action: 'approve',
    total: told.length,
    items: told,
    finished: true,
  } as const;
  expect(formatPoolBatchToast(verb, { ...result, ...counts, ...more })).toEqual({ kind, message });
  // A member with a quota can buy nothing that counts.
  const ofMember = formatPoolBatchToast(verb, { ...result, ...counts, ...more }, '联系管理员提升额度');
  expect(ofMember.message).toBe(message.replace('充值', '联系管理员提升额度'));
});

test.each([
  [{ items: done(1) }, { kind: 'warning', message: '已批准 1 家，其余 2 家未处理' }],
  [{ items: [] }, { kind: 'error', message: '批量进度已中断，请刷新后确认结果' }],
  [
    { items: null, succeeded: 3 },
    { kind: 'success', message: '已批准 3 家' },
  ],
])('a batch that ends with %j of its 3 companies is told as far as it went', async (told, toast) => {
  const batch = { batch_id: 'b', action: 'approve', status: 'completed', total: 3, ...told };
  service.faults.add({ path: BATCHES, method: 'POST', body: { data: batch } });
  const result = await through(runOutreachPoolBatch(21, { action: 'approve', company_basic_ids: ids() }));
  expect(formatPoolBatchToast('批准', result)).toEqual(toast);
});
