import { normalizeForSearch } from '@/platform/normalize-for-search';
import { HttpError, pageOf, remove, type Call } from '../core';
import { files } from '../files/seed';
import { objects } from '../storage/seed';
import { companiesOf } from '../prospects/seed';
import { prospectFinder } from './prospect';
import { checkTasks } from './seed';
import { shownItems, taskStatusOf } from './status';

/** Matches reports of checks that were made in a chat. */
const CHAT_REPORT_KEY = /^reports\/[^/]+\/check--/;
const REPORT_NAME = / 背景调查报告\.md$/;

/** All checks ever made for the user, in tasks and in chats, newest first. */
function recordsOf({ world, me }: Call) {
  const findProspect = prospectFinder(world, me);
  const tasks = world.ownedBy(checkTasks, me);
  const ofTasks = tasks.flatMap((task) =>
    shownItems(world, task).map(({ seq, company_name, domain, status, report_key, started_at }) => ({
      record_id: `t${task.id}-${seq}`,
      origin: 'task',
      task_id: task.id,
      seq,
      task_status: taskStatusOf(world, task),
      status,
      source: task.source as string,
      company_name,
      domain,
      report_key,
      chat_id: task.chat_id,
      started_at,
      created_at: task.created_at,
    })),
  );
  const ofChats = world
    .ownedBy(files, me)
    .filter(({ key }) => CHAT_REPORT_KEY.test(key))
    .map(({ id, key, chat_id, meta, created_at }) => ({
      record_id: `f${id}`,
      origin: 'chat',
      task_id: null,
      seq: 0,
      task_status: null,
      status: 'succeeded',
      source: 'file',
      company_name: meta.file_name.replace(REPORT_NAME, ''),
      domain: null,
      report_key: key,
      chat_id: chat_id || null,
      started_at: null,
      created_at,
    }));
  return [...ofTasks, ...ofChats]
    .toSorted(
      (a, b) =>
        b.created_at.localeCompare(a.created_at) ||
        (b.task_id ?? 0) - (a.task_id ?? 0) ||
        a.seq - b.seq ||
        a.record_id.localeCompare(b.record_id),
    )
    .map((record) => ({ ...record, prospect_company_basic_id: findProspect(record)?.id ?? null }));
}

/** The statuses that each value of the client's status filter includes. */
const STATUSES_OF_FILTER: Record<string, string[]> = {
  active: ['pending', 'running'],
  succeeded: ['succeeded'],
  failed: ['failed'],
  canceled: ['canceled', 'skipped'],
};

export function listRecords(call: Call) {
  const [keyword = '', source, status] = ['keyword', 'source', 'status'].map(
    (name) => call.query.get(name) ?? '',
  );
  const query = normalizeForSearch(keyword);
  const matching = recordsOf(call).filter(
    (record) =>
      (!query || normalizeForSearch(`${record.company_name}\n${record.domain ?? ''}`).includes(query)) &&
      (!source || record.source === source) &&
      (!status || STATUSES_OF_FILTER[status]?.includes(record.status)),
  );
  return { data: pageOf(call, matching) };
}

/** Deletes a record and its report. */
export function deleteRecord(call: Call) {
  const { world, me } = call;
  const record = recordsOf(call).find(({ record_id }) => record_id === call.text('record_id'));
  if (!record) throw new HttpError(404, '这条背调记录不存在，可能已被删除');
  const isBusy = ['recognizing', 'awaiting_confirm'].includes(record.task_status ?? '');
  if (isBusy || STATUSES_OF_FILTER['active']?.includes(record.status))
    throw new HttpError(409, '背调还没有结束，不能删除');
  const task = world.byId(checkTasks, record.task_id);
  if (task) {
    remove(task.items, ({ seq }) => seq === record.seq);
    if (!task.items.length) remove(world.get(checkTasks), (other) => other === task);
  }
  const key = record.report_key;
  if (key) {
    remove(world.get(files), (file) => file.user_id === me && file.key === key);
    remove(world.get(objects), (object) => object.key === `files/${key}`);
  }
  const company = companiesOf(world, me).find(({ id }) => id === record.prospect_company_basic_id);
  if (company && record.status === 'succeeded')
    company.has_background_check = recordsOf(call).some(
      (other) => other.status === 'succeeded' && other.prospect_company_basic_id === company.id,
    );
  return { data: {} };
}
