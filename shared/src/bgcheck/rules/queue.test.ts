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
  ['no companies', 0, null, false],
  ['less than one company', 0.9, queue(0), false],
  ['an unknown queue', 3, null, true],
  ['as many as remain', 3, queue(17), true],
  ['more than remain', 3, queue(18), false],
  ['more than a task may have', 3, queue(10, 2), false],
])('can submit %s', (_case, count, current, canSubmit) =>
  expect(canSubmitByQueue(count, current)).toBe(canSubmit),
);

it('shows the remaining capacity', () => {
  expect(formatQueueHint(queue(20))).toBe('队列已满 20/20 家，请等待已有任务完成或取消排队任务');
  expect(formatQueueHint(queue(12))).toBe('背调队列 12/20 家 · 还可提交 8 家');
  expect(queueImpactText(2.5, queue(3))).toBe('本次 2 家，提交后队列 5/20');
});

const full = { limit: '20', used: 18, requested: 3, remaining: 2 };
const FIGURES = '队列已满：上限 20 家，当前已占用 18 家，本次提交 3 家，还可提交 2 家';
const DEFAULT_TEXT = '背调队列已满，请减少提交数量或等待已有任务完成';
it.each([
  ['the figures', full, '创建失败', FIGURES],
  ['the first complete figures of a list', [{ ...full, requested: undefined }, full], '创建失败', FIGURES],
  ['the fallback for text in place of a figure', [{ ...full, used: 'many' }], '小鱼干不足', '小鱼干不足'],
  ['the default for a list in place of a figure', [{ ...full, used: [18] }], '', DEFAULT_TEXT],
  ['the default without details', undefined, null, DEFAULT_TEXT],
])('a full queue shows %s', (_case, details, fallback, text) =>
  expect(formatQueueFullError(details, fallback)).toBe(text),
);
