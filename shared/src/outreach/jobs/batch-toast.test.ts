import { expect, test } from 'vitest';
import type { OutreachPoolBatchItem } from '../model/pool-batch';
import { summarizeBatchItems, type OutreachPoolBatchResult } from './batch-counts';
import { formatPoolBatchToast } from './batch-toast';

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
  ['批准', [...poor(1), ...items(2, { ok: false })], {}, 'error', '批准失败（3 家）'],
  ['批准', [...done(2), ...poor(1)], {}, 'warning', '批准完成：成功 2，1 家因小鱼干不足未批准'],
  [
    '批准',
    [...done(2), ...poor(1), ...items(3, { ok: false })],
    {},
    'warning',
    '批准完成：成功 2，1 家因小鱼干不足未批准，另有 3 家失败',
  ],
  [
    '批准',
    [...done(2), ...lacking('paused_agent'), ...lacking('?'), ...lacking('insufficient_points')],
    {},
    'warning',
    '已批准 2 家，1 家助手已暂停，请先开启助手工作，1 家任务还没就绪，请稍后重试，1 家小鱼干不足，请充值',
  ],
  ['退回公海', [...done(4), ...items(1, { ok: false })], {}, 'warning', '退回公海完成：成功 4，失败 1'],
  ['退回公海', items(2, { ok: false }), {}, 'error', '退回公海失败（2 家）'],
  [
    '立即发送',
    [...done(40), ...items(1, { ok: false }), ...open(59)],
    { finished: false, error: '断了' },
    'warning',
    '已立即发送 40 家，失败 1 家，其余仍在处理，请稍后刷新查看',
  ],
  [
    '立即发送',
    [...done(40), ...open(60)],
    { error: '停了' },
    'warning',
    '已立即发送 40 家，其余 60 家未处理',
  ],
  ['批准', open(2), { finished: false, error: '断了' }, 'error', '断了'],
])('%s, %j %j', (verb, given, more, kind, message) => {
  const { pending: _, ...counts } = summarizeBatchItems(given);
  const result = {
    batchId: 'b',
    action: 'approve',
    total: given.length,
    items: given,
    finished: true,
  } as const;
  expect(formatPoolBatchToast(verb, { ...result, ...counts, ...more })).toEqual({ kind, message });
  // Members with a quota cannot buy points.
  const ofMember = formatPoolBatchToast(verb, { ...result, ...counts, ...more }, '联系管理员提升额度');
  expect(ofMember.message).toBe(message.replace('充值', '联系管理员提升额度'));
});
