import { createStore, type StoreApi } from 'zustand';
import { toUserMessage } from '@/core/errors';
import { currentSession } from '@/core/session/current-session';
import { preventPageClose } from '@/platform/prevent-page-close';
import { emitCrossPlatformEvent } from '@/platform/events';
import { Toast } from '@/platform/toast';
import { OUTREACH_POOL_REFRESH_EVENT } from '../../events';
import type { PoolBatchAction } from '../../model/pool-batch';
import type { OutreachPoolBatchResult } from '../../jobs/batch-counts';
import { formatPoolBatchToast } from '../../jobs/batch-toast';
import { resumeOutreachPoolBatch, runOutreachPoolBatch } from '../../jobs/pool-batch';
import { showOutreachToast } from '../../outreach-toasts';
import type { WorkbenchBatchJob } from '../model/batch-jobs';
import { poolMemberKey } from '../model/member-key';
import {
  countCompanies,
  partsOf,
  withoutChanged,
  withSelected,
  type BatchPart,
  type QueuedPart,
} from './batch-parts';
import { summarizeParts, unsentOutcome, withSkipped, type PartOutcome } from './batch-summary';
import { busyKeys } from './busy-key';
import { selectedKeysOf } from './open-board';

/**
 * State of the running batch, if any. It is sent in parts, one after another: each action and assistant needs a request of its own.
 * When the user signs out, the service still completes what it has accepted.
 */
export interface BatchRun {
  isRunning: boolean;
  busyKey: string;
  /** "批准（2/5）". */
  progress: string;
  /** Item status by company id; "waiting" for companies of later parts. */
  statuses: Readonly<Partial<Record<number, string>>>;
  /** Companies that the last batch has completed, as `memberSelectionKey`s. */
  done: readonly string[];
  /** The request that the service is processing. */
  part: BatchPart | null;
  /** `skipReason`: why companies may be left out. */
  run: (jobs: readonly WorkbenchBatchJob[], skipReason?: string) => Promise<void>;
  /** Follows a batch that was running when the client was closed. Its companies must not be mailed twice. */
  resume: (part: BatchPart) => Promise<void>;
}
const OTHER_BATCH_RUNS = '正在处理另一批公司，请等它结束后再重试';
const NOTHING_SELECTED = '这些公司已不再选中，请重新选择';
/** The state between batches, in which `done` stays. */
const IDLE = { isRunning: false, busyKey: '', progress: '', statuses: {}, part: null };

interface BatchStart {
  actions: readonly PoolBatchAction[];
  parts: readonly QueuedPart[];
  /** Submits a part and waits until it ends; after a restart only waits. */
  runBatch: typeof resumeOutreachPoolBatch;
  skipReason?: string | undefined;
}
interface PartResult {
  part: QueuedPart;
  /** The number of companies left out because they have changed since the confirmation. */
  skipped: number;
  /** Null if no company was left, or the service does not know the batch. */
  outcome: PartOutcome | null;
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
  return createStore<BatchRun>((set, get, store) => {
    async function runPart(
      part: BatchPart,
      runBatch: typeof resumeOutreachPoolBatch,
      signal: AbortSignal,
      onSent: () => void,
    ): Promise<PartOutcome | null> {
      const { agentId, label, request } = part;
      const ids = request.company_basic_ids;
      const updateStatuses = (statuses: [number, string][]) =>
        set((state) => ({ statuses: { ...state.statuses, ...Object.fromEntries(statuses) } }));
      set({ part });
      updateStatuses(ids.map((id) => [id, 'queued']));
      const result = await runBatch(agentId, request, {
        signal,
        onProgress: ({ items, succeeded }) => {
          onSent();
          updateStatuses(items.map((item) => [item.company_basic_id, item.item_status || 'running']));
          set({ progress: `${label}（${succeeded}/${ids.length}）` });
        },
      });
      if (!result) return null;
      if (result.succeeded) set(({ done }) => ({ done: [...done, ...doneKeys(part, result)] }));
      return {
        companies: ids.length,
        succeeded: result.succeeded,
        isPending: !result.finished,
        canRetry: result.canRetry,
        toast: formatPoolBatchToast(label, result, getPointsAction?.()),
      };
    }

    /** Runs the parts one after another. */
    async function runParts(
      { parts, runBatch }: BatchStart,
      signal: AbortSignal,
      onSent: (part: QueuedPart) => void,
    ): Promise<PartResult[]> {
      const results: PartResult[] = [];
      for (const part of parts) {
        const latest = await withoutChanged(part);
        signal.throwIfAborted();
        const total = countCompanies(part);
        if (!latest) {
          // Without the latest records nothing is sent.
          results.push({ part, skipped: 0, outcome: unsentOutcome(total) });
          continue;
        }
        const count = countCompanies(latest);
        const outcome = count ? await runPart(latest, runBatch, signal, () => onSent(part)) : null;
        signal.throwIfAborted();
        onSent(part);
        results.push({ part, skipped: total - count, outcome });
      }
      return results;
    }

    /** Shows one notice for all parts. It offers to retry those that were not sent. */
    function showResult(start: BatchStart, results: readonly PartResult[]): void {
      const outcomes = results.flatMap(({ outcome }) => outcome ?? []);
      const skippedCount = results.reduce((sum, { skipped }) => sum + skipped, 0);
      const toast = withSkipped(summarizeParts(outcomes), skippedCount, start.skipReason ?? '');
      const retryable = results.flatMap(({ part, outcome }) => (outcome?.canRetry ? part : []));
      const retry = {
        label: '重试',
        onPress() {
          if (get().isRunning) return showOutreachToast(OTHER_BATCH_RUNS, 'warning', retry);
          // The user may have deselected companies since, or has left the board where he saw them.
          const parts = withSelected(retryable, selectedKeysOf(store));
          if (parts.length) void runAll({ ...start, parts });
          else showOutreachToast(NOTHING_SELECTED, 'info');
        },
      };
      if (toast) showOutreachToast(toast.message, toast.kind, retryable.length ? retry : undefined);
    }

    async function runAll(start: BatchStart): Promise<void> {
      if (get().isRunning) return;
      const { actions, parts, runBatch } = start;
      const { signal } = currentSession();
      const waiting = parts.flatMap(({ request }) => request.company_basic_ids.map((id) => [id, 'waiting']));
      set({
        ...IDLE,
        done: [],
        isRunning: true,
        busyKey: busyKeys.batch(actions),
        progress: '批量处理中…',
        statuses: Object.fromEntries(waiting),
      });
      // A resumed batch was sent before the restart.
      const unsent = new Set(runBatch === resumeOutreachPoolBatch ? [] : parts);
      // Closing the window would silently drop these.
      const releasePage = unsent.size ? preventPageClose() : () => {};
      const onSent = (part: QueuedPart) => {
        unsent.delete(part);
        if (!unsent.size) releasePage();
      };
      try {
        showResult(start, await runParts(start, signal, onSent));
      } catch (error) {
        const unsentCount = [...unsent].reduce((sum, part) => sum + countCompanies(part), 0);
        if (!signal.aborted)
          showOutreachToast(toUserMessage(error, { fallback: '批量操作失败' }).message, 'error');
        // `showOutreachToast` shows nothing while the user signs out.
        else if (unsentCount)
          Toast.show({
            type: 'warning',
            text1: `批量操作已中断，还有 ${unsentCount} 家未处理`,
            visibilityTime: 5000,
          });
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
      run: async (jobs, skipReason) => {
        const actions = jobs.map(({ action }) => action);
        const parts = partsOf(jobs);
        if (!parts.length) return;
        await runAll({ actions, parts, runBatch: runOutreachPoolBatch, skipReason });
      },
      resume: (part) =>
        runAll({ actions: [part.request.action], parts: [part], runBatch: resumeOutreachPoolBatch }),
    };
  });
}
