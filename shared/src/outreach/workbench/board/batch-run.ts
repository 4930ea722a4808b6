import { createStore, type StoreApi } from 'zustand';
import { toUserMessage } from '@/core/errors';
import { STATE_UNKNOWN } from '@/core/http/read-before';
import { holdPage } from '@/platform/hold-page';
import { emitCrossPlatformEvent } from '@/platform/events';
import { OUTREACH_POOL_REFRESH_EVENT } from '../../events';
import type { OutreachPoolBatchRequest, PoolBatchAction } from '../../model/pool-batch';
import type { OutreachPoolBatchResult } from '../../jobs/batch-counts';
import { formatPoolBatchToast, type PoolBatchToast } from '../../jobs/batch-toast';
import { resumeOutreachPoolBatch, runOutreachPoolBatch } from '../../jobs/pool-batch';
import { tellOfOutreach } from '../../tell-elsewhere';
import type { WorkbenchBatchJob } from '../model/batch-jobs';
import { groupSelectedMembersByAgent } from '../model/counts';
import { poolMemberKey } from '../model/member-key';
import { busyKey } from './busy-key';

/** One request for one assistant. */
export interface BatchPart {
  agentId: number;
  /** The verb that progress and outcome are told with. */
  label: string;
  request: OutreachPoolBatchRequest;
}

/** The batch that runs, if one does. */
export interface BatchRun {
  isRunning: boolean;
  busyKey: string;
  /** "批准（2/5）". */
  progress: string;
  /** By company. */
  statuses: Readonly<Partial<Record<number, string>>>;
  /** Those with which the last assistant's part was done, as `memberSelectionKey` has them. */
  done: readonly string[];
  /** What the service works on now. */
  part: BatchPart | null;
  run: (jobs: readonly WorkbenchBatchJob[]) => Promise<void>;
  /** Left when the client was closed: the companies in it are not to be mailed once more. */
  takeUp: (part: BatchPart) => Promise<void>;
  /** The user signs out. What the service has accepted it does all the same. */
  abort: () => void;
}
const OTHER_BATCH_RUNS = '正在处理另一批公司，请等它结束后再重试';
const AT_REST = { isRunning: false, busyKey: '', progress: '', statuses: {}, part: null };

interface WaitingPart extends BatchPart, Pick<WorkbenchBatchJob, 'stillFits'> {
  /** Its companies have just been read. */
  isFresh?: boolean;
}

const partsOf = (jobs: readonly WorkbenchBatchJob[]): WaitingPart[] =>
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
      const { label, stillFits } = job;
      return ids.length ? [{ agentId, label, request, ...(stillFits && { stillFits }) }] : [];
    }),
  );

/** The part for the companies that it still fits, and what to tell of the others. */
async function partByNow({
  stillFits,
  isFresh = false,
  ...part
}: WaitingPart): Promise<[BatchPart | null, Outcome | null]> {
  const { company_basic_ids: ids } = part.request;
  const left = stillFits && !isFresh ? await stillFits(part.agentId, ids) : ids;
  if (!left) return [null, stoppedOutcome(ids.length)];
  const gone = ids.length - left.length;
  if (!gone) return [part, null];
  return [
    left.length ? { ...part, request: { ...part.request, company_basic_ids: [...left] } } : null,
    {
      companies: gone,
      succeeded: 0,
      toast: { kind: 'warning', message: `已跳过 ${gone} 家：计划有变动` },
    },
  ];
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
  /** The service goes on with it, out of sight. */
  isOpen?: boolean;
  /** Nothing was sent, because the newest state could not be read. */
  isStopped?: boolean;
  toast: PoolBatchToast;
}
/** A success only if every company has succeeded: those that were not ready or not heard of are failures here. */
export function summarizeRuns(outcomes: readonly Outcome[]): PoolBatchToast | null {
  const last = outcomes.at(-1);
  if (!last || outcomes.length === 1) return last?.toast ?? null;
  const sum = (field: 'companies' | 'succeeded') =>
    outcomes.reduce((total, outcome) => total + outcome[field], 0);
  const [succeeded, failed] = [sum('succeeded'), sum('companies') - sum('succeeded')];
  const open = outcomes.find(({ isOpen }) => isOpen);
  if (open && succeeded)
    return { kind: 'warning', message: `完成 ${succeeded} 家，其余仍在处理或未成功，请稍后刷新查看` };
  if (open) return open.toast;
  if (!succeeded) return { kind: 'error', message: last.toast.message };
  return failed > 0
    ? { kind: 'warning', message: `完成 ${succeeded} 家，失败 ${failed} 家` }
    : { kind: 'success', message: `已处理 ${succeeded} 家公司` };
}

/** Where the counts leave nobody out, those that are not listed went well. */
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

/** They let companies join a pool or leave it, which the companies' own lists show. */
const MOVES_COMPANIES: ReadonlySet<string> = new Set(['confirm_enroll', 'human_takeover', 'return_to_sea']);

/** @param way how this user gets points */
export function createBatchRun(way?: () => string): StoreApi<BatchRun> {
  let leaving = new AbortController();
  return createStore<BatchRun>((set, get) => {
    /** Null: there is nothing to follow. */
    async function runPart(
      part: BatchPart,
      follow: typeof resumeOutreachPoolBatch,
      signal: AbortSignal,
    ): Promise<Outcome | null> {
      const { agentId, label, request } = part;
      const ids = request.company_basic_ids;
      const note = (statuses: [number, string][]) =>
        set((now) => ({ statuses: { ...now.statuses, ...Object.fromEntries(statuses) } }));
      set({ part });
      note(ids.map((id) => [id, 'queued']));
      const result = await follow(agentId, request, {
        signal,
        onProgress: ({ items, succeeded }) => {
          note(items.map((item) => [item.company_basic_id, item.item_status || 'running']));
          set({ progress: `${label}（${succeeded}/${ids.length}）` });
        },
      });
      if (!result) return null;
      if (result.succeeded) set({ done: doneKeys(part, result) });
      return {
        companies: ids.length,
        succeeded: result.succeeded,
        isOpen: !result.finished,
        ...(result.isStopped ? { isStopped: true } : {}),
        toast: formatPoolBatchToast(label, result, way?.()),
      };
    }

    async function runAll(
      actions: readonly PoolBatchAction[],
      parts: readonly WaitingPart[],
      follow: typeof resumeOutreachPoolBatch,
    ): Promise<void> {
      if (get().isRunning) return;
      leaving = new AbortController();
      const { signal } = leaving;
      set({ ...AT_REST, isRunning: true, busyKey: busyKey.batch(actions), progress: '批量处理中…' });
      const waiting = [...parts];
      const stopped: WaitingPart[] = [];
      const outcomes: Outcome[] = [];
      // What the service has not been asked for yet would end with the window, without a word.
      const letGo = holdPage();
      try {
        for (let next = waiting[0]; next; next = waiting[0]) {
          // One assistant after the other: mails and points are theirs.
          const [part, skipped] = await partByNow(next);
          signal.throwIfAborted();
          waiting.shift();
          if (!waiting.length) letGo();
          const outcome = part && (await runPart(part, follow, signal));
          const news = [skipped, outcome].filter((one) => one !== null);
          outcomes.push(...news);
          if (news.some(({ isStopped }) => isStopped)) stopped.push({ ...next, isFresh: false });
        }
        const told = summarizeRuns(outcomes);
        const retry = {
          label: '重试',
          onPress() {
            if (get().isRunning) tellOfOutreach(OTHER_BATCH_RUNS, 'warning', retry);
            else void runAll(actions, stopped, follow);
          },
        };
        if (told) tellOfOutreach(told.message, told.kind, stopped.length ? retry : undefined);
      } catch (error) {
        const missed = waiting.reduce((sum, { request }) => sum + request.company_basic_ids.length, 0);
        if (!signal.aborted)
          tellOfOutreach(toUserMessage(error, { fallback: '批量操作失败' }).message, 'error');
        else if (missed) tellOfOutreach(`批量操作已中断，还有 ${missed} 家未处理`, 'warning');
      } finally {
        letGo();
        set(AT_REST);
        emitCrossPlatformEvent(OUTREACH_POOL_REFRESH_EVENT, {});
        if (actions.some((action) => MOVES_COMPANIES.has(action)))
          emitCrossPlatformEvent('customer:refreshCompanies');
      }
    }

    return {
      ...AT_REST,
      done: [],
      abort: () => leaving.abort(),
      run: async (jobs) => {
        const actions = jobs.map(({ action }) => action);
        const [first, ...others] = partsOf(jobs);
        if (first) await runAll(actions, [{ ...first, isFresh: true }, ...others], runOutreachPoolBatch);
      },
      takeUp: (part) => runAll([part.request.action], [part], resumeOutreachPoolBatch),
    };
  });
}
