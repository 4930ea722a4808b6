import type { BackgroundCheckCompanyInput, NewBackgroundCheckTask } from '@/bgcheck/types';
import { findOr404, firstOr404, HttpError, SECOND, type Call, type World } from '../core';
import { charge } from './charge';
import { createChat, renameChat } from './chat';
import { prospectFinder } from './prospect';
import { CARD_PLACEHOLDER, newItem, newTask, type CheckedCompany, type CheckTask } from './records';
import { checkTasks, inventSubject, sheetUploads } from './seed';
import { isActive, QUEUE_LIMIT, queueOf, shownItems, taskStatusOf } from './status';
import { advanceChecks, cancelCheck } from './run-queue';

/** Time needed to read the cards of a task. */
const READING_TIME = 6 * SECOND;

export const taskOf = (call: Call): CheckTask =>
  findOr404(call.world.ownedBy(checkTasks, call.me), call.params['id'], '背调任务不存在');

export const toTaskBody = (world: World, task: CheckTask) => ({
  data: {
    task: {
      id: task.id,
      status: taskStatusOf(world, task),
      chat_id: task.chat_id,
      ...(task.error_code && taskStatusOf(world, task) === 'failed' ? { error_code: task.error_code } : {}),
    },
    items: shownItems(world, task).map(({ seq, status, company_name, domain, email }) => ({
      seq,
      status,
      company_name,
      domain,
      email,
    })),
  },
});

const trimmedTextOrNull = (value: unknown): string | null =>
  (typeof value === 'string' && value.trim()) || null;

function itemsFrom(world: World, companies: unknown): CheckedCompany[] {
  const inputs = (Array.isArray(companies) ? companies : []) as Partial<BackgroundCheckCompanyInput>[];
  return inputs.flatMap(({ company_name, domain, email }, seq) => {
    const [name, site, address] = [company_name, domain, email].map(trimmedTextOrNull);
    return name ? newItem(world.time(), seq, name, site, address) : [];
  });
}

/** Adds companies to the queue. Throws when the queue is full or the user cannot pay. */
function enqueue(world: World, task: CheckTask, items: CheckedCompany[]): void {
  const used = queueOf(world, task.user_id).length;
  const [requested, remaining] = [items.length, Math.max(0, QUEUE_LIMIT - used)];
  if (!requested) throw new HttpError(400, '没有可以背调的公司');
  if (requested > remaining)
    throw new HttpError(409, '背调队列已满', 40901, { limit: QUEUE_LIMIT, used, requested, remaining });
  charge(world, task, items);
  const findProspect = prospectFinder(world, task.user_id);
  for (const item of items) {
    Object.assign(item, { status: 'pending', queued_at: world.time(), started_at: null, report_key: null });
    const company = findProspect(item);
    if (company) company.background_check_in_progress = true;
  }
}

/** Reads one company from each picture. The file name decides whether reading fails. */
function readCards(world: World, task: CheckTask): void {
  const files = task.card_files ?? [];
  const fileNamesMatch = (words: RegExp) =>
    files.every(({ origin_file_name = '' }) => words.test(origin_file_name));
  task.read_at = world.time(READING_TIME);
  if (fileNamesMatch(/空白/)) task.error_code = 'card_recognition_empty';
  else if (fileNamesMatch(/模糊/)) task.error_code = 'card_recognition_failed';
  task.items = files.map((_, seq) => {
    const number = task.id + seq;
    const { display_name, domain, email_addresses } = inventSubject(number, 90 + (number % 400)).company;
    return newItem(world.time(), seq, display_name, domain, email_addresses[0]);
  });
}

export function createTask(call: Call) {
  const { world, me } = call;
  const request = call.body as Partial<NewBackgroundCheckTask>;
  const client_token = call.text('client_token');
  // A repeated request after a lost response must not create a second task.
  const existing = world.ownedBy(checkTasks, me).find((task) => task.client_token === client_token);
  if (client_token && existing) return toTaskBody(world, existing);

  const task: CheckTask = {
    ...newTask(world.nextId('check-task'), me, request.source ?? 'info', world.time()),
    client_token,
    extra_note: call.text('extra_note'),
    to_confirm: request.source === 'card',
    items: itemsFrom(world, request.companies),
  };
  if (task.to_confirm) {
    task.card_files = request.card_files ?? [];
    if (!task.card_files.length) throw new HttpError(400, '请先上传名片');
    readCards(world, task);
  } else enqueue(world, task, task.items);
  task.chat_id = createChat(world, task).id;
  world.get(checkTasks).push(task);

  const upload = world.ownedBy(sheetUploads, me).find(({ id }) => id === request.upload_id);
  const rows = (request.companies ?? []).flatMap(({ source_row: row }) => (row === undefined ? [] : [row]));
  if (upload) upload.submitted = [...new Set([...upload.submitted, ...rows])].toSorted((a, b) => a - b);
  advanceChecks(world);
  return toTaskBody(world, task);
}

export function confirmTask(call: Call) {
  const { world } = call;
  const task = taskOf(call);
  // A repeated request after a lost response.
  if (!task.to_confirm && taskStatusOf(world, task) !== 'canceled') return toTaskBody(world, task);
  if (taskStatusOf(world, task) !== 'awaiting_confirm') throw new HttpError(409, '这个任务已经不需要确认');
  const items = itemsFrom(world, call.body['companies']);
  enqueue(world, task, items);
  Object.assign(task, { items, to_confirm: false });
  renameChat(world, task);
  advanceChecks(world);
  return toTaskBody(world, task);
}

export function cancelTask(call: Call) {
  const { world } = call;
  const task = taskOf(call);
  if (task.to_confirm) {
    if (taskStatusOf(world, task) === 'recognizing')
      task.items = [newItem(world.time(), 0, CARD_PLACEHOLDER)];
    task.to_confirm = false;
    for (const item of task.items) item.status = 'canceled';
  } else for (const item of task.items.filter(isActive)) cancelCheck(world, task, item);
  advanceChecks(world);
  return toTaskBody(world, task);
}

export function cancelItem(call: Call) {
  const task = taskOf(call);
  const item = firstOr404(task.items, ({ seq }) => String(seq) === call.params['seq'], '这家公司不在任务里');
  if (item.status === 'running') throw new HttpError(409, '这家公司已经开始背调，不能取消');
  if (item.status === 'pending' && !task.to_confirm) cancelCheck(call.world, task, item);
  return toTaskBody(call.world, task);
}

/** A retry request names the task, not its companies: failed ones are tried again, and cancelled ones only when none has failed. */
export function retryTask(call: Call) {
  const { world } = call;
  const task = taskOf(call);
  if (task.to_confirm) throw new HttpError(409, '名片没有识别成功，请重新上传');
  const failed = task.items.filter(({ status }) => status === 'failed');
  const cancelled = task.items.filter(({ status }) => status === 'canceled' || status === 'skipped');
  const active = task.items.filter(isActive);
  // Repeated request; the companies are already queued.
  if (!failed.length && active.some(({ is_retried }) => is_retried)) return toTaskBody(world, task);
  if (!failed.length && active.length) throw new HttpError(409, '任务还在进行中，结束后再重试');
  const toRetry = failed.length ? failed : cancelled;
  enqueue(world, task, toRetry);
  for (const item of toRetry) item.is_retried = true;
  advanceChecks(world);
  return toTaskBody(world, task);
}
