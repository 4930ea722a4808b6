/*
 * Tests when the chat of a task opens: at once for a new task, or later for one that is pending.
 * Two small builders make queues and records, so that a case states only the fields that the rules
 * read. The cases ask about task 1, while a running record of task 2 stands for the work that it
 * may have to wait for.
 */
import { expect, it } from 'vitest';
import type { BackgroundCheckQueue, BackgroundCheckRecord } from '../types';
import { resolvePendingAutoOpenTasks, shouldOpenTaskChatImmediately } from './auto-open';

/**
 * Without a position the builder below takes 1, the front of the queue.
 */
type Queued = [id: number, status: 'pending' | 'running', position?: number];
/**
 * `companies_ahead` follows from the position: 2 gives one company ahead, 1 gives none. The count
 * of active tasks is set apart from the list, so `queue(3)` reports three active tasks but lists
 * none, which is how a queue that lacks task 1 is made.
 */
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
/**
 * The status of the task follows that of the company unless a third argument parts them:
 * `record(1, 'running', 'pending')` is a company being checked in a task still called pending.
 */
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

// A status that has started or was cancelled decides before the queue is read, and an entry in the
// queue decides before the records. Only if task 1 is not listed do the other records count: one
// awaiting confirmation or without a task number does not hold the chat back.
it.each([
  ['it was cancelled', false, 'canceled', queue(1, [1, 'running']), []],
  ['it has already ended', true, 'partial', queue(3), [other]],
  ['the queue shows it as running', true, 'pending', queue(2, [1, 'running']), [other]],
  ['it is first in the queue', true, 'pending', queue(2, [1, 'pending', 1]), [other]],
  ['it is second in the queue', false, 'pending', queue(2, [1, 'pending', 2]), []],
  ['the queue is empty', true, 'pending', queue(0), [other]],
  ['the queue lacks it and another task runs', false, 'pending', queue(3), [other]],
  [
    'the other records await confirmation or have no task',
    true,
    'pending',
    queue(3),
    [record(2, 'pending', 'awaiting_confirm'), record(null, 'running')],
  ],
  ['the queue is unknown and another task runs', false, 'pending', null, [other]],
  [
    'the queue is unknown and the other tasks have ended',
    true,
    'pending',
    null,
    [record(1, 'pending'), record(2, 'succeeded')],
  ],
])("if %s, a new task's chat opens immediately: %s", (_case, opens, taskStatus, queueStatus, records) =>
  expect(shouldOpenTaskChatImmediately({ taskId: 1, taskStatus, queueStatus, records })).toBe(opens),
);

const entry = { taskId: 1, chatId: 11, label: 'Acme' };
// The computed key replaces one of the four empty lists, so a task that lands in the wrong list or
// in two lists fails. `dropIds` holds bare numbers, the others whole entries. Being absent calls
// for `verify` only if the queue is known; with `null` the task stays in `remaining`.
it.each([
  ['the queue shows it as running', 'open', queue(1, [1, 'running']), []],
  [
    'one of its companies is being checked',
    'open',
    queue(1, [1, 'pending']),
    [record(1, 'succeeded', 'pending'), record(1, 'running', 'pending')],
  ],
  ['it has failed', 'open', null, [record(1, 'failed')]],
  ['it was cancelled', 'dropIds', queue(1, [1, 'pending']), [record(1, 'canceled')]],
  ['only a company was cancelled', 'remaining', queue(1, [1, 'pending']), [record(1, 'canceled', 'pending')]],
  ['queue and records lack it', 'verify', queue(1), [other]],
  ['the queue is unknown and the records lack it', 'remaining', null, [other]],
])('if %s, a pending task belongs to "%s"', (_case, list, status, records) =>
  expect(resolvePendingAutoOpenTasks([entry], status, records)).toEqual({
    open: [],
    dropIds: [],
    verify: [],
    remaining: [],
    [list]: [list === 'dropIds' ? 1 : entry],
  }),
);
