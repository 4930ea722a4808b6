import { expect, it } from 'vitest';
import { canSubmitByQueue, formatQueueFullError, formatQueueHint, queueImpactText } from './queue';

const queue = (used: number, taskLimit = 20) => ({
  queue_limit: 20,
  used_companies: used,
  remaining_companies: 20 - used,
  task_company_limit: taskLimit,
  active_task_count: 1,
  tasks: [],
});

it.each([
  [0, null, false],
  [3, null, true],
  [0.9, queue(0), false],
  [3, queue(17), true],
  [3, queue(18), false],
  [3, queue(10, 2), false],
])('%d companies fit into the queue %j: %s', (count, current, fits) =>
  expect(canSubmitByQueue(count, current)).toBe(fits),
);

it('shows the remaining capacity', () => {
  expect(formatQueueHint(queue(20))).toBe('队列已满 20/20 家，请等待已有任务完成或取消排队任务');
  expect(formatQueueHint(queue(12))).toBe('背调队列 12/20 家 · 还可提交 8 家');
  expect(queueImpactText(2.5, queue(3))).toBe('本次 2 家，提交后队列 5/20');
});

const full = { limit: '20', used: 18, requested: 3, remaining: 2 };
const FIGURES = '队列已满：上限 20 家，当前已占用 18 家，本次提交 3 家，还可提交 2 家';
it.each([
  [full, '创建失败', FIGURES],
  [[{ ...full, requested: undefined }, full], '创建失败', FIGURES],
  [[{ ...full, used: 'many' }], '小鱼干不足', '小鱼干不足'],
  [[{ ...full, used: [18] }], '', '背调队列已满，请减少提交数量或等待已有任务完成'],
  [undefined, null, '背调队列已满，请减少提交数量或等待已有任务完成'],
])('formats the error details %j as %s', (details, fallback, text) =>
  expect(formatQueueFullError(details, fallback)).toBe(text),
);
