import { findOr404, HttpError, json, newestBy, routes, type Call } from '../../core';
import { canAfford, spendablePoints, spendPoints } from '../../credit/ledger';
import { runImport, planImport, type ImportAction } from './commit';
import { importJobs, isRemaining, newJob, remainingOf, stateOf } from './jobs';
import type { CommitResult, ImportJob } from './jobs';
import { readCompanies, type ImportRow } from './read-companies';
import type { Table } from './cells';
import { readTables } from './tables';

const ownJobs = ({ world, me }: Call) => world.ownedBy(importJobs, me);
const numberIn = (job_id: string) => job_id.replace(/^imp-/, '');

function jobOf(call: Call, job_id: string): ImportJob {
  const job = findOr404(ownJobs(call), numberIn(job_id), '这个导入任务不存在，请重新上传');
  if (stateOf(call.world, job) === 'expired') throw new HttpError(404, '任务已过期，请重新上传');
  return job;
}

async function upload(call: Call): Promise<Response> {
  const { files } = await call.form();
  if (!files.length) throw new HttpError(400, '请选择要导入的文件');
  const tables: Table[] = [];
  let unreadable = 0;
  for (const file of files) {
    try {
      tables.push(...readTables(file.name, new Uint8Array(await file.arrayBuffer())));
    } catch {
      unreadable += 1;
    }
  }
  const names = files.map(({ name }) => name);
  const job = {
    ...newJob(call.world.nextId('prospect-import'), call.me, names, call.world.time()),
    companies: readCompanies(tables),
    isUnreadable: unreadable === files.length,
  };
  call.world.get(importJobs).push(job);
  return json({ data: { job_id: `imp-${job.id}` } }, 202);
}

function preview(call: Call) {
  const job = jobOf(call, call.params['job'] ?? '');
  const state = stateOf(call.world, job);
  if (['queued', 'running', 'failed', 'empty'].includes(state)) return { data: { state } };
  const { companies, summary } = job;
  const remaining_count = remainingOf(job);
  return remaining_count
    ? { data: { state: 'done', companies, remaining_count } }
    : { data: { state: 'committed', companies, remaining_count, summary } };
}

function list(call: Call) {
  const jobs = ownJobs(call).toSorted(newestBy('created_at')).slice(0, call.number('limit', 20));
  return {
    data: {
      jobs: jobs.map((job) => {
        const state = stateOf(call.world, job);
        const { companies, isUncounted } = job;
        const isRead = !['queued', 'running', 'failed'].includes(state);
        return {
          job_id: `imp-${job.id}`,
          state,
          files: job.files,
          created_at: job.created_at,
          entity_count: isRead ? companies.length : 0,
          imported_count: isUncounted ? 0 : companies.filter(({ imported }) => imported).length,
          // Unknown for jobs without counts, unreadable ones and those without companies.
          remaining_count: isRead && companies.length && !isUncounted ? remainingOf(job) : null,
          ...(job.summary && { commit_summary: job.summary }),
        };
      }),
    },
  };
}

/** The stored rows that the client selected. `sentCount` includes rows that are already done. */
function selectRows(call: Call): { job: ImportJob | undefined; rows: ImportRow[]; sentCount: number } {
  const sentRows = (call.body['companies'] ?? []) as ImportRow[];
  const sentCount = sentRows.length;
  const job_id = call.text('job_id');
  if (!job_id) return { job: undefined, rows: sentRows, sentCount };
  const job = jobOf(call, job_id);
  const numbers = new Set(sentRows.map(({ row_no }) => row_no));
  const rows = job.companies.filter((row) => isRemaining(row) && numbers.has(row.row_no));
  return { job, rows, sentCount };
}

/** Counts the results; rows that were sent but are already done count as skipped. */
function countResults(actions: readonly ImportAction[], sentCount: number) {
  const count = (kind: ImportAction['kind']) => actions.filter((action) => action.kind === kind).length;
  const [created, filled] = [count('create'), count('fill')];
  return { created, filled, skipped: sentCount - created - filled };
}

function commit(call: Call): { data: CommitResult } {
  const { world, me } = call;
  const { job, rows, sentCount } = selectRows(call);
  const batch = call.text('batch_id');
  const previousResult = job?.results[batch];
  if (previousResult) return { data: previousResult };
  if (!sentCount) throw new HttpError(400, '请选择要导入的公司');
  const actions = planImport(world, me, rows);
  const counts = countResults(actions, sentCount);
  const charged = counts.created;
  const remark = `批量导入潜客 ${job?.files[0] ?? ''}`.trim();
  if (charged)
    spendPoints(world, {
      user_id: me,
      operation: '批量导入潜客',
      points: charged,
      remark,
      item_count: charged,
    });
  runImport(world, me, actions);
  for (const { row, kind } of actions) row[kind === 'skip' ? 'skipped' : 'imported'] = true;
  const remaining_count = job ? remainingOf(job) : 0;
  const result = { ...counts, charged, remaining_count, all_imported: !remaining_count };
  if (job) {
    job.summary = result;
    if (batch) job.results[batch] = result;
  }
  return { data: result };
}

export default routes((on) => {
  const base = '/prospect/companies/import';
  on.post(`${base}/preview`, upload);
  on.get(`${base}/preview/:job`, preview);
  on.get(`${base}/jobs`, list);
  on.post(`${base}/commit`, commit);
  on.post(`${base}/commit/preview`, (call) => {
    const { rows, sentCount } = selectRows(call);
    const counts = countResults(planImport(call.world, call.me, rows), sentCount);
    const balance = spendablePoints(call.world, call.me);
    const affordable = canAfford(call.world, call.me, counts.created);
    return { data: { ...counts, points: counts.created, balance, affordable } };
  });
});
