import { createStore, type StoreApi } from 'zustand';
import { toUserMessage } from '@/core/errors';
import { STATE_UNKNOWN } from '@/core/http/read-before';
import { preventPageClose } from '@/platform/prevent-page-close';
import { emitCrossPlatformEvent } from '@/platform/events';
import { OUTREACH_POOL_REFRESH_EVENT } from '../../events';
import type { OutreachPoolBatchRequest, PoolBatchAction } from '../../model/pool-batch';
import type { OutreachPoolBatchResult } from '../../jobs/batch-counts';
import { formatPoolBatchToast, type PoolBatchToast } from '../../jobs/batch-toast';
import { resumeOutreachPoolBatch, runOutreachPoolBatch } from '../../jobs/pool-batch';
import { showOutreachToast } from '../../outreach-toasts';
import type { WorkbenchBatchJob } from '../model/batch-jobs';
import { groupSelectedMembersByAgent } from '../model/counts';
import { poolMemberKey } from '../model/member-key';
import { busyKey } from './busy-key';

/** One batch request; covers the companies of one assistant. */
export interface BatchPart {
  agentId: number;
  /** The verb used in the progress and result texts. */
  label: string;
  request: OutreachPoolBatchRequest;
}

/** Companies left out because something has changed since the confirmation. */
interface Skipped {
  count: number;
  reason: string;
}

/** State of the running batch, if any. */
export interface BatchRun {
  isRunning: boolean;
  busyKey: string;
  /** "批准（2/5）". */
  progress: string;
  /** Item status by company id. */
  statuses: Readonly<Partial<Record<number, string>>>;
  /** Companies completed in the last request, as `memberSelectionKey`s. */
  done: readonly string[];
  /** The request that the service is processing. */
  part: BatchPart | null;
  run: (jobs: readonly WorkbenchBatchJob[], skipped?: Skipped) => Promise<void>;
  /** Follows a batch that was running when the client was closed. Its companies must not be mailed twice. */
  resume: (part: BatchPart) => Promise<void>;
  /** Called on sign-out. The service still completes what it has accepted. */
  abort: () => void;
}
const OTHER_BATCH_RUNS = '正在处理另一批公司，请等它结束后再重试';
const LATE = '上次的请求可能还在处理，正在确认结果，请稍候';
const IDLE = { isRunning: false, busyKey: '', progress: '', statuses: {}, part: null };

interface QueuedPart extends BatchPart, Pick<WorkbenchBatchJob, 'filterUnchanged'> {
  /** Its companies were read just now and need no further check. */
  isFresh?: boolean;
}

const partsOf = (jobs: readonly WorkbenchBatchJob[]): QueuedPart[] =>
  jobs.flatMap((job) =>
    groupSelectedMembersByAgent(job.members).flatMap(({ agentId, companyIds }) => {
      const ids = [...new Set(companyIds.map(Number))].filter((id) => id > 0);
      const request: OutreachPoolBatchRequest = {
        action: job.action,
        company_basic_ids: ids,
        ...(job.reason ? { reason: job.reason } : {}),
        ...(job.companyTagIds?.length ? { company_tag_ids: job.companyTagIds } : {}),
        ...(job.resumePaused ? { resume_paused: true } : {}),
        ...(job.sendImmediately ? { send_immediately: true } : {}),
      };
      const { label, filterUnchanged } = job;
      return ids.length ? [{ agentId, label, request, ...(filterUnchanged && { filterUnchanged }) }] : [];
    }),
  );

/** Re-reads the companies and drops those that have changed since the user's confirmation. Null if they cannot be read. */
async function recheckPart({
  filterUnchanged,
  isFresh = false,
  ...part
}: QueuedPart): Promise<BatchPart | null> {
  const { company_basic_ids: ids } = part.request;
  const remaining = filterUnchanged && !isFresh ? await filterUnchanged(part.agentId, ids) : ids;
  return remaining && { ...part, request: { ...part.request, company_basic_ids: [...remaining] } };
}
const stoppedOutcome = (companies: number): Outcome => ({
  companies,
  succeeded: 0,
  isStopped: true,
  toast: { kind: 'error', message: STATE_UNKNOWN.error },
});

interface Outcome {
  companies: number;
  succeeded: number;
  /** The service is still processing it in the background. */
  isPending?: boolean;
  /** Nothing was sent because the current state could not be read. */
  isStopped?: boolean;
  toast: PoolBatchToast;
}
/**
 * Reports success only if every company succeeded; companies that were not ready or have no result count as failed.
 */
export function summarizeRuns(outcomes: readonly Outcome[]): PoolBatchToast | null {
  const last = outcomes.at(-1);
  if (!last || outcomes.length === 1) return last?.toast ?? null;
  const sum = (field: 'companies' | 'succeeded') =>
    outcomes.reduce((total, outcome) => total + outcome[field], 0);
  const [succeeded, failed] = [sum('succeeded'), sum('companies') - sum('succeeded')];
  const pending = outcomes.find(({ isPending }) => isPending);
  if (pending && succeeded)
    return { kind: 'warning', message: `完成 ${succeeded} 家，其余仍在处理或未成功，请稍后刷新查看` };
  if (pending) return pending.toast;
  if (!succeeded) return { kind: 'error', message: last.toast.message };
  return failed > 0
    ? { kind: 'warning', message: `完成 ${succeeded} 家，失败 ${failed} 家` }
    : { kind: 'success', message: `已处理 ${succeeded} 家公司` };
}

/** Names the skipped companies in the result, since a notice of their own would be replaced by it. */
export function withSkipped(toast: PoolBatchToast | null, { count, reason }: Skipped): PoolBatchToast | null {
  if (!count) return toast;
  const text = `已跳过 ${count} 家：${reason}`;
  if (!toast) return { kind: 'warning', message: text };
  return { kind: toast.kind === 'error' ? 'error' : 'warning', message: `${toast.message}；${text}` };
}

/** The service may list failures only: if the counts cover all companies, unlisted ones succeeded. */
function doneKeys(
  { agentId, request: { company_basic_ids: ids } }: BatchPart,
  { items, succeeded, failed, notReady }: OutreachPoolBatchResult,
): string[] {
  const listed = new Map(items.map((item) => [item.company_basic_id, item]));
  const isWhole = succeeded + failed + notReady >= ids.length;
  const isDone = (id: number) => {
    const item = listed.get(id);
    return item ? item.ok === true || item.item_status === 'succeeded' : isWhole;
  };
  return ids.filter(isDone).map((id) => poolMemberKey(agentId, id));
}

/** Actions that move companies into or out of a pool; the prospects' lists then reload. */
const MOVES_COMPANIES: ReadonlySet<string> = new Set(['confirm_enroll', 'human_takeover', 'return_to_sea']);

/** @param getPointsAction returns how this user gets more points, for the result message */
export function createBatchRun(getPointsAction?: () => string): StoreApi<BatchRun> {
  let abortController = new AbortController();
  return createStore<BatchRun>((set, get) => {
    /** Null: there is no such batch at the service. */
    async function runPart(
      part: BatchPart,
      runBatch: typeof resumeOutreachPoolBatch,
      signal: AbortSignal,
    ): Promise<Outcome | null> {
      const { agentId, label, request } = part;
      const ids = request.company_basic_ids;
      const updateStatuses = (statuses: [number, string][]) =>
        set((state) => ({ statuses: { ...state.statuses, ...Object.fromEntries(statuses) } }));
      set({ part });
      updateStatuses(ids.map((id) => [id, 'queued']));
      const result = await runBatch(agentId, request, {
        signal,
        onLate: () => showOutreachToast(LATE, 'info'),
        onProgress: ({ items, succeeded }) => {
          updateStatuses(items.map((item) => [item.company_basic_id, item.item_status || 'running']));
          set({ progress: `${label}（${succeeded}/${ids.length}）` });
        },
      });
      if (!result) return null;
      if (result.succeeded) set({ done: doneKeys(part, result) });
      return {
        companies: ids.length,
        succeeded: result.succeeded,
        isPending: !result.finished,
        ...(result.isStopped ? { isStopped: true } : {}),
        toast: formatPoolBatchToast(label, result, getPointsAction?.()),
      };
    }

    async function runAll(
      actions: readonly PoolBatchAction[],
      parts: readonly QueuedPart[],
      runBatch: typeof resumeOutreachPoolBatch,
      { count, reason }: Skipped = { count: 0, reason: '计划有变动' },
    ): Promise<void> {
      if (get().isRunning) return;
      let skippedCount = count;
      abortController = new AbortController();
      const { signal } = abortController;
      set({ ...IDLE, isRunning: true, busyKey: busyKey.batch(actions), progress: '批量处理中…' });
      const queue = [...parts];
      const stopped: QueuedPart[] = [];
      const outcomes: Outcome[] = [];
      // Closing the window would silently drop the requests that are not sent yet.
      const releasePage = preventPageClose();
      try {
        for (let next = queue[0]; next; next = queue[0]) {
          // Runs one assistant at a time, since each has its own mailbox and points.
          const part = await recheckPart(next);
          signal.throwIfAborted();
          queue.shift();
          if (!queue.length) releasePage();
          const asked = next.request.company_basic_ids.length;
          const remaining = part?.request.company_basic_ids.length;
          skippedCount += asked - (remaining ?? asked);
          const outcome = part ? remaining && (await runPart(part, runBatch, signal)) : stoppedOutcome(asked);
          if (!outcome) continue;
          outcomes.push(outcome);
          if (outcome.isStopped) stopped.push({ ...next, isFresh: false });
        }
        const toast = withSkipped(summarizeRuns(outcomes), { count: skippedCount, reason });
        const retry = {
          label: '重试',
          onPress() {
            if (get().isRunning) showOutreachToast(OTHER_BATCH_RUNS, 'warning', retry);
            else void runAll(actions, stopped, runBatch);
          },
        };
        if (toast) showOutreachToast(toast.message, toast.kind, stopped.length ? retry : undefined);
      } catch (error) {
        const unsentCount = queue.reduce((sum, { request }) => sum + request.company_basic_ids.length, 0);
        if (!signal.aborted)
          showOutreachToast(toUserMessage(error, { fallback: '批量操作失败' }).message, 'error');
        else if (unsentCount) showOutreachToast(`批量操作已中断，还有 ${unsentCount} 家未处理`, 'warning');
      } finally {
        releasePage();
        set(IDLE);
        emitCrossPlatformEvent(OUTREACH_POOL_REFRESH_EVENT, {});
        if (actions.some((action) => MOVES_COMPANIES.has(action)))
          emitCrossPlatformEvent('customer:refreshCompanies');
      }
    }

    return {
      ...IDLE,
      done: [],
      abort: () => abortController.abort(),
      run: async (jobs, skipped) => {
        const actions = jobs.map(({ action }) => action);
        const [first, ...others] = partsOf(jobs);
        if (first)
          await runAll(actions, [{ ...first, isFresh: true }, ...others], runOutreachPoolBatch, skipped);
      },
      resume: (part) => runAll([part.request.action], [part], resumeOutreachPoolBatch),
    };
  });
}
