import { CARD_PLACEHOLDER, type CheckedCompany, type CheckTask, type CheckTaskStatus } from './records';
import type { World } from '../core';
import { checkTasks } from './seed';

export const QUEUE_LIMIT = 20;

export const isActive = ({ status }: Pick<CheckedCompany, 'status'>): boolean =>
  status === 'pending' || status === 'running';

/** A task's status follows its cards until the user has confirmed them, then its companies. */
export function taskStatusOf(world: World, task: CheckTask): CheckTaskStatus {
  if (task.to_confirm) {
    if (task.read_at && task.read_at > world.time()) return 'recognizing';
    return task.error_code ? 'failed' : 'awaiting_confirm';
  }
  const count = (counted: CheckedCompany['status']) =>
    task.items.filter(({ status }) => status === counted).length;
  // Cancelled companies do not count as started.
  if (task.items.some(isActive))
    return count('running') || count('succeeded') || count('failed') ? 'running' : 'pending';
  if (count('succeeded') === task.items.length) return 'succeeded';
  if (count('succeeded')) return 'partial';
  return count('failed') ? 'failed' : 'canceled';
}

/** The companies that may be shown; a placeholder while cards are being read. */
export function shownItems(world: World, task: CheckTask): CheckedCompany[] {
  const status = taskStatusOf(world, task);
  if (!task.to_confirm || status === 'awaiting_confirm') return task.items;
  return task.items.slice(0, 1).map((first) => ({
    ...first,
    company_name: CARD_PLACEHOLDER,
    domain: null,
    email: null,
    status: status === 'failed' ? 'failed' : 'pending',
  }));
}

/** The user's running and pending companies, in the order of the queue. */
export const queueOf = (world: World, user_id: string) =>
  world
    .ownedBy(checkTasks, user_id)
    .filter((task) => !task.to_confirm)
    .flatMap((task) => task.items.filter(isActive).map((item) => ({ task, item })))
    .toSorted(
      (a, b) =>
        Number(b.item.status === 'running') - Number(a.item.status === 'running') ||
        a.item.queued_at.localeCompare(b.item.queued_at) ||
        a.task.id - b.task.id ||
        a.item.seq - b.item.seq,
    );

export function toQueueBody(world: World, user_id: string) {
  const queue = queueOf(world, user_id);
  const tasks = [...new Set(queue.map(({ task }) => task))];
  const isRunning = (task: CheckTask) => taskStatusOf(world, task) === 'running';
  const waiting = tasks.filter((task) => !isRunning(task));
  return {
    queue_limit: QUEUE_LIMIT,
    used_companies: queue.length,
    remaining_companies: Math.max(0, QUEUE_LIMIT - queue.length),
    task_company_limit: QUEUE_LIMIT,
    active_task_count: tasks.length,
    tasks: tasks.map((task) => ({
      task_id: task.id,
      status: isRunning(task) ? 'running' : 'pending',
      queue_position: waiting.indexOf(task) + 1,
      companies_ahead: queue.findIndex((entry) => entry.task === task),
    })),
  };
}
