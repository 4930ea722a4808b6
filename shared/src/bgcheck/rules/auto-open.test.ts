import { expect, it } from 'vitest';
import type { BackgroundCheckQueue, BackgroundCheckRecord } from '../types';
import { resolvePendingAutoOpenTasks, shouldOpenTaskChatImmediately } from './auto-open';

type Queued = [id: number, status: 'pending' | 'running', position?: number];
const queue = (active_task_count: number, ...tasks: Queued[]): BackgroundCheckQueue => ({
  queue_limit: 20,
  used_companies: 3,
  remaining_companies: 17,
  task_company_limit: 20,
  active_task_count,
  tasks: tasks.map(([task_id, status, queue_position = 1]) => ({
    task_id,
    status,
    queue_position,
    companies_ahead: queue_position - 1,
  })),
});
const record = (
  task_id: number | null,
  status: string,
  task_status = status as BackgroundCheckRecord['task_status'],
): BackgroundCheckRecord => ({
  record_id: `${task_id}-${status}`,
  origin: 'task',
  task_id,
  seq: 1,
  status,
  task_status,
  source: 'info',
  company_name: 'Acme',
  created_at: '',
});
const other = record(2, 'running');

it.each([
  ['canceled', queue(1, [1, 'running']), [], false],
  ['partial', queue(3), [other], true],
  ['pending', queue(2, [1, 'running']), [other], true],
  ['pending', queue(2, [1, 'pending', 1]), [other], true],
  ['pending', queue(2, [1, 'pending', 2]), [], false],
  ['pending', queue(0), [other], true],
  ['pending', queue(3), [other], false],
  ['pending', queue(3), [record(2, 'pending', 'awaiting_confirm'), record(null, 'running')], true],
  ['pending', null, [other], false],
  ['pending', null, [record(1, 'pending'), record(2, 'succeeded')], true],
])(
  'new task with status %s, queue %j, records %j: opens immediately: %s',
  (taskStatus, queueStatus, records, opens) =>
    expect(shouldOpenTaskChatImmediately({ taskId: 1, taskStatus, queueStatus, records })).toBe(opens),
);

const entry = { taskId: 1, chatId: 11, label: 'Acme' };
it.each([
  [queue(1, [1, 'running']), [], 'open'],
  [queue(1, [1, 'pending']), [record(1, 'succeeded', 'pending'), record(1, 'running', 'pending')], 'open'],
  [null, [record(1, 'failed')], 'open'],
  [queue(1, [1, 'pending']), [record(1, 'canceled')], 'dropIds'],
  [queue(1, [1, 'pending']), [record(1, 'canceled', 'pending')], 'remaining'],
  [queue(1), [other], 'verify'],
  [null, [other], 'remaining'],
])('pending task with queue %j and records %j: %s', (status, records, list) =>
  expect(resolvePendingAutoOpenTasks([entry], status, records)).toEqual({
    open: [],
    dropIds: [],
    verify: [],
    remaining: [],
    [list]: [list === 'dropIds' ? 1 : entry],
  }),
);
