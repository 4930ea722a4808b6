import { beforeEach, expect, test, vi } from 'vitest';
import { SECOND } from '../../../../service/core/clock';
import { poolOf } from '../../../../service/outreach/pool/members';
import { testService } from '../../../../service/testing';
import { sendChange } from '@/core/http';
import { betweenSessions } from '@/core/session/current-session';
import { CHANGE_TIMEOUT_MS } from '@/core/timeouts';
import { Toast } from '@/platform/toast';
import { acceptOutreachPoolBatch, listOutreachPoolBatches } from '../calls/batches';
import type { PoolBatchAction } from '../model/pool-batch';
import { formatPoolBatchToast } from './batch-toast';
import type { PoolBatchOptions } from './follow-batch';
import { readCompaniesInBatches, resumeOutreachPoolBatch, runOutreachPoolBatch } from './pool-batch';
import { runPoolFill } from './pool-fill';

const service = testService({ as: 'complete' });
const BATCHES = '/agents/:id/outreach-pool/batch';
const FILL = '/agents/:id/reviews/generate';
beforeEach(() => void vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] }));

const ids = () =>
  poolOf(service.world, 21)
    .slice(-3)
    .map(({ company_basic_id }) => company_basic_id);
const runForThree = (action: PoolBatchAction, options?: PoolBatchOptions) =>
  runOutreachPoolBatch(21, { action, company_basic_ids: ids() }, options);
const pauseThree = (options?: PoolBatchOptions) => runForThree('pause', options);
/** Follows the same batch after a restart. */
const resume = () => resumeOutreachPoolBatch(21, { action: 'pause', company_basic_ids: ids() });
/** Advances the client's clock until the end, and that of the service together with it or more slowly. */
async function runWithClock<Result>(run: Promise<Result>, serviceStep = SECOND): Promise<Result> {
  const state = { isOver: false };
  const end = run.finally(() => (state.isOver = true));
  end.catch(() => {});
  while (!state.isOver) {
    await vi.advanceTimersByTimeAsync(SECOND);
    service.clock.advance(serviceStep);
  }
  return end;
}

test('follows a batch until it ends', async () => {
  const onProgress = vi.fn();
  const run = pauseThree({ onProgress });
  expect(await runWithClock(run)).toMatchObject({ finished: true, total: 3, succeeded: 3, failed: 0 });
  expect(onProgress.mock.calls.length).toBeGreaterThan(2);
  // The same request then starts a new one.
  expect(await runWithClock(pauseThree())).toMatchObject({ succeeded: 3 });
  expect((await listOutreachPoolBatches(21)).data).toMatchObject({ items: [{}, {}] });
});

const waitUntilSent = () =>
  vi.waitFor(() => expect(service.sent('POST /agents/21/outreach-pool/batch')).toHaveLength(1));

test('a request repeated by the browser does not start a second batch', async () => {
  await runWithClock(pauseThree());
  const sent = service.requests.find(({ method }) => method === 'POST');
  await sendChange(
    'POST',
    `/agents/21/outreach-pool/batch?${sent?.query}`,
    sent?.body as object,
    'bestEffort',
  );
  expect((await listOutreachPoolBatches(21)).data).toMatchObject({ items: [{ total: 3 }] });
});

test('continues to follow a batch after temporary read failures', async () => {
  const run = pauseThree();
  await waitUntilSent();
  service.faults.add({ path: BATCHES, method: 'GET', status: 503, times: 30 });
  expect(await runWithClock(run)).toMatchObject({ finished: true, succeeded: 3 });
});

test('reports a batch as unfinished if its progress cannot be read, also after a restart', async () => {
  const run = pauseThree();
  await waitUntilSent();
  service.faults.add({ path: BATCHES, method: 'GET', status: 500 });
  for (const result of [await runWithClock(run), await runWithClock(resume())]) {
    expect(result).toMatchObject({ finished: false, succeeded: 0, failed: 0 });
    expect(formatPoolBatchToast('暂停触达', result!).message).toContain('操作仍在后台继续');
  }
});

test('reports a batch that does not end as unfinished', async () => {
  const result = await runWithClock(pauseThree({ intervalMs: 10 }), 0);
  expect(result).toMatchObject({ finished: false, total: 3, succeeded: 0, failed: 0 });
  expect(formatPoolBatchToast('暂停触达', result)).toMatchObject({
    message: '批量操作超时，请稍后刷新查看',
  });
});

const hideBatches = () =>
  service.faults.add({ path: BATCHES, method: 'GET', body: { data: { batches: [] } } });
test.each([
  { wasListed: true, succeeded: 1 },
  { wasListed: false, succeeded: 0 },
])('treats a batch as ended after it was missing from the list five times: %o', async (given) => {
  const data = { batch_id: 'b', action: 'pause', status: 'queued', total: 3, items: null };
  if (!given.wasListed) {
    hideBatches();
    service.faults.add({ path: BATCHES, method: 'POST', status: 202, body: { data } });
  }
  const run = pauseThree({ onProgress: ({ succeeded }) => succeeded && hideBatches() });
  expect(await runWithClock(run)).toMatchObject({
    finished: true,
    succeeded: given.succeeded,
    failed: 3 - given.succeeded,
    error: '批量进度已中断，请刷新后确认结果',
  });
});

test('waits for companies that the service does not list yet', async () => {
  const company = { company_basic_id: ids()[0], item_status: 'succeeded' };
  const data = { batch_id: 'b', action: 'pause', status: 'running', items: [company] };
  service.faults.add({ path: BATCHES, method: 'POST', body: { data } });
  service.faults.add({ path: BATCHES, method: 'GET', body: { data: [] }, times: 1 });
  const completed = { ...data, status: 'completed', succeeded: 3 };
  service.faults.add({ path: BATCHES, method: 'GET', body: { data: [completed] } });
  expect(await runWithClock(pauseThree())).toMatchObject({ succeeded: 3, failed: 0 });
});

test.each([
  ['was lost', { cutAfter: 0 }],
  ['does not identify it', { afterwards: true, body: { data: { status: 'queued' } } }],
])('follows a batch whose acceptance response %s', async (_, fault) => {
  service.faults.add({ path: BATCHES, method: 'POST', ...fault });
  const run = pauseThree();
  expect(await runWithClock(run)).toMatchObject({ finished: true, succeeded: 3 });
});

test('takes no older batch, and none for other companies or actions, for one that was not accepted', async () => {
  await runWithClock(pauseThree());
  const company_basic_ids = [1, 2, 3];
  await acceptOutreachPoolBatch(21, { action: 'pause', company_basic_ids }, 'token of a colleague');
  await acceptOutreachPoolBatch(21, { action: 'resume', company_basic_ids: ids() }, 'his next token');
  expect(await runWithClock(resume())).toBeNull();
  service.faults.add({ path: BATCHES, method: 'POST', status: 503, times: 1 });
  expect(await runWithClock(pauseThree())).toMatchObject({
    batchId: '',
    failed: 3,
  });
});

test('finds a batch that ended before the connection was back', async () => {
  service.faults.add({ path: BATCHES, method: 'POST', cutAfter: 0 });
  const run = pauseThree();
  await waitUntilSent();
  service.faults.add({ path: BATCHES, method: 'GET', offline: true, times: 4 });
  expect(await runWithClock(run)).toMatchObject({ finished: true, succeeded: 3 });
});

test.each([
  ['any', 5, 0],
  ['the second', 3, 2],
  ['the first', 2, 3],
])(
  'does not submit a batch again if it was unknown whether the first one was accepted, even if the progress of %s is unreadable',
  async (_, succeeded, unreadable) => {
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'Date'] });
    service.faults.add({ path: BATCHES, method: 'POST', cutAfter: 0, slow: SECOND, times: 1 });
    const run = pauseThree();
    await waitUntilSent();
    const heal = service.faults.add({ path: BATCHES, method: 'GET', offline: true });
    expect(await runWithClock(run, 0)).toMatchObject({ finished: false, succeeded: 0 });
    heal();
    await vi.advanceTimersByTimeAsync(CHANGE_TIMEOUT_MS - SECOND);
    // Only companies that were not in the first one are submitted.
    const company_basic_ids = poolOf(service.world, 21)
      .slice(-5)
      .map((member) => member.company_basic_id);
    const onProgress = ({ total }: { total: number }) => {
      if (total === unreadable) service.faults.add({ path: BATCHES, method: 'GET', status: 503, times: 41 });
    };
    const both = runOutreachPoolBatch(21, { action: 'pause', company_basic_ids }, { onProgress });
    const finished = succeeded === 5;
    expect(await runWithClock(both)).toMatchObject({ total: 5, succeeded, failed: 0, finished });
    expect(await listOutreachPoolBatches(21)).toMatchObject({
      data: { items: [{ total: 3 }, { total: 2 }] },
    });
  },
);

test('does not submit a batch again while it cannot look for the first one', async () => {
  const { fetch } = globalThis;
  service.faults.add({ path: BATCHES, method: 'POST', offline: true });
  service.faults.add({ path: BATCHES, method: 'GET', body: { data: [] }, times: 1 });
  service.faults.add({ path: BATCHES, method: 'GET', offline: true });
  await runWithClock(runForThree('approve'));
  let reads = 0;
  globalThis.fetch = (input, init) => {
    if (init?.method !== 'POST') reads += 1;
    return reads <= 2 ? Promise.resolve(Response.json({ data: [] })) : fetch(input, init);
  };
  expect(await runWithClock(runForThree('approve'))).toMatchObject({ canRetry: true });
  expect(service.sent('POST /agents/21/outreach-pool/batch')).toHaveLength(1);
});

/** The first submission is answered with 504, but reaches the service 15 seconds later. */
function delayFirstSubmission(toService = globalThis.fetch): void {
  let isFirst = true;
  globalThis.fetch = async (input, init) => {
    if (init?.method !== 'POST' || !isFirst) return toService(input, init);
    isFirst = false;
    setTimeout(() => void toService(input, { ...init, signal: null }), 15 * SECOND);
    return Response.json({ error: 'Gateway Timeout' }, { status: 504 });
  };
}

test('waits for a batch that appears after a 504', async () => {
  delayFirstSubmission();
  const show = vi.spyOn(Toast, 'show');
  expect(await runWithClock(pauseThree())).toMatchObject({ succeeded: 3 });
  expect(show).toHaveBeenCalledOnce();
  expect(Toast.getState().visible).toBe(false);
});

test.each([true, false])(
  'does not start a second batch if the user signs out after a 504 and tries again; the service recognizes tokens: %s',
  async (recognizesTokens) => {
    const { fetch } = globalThis;
    delayFirstSubmission((input, init) =>
      fetch(recognizesTokens ? input : (input as string).replace(/\?client_token=.*/, ''), init),
    );
    setTimeout(() => void betweenSessions(async () => undefined), 5 * SECOND);
    await runWithClock(pauseThree());
    // As after a restart of the client. The batch has not arrived yet.
    expect(await runWithClock(resume())).toBeNull();
    expect(await runWithClock(pauseThree())).toMatchObject({ succeeded: 3 });
    expect(await listOutreachPoolBatches(21)).toMatchObject({ data: { items: [{ total: 3 }] } });

    // Once the first batch has ended, the same request starts a new one.
    expect(await runWithClock(pauseThree())).toMatchObject({ succeeded: 3 });
    expect((await listOutreachPoolBatches(21)).data).toMatchObject({ items: [{}, {}] });
  },
);

test.each(['follows it', 'is asked to start it again'])(
  'starts no second batch if the client was closed during the first and second attempt, and then %s',
  async (what) => {
    const { fetch } = globalThis;
    let isOnline = false;
    const closeWhenSent = () =>
      new Promise<void>((close) => {
        globalThis.fetch = async (input, init) => {
          if (init?.method !== 'POST') return fetch(input, init);
          if (isOnline) await fetch(input, init);
          close();
          return new Promise(() => {});
        };
        void pauseThree();
      });
    await runWithClock(closeWhenSent());
    isOnline = true;
    await runWithClock(closeWhenSent());
    globalThis.fetch = fetch;
    const run = what === 'follows it' ? resume() : pauseThree();
    expect(await runWithClock(run)).toMatchObject({ succeeded: 3 });
    expect(await listOutreachPoolBatches(21)).toMatchObject({ data: { items: [{ total: 3 }] } });
    // The next one is new.
    await runWithClock(pauseThree());
    expect(await listOutreachPoolBatches(21)).toMatchObject({ data: { items: [{}, {}] } });
  },
);

test.each([
  { action: 'approve', count: 1 },
  // Meanwhile mails could go out.
  { action: 'pause', count: 2 },
] as const)(
  'a batch that was sent before a restart and arrives a minute later: %o',
  async ({ action, count }) => {
    const { fetch } = globalThis;
    const closeWhenSent = new Promise<void>((close) => {
      globalThis.fetch = (input, init) => {
        if (init?.method !== 'POST') return fetch(input, init);
        // This service does not recognize a repeated request.
        const address = (input as string).replace(/\?client_token=.*/, '');
        setTimeout(() => void fetch(address, { ...init, signal: null }), 60 * SECOND);
        close();
        return new Promise(() => {});
      };
    });
    void runForThree(action);
    await runWithClock(closeWhenSent);
    globalThis.fetch = fetch;
    expect(await runWithClock(runForThree(action))).toMatchObject({ finished: true });
    await vi.advanceTimersByTimeAsync(60 * SECOND);
    expect(await listOutreachPoolBatches(21)).toMatchObject({ data: { items: { length: count } } });
  },
);

test('submits nothing while the list of earlier batches cannot be read; a missing list is empty', async () => {
  const heal = service.faults.add({ path: BATCHES, method: 'GET', status: 503 });
  expect(await runWithClock(pauseThree())).toMatchObject({ canRetry: true, succeeded: 0 });
  expect((await runWithClock(readCompaniesInBatches(21))).error).toBeTruthy();
  expect(service.sent('POST /agents/21/outreach-pool/batch')).toEqual([]);
  heal();
  service.faults.add({ path: BATCHES, method: 'GET', body: { data: null }, times: 1 });
  expect(await runWithClock(pauseThree())).toMatchObject({ succeeded: 3 });
});

test('rejects when aborted', async () => {
  const controller = new AbortController();
  const options = { signal: controller.signal, onProgress: () => controller.abort() };
  const run = pauseThree(options);
  await expect(runWithClock(run)).rejects.toMatchObject({ name: 'AbortError' });
});

test('reports a refused batch as failed', async () => {
  service.faults.add({ path: BATCHES, method: 'POST', status: 500 });
  expect(await pauseThree()).toMatchObject({
    batchId: '',
    finished: true,
    failed: 3,
  });
});

test('a pool fill tolerates four consecutive failures, not five', async () => {
  service.faults.add({ path: `${FILL}/status`, status: 500, times: 4 });
  expect(await runWithClock(runPoolFill(21))).toMatchObject({ status: 'done', skippedReason: '' });
  service.faults.add({ path: `${FILL}/status`, status: 500, times: 5 });
  const failed = { status: 'failed', skippedReason: '', recommendedCount: 0 };
  expect(await runWithClock(runPoolFill(21))).toMatchObject(failed);
  service.faults.add({ path: FILL, body: { data: { status: 'failed' } } });
  expect(await runPoolFill(21)).toEqual({ ...failed, error: '补池推荐失败' });
  service.faults.clear();
  service.faults.add({ path: FILL, status: 403 });
  expect(await runPoolFill(21)).toEqual({ ...failed, error: '没有权限执行此操作' });
});

test.each([
  [
    { items: [{ company_basic_id: 1, item_status: 'succeeded' }] },
    { kind: 'warning', message: '已批准 1 家，其余 2 家未处理' },
  ],
  [{ items: [] }, { kind: 'error', message: '批量进度已中断，请刷新后确认结果' }],
  [
    { items: [1, 2, 3].map((id) => ({ company_basic_id: id, ok: false, error: 'insufficient_points' })) },
    { kind: 'error', message: '3 家因小鱼干不足未批准' },
  ],
  [
    { items: [], status: 'failed' },
    { kind: 'error', message: '批量操作失败' },
  ],
  [
    { items: [], status: 'failed', error: '助手已暂停' },
    { kind: 'error', message: '助手已暂停' },
  ],
  [
    { items: [{ company_basic_id: 1, item_status: 'succeeded' }], total: undefined },
    { kind: 'warning', message: '已批准 1 家，其余 2 家未处理' },
  ],
  [
    { items: null, succeeded: 3 },
    { kind: 'success', message: '已批准 3 家' },
  ],
  [
    { items: [1, 2, 3].map((id) => ({ company_basic_id: id, ok: true })), status: 'running' },
    { kind: 'success', message: '已批准 3 家' },
  ],
])('reports partial results of a batch that ends with %j for 3 companies', async (given, toast) => {
  const batch = { batch_id: 'b', action: 'approve', status: 'completed', total: 3, ...given };
  service.faults.add({ path: BATCHES, method: 'POST', body: { data: batch } });
  service.faults.add({ path: BATCHES, method: 'GET', body: { data: [batch] } });
  const result = await runWithClock(
    runOutreachPoolBatch(21, { action: 'approve', company_basic_ids: ids() }),
  );
  expect(formatPoolBatchToast('批准', result)).toEqual(toast);
});
