import type { StoreApi } from 'zustand';
import { hasEdits } from '@/core/forms/record-form';
import { currentSession } from '@/core/session/current-session';
import { showGlobalToast } from '@/design/theme';
import { emitCrossPlatformEvent } from '@/platform/events';
import { getPoolFillGenerateStatus } from '../calls/batches';
import { OUTREACH_POOL_REFRESH_EVENT } from '../events';
import { pollPoolFill, runPoolFill, type OutreachPoolFillResult } from '../jobs/pool-fill';
import { showOutreachToast } from '../outreach-toasts';
import type { OutreachState } from './types';

function report({ status, error, skippedReason, recommendedCount }: OutreachPoolFillResult): void {
  if (status !== 'done') showOutreachToast(error ?? '触发补池推荐失败', 'error');
  else if (skippedReason) showOutreachToast(`补池跳过：${skippedReason}`, 'info');
  else if (recommendedCount > 0)
    showOutreachToast(`已生成补池推荐 ${recommendedCount} 家（待确认）`, 'success');
  else showOutreachToast('未写入新的补池推荐', 'info');
}

async function isSearching(id: number): Promise<boolean> {
  const response = await getPoolFillGenerateStatus(id);
  return response.error === undefined && response.data.status.trim() === 'in_progress';
}

/** Searches for companies that fit a pool, one at a time per assistant. */
export function createPoolFill(store: StoreApi<OutreachState>) {
  /** Assistants whose search has started. The store's `poolFillAgentIds` also shows those that wait for a status check. */
  const running = new Set<number>();
  /** Pending status checks; each returns whether the service is already searching. */
  const statusChecks = new Map<number, Promise<boolean>>();
  const show = (id: number) =>
    store.setState(({ poolFillAgentIds }) => ({ poolFillAgentIds: [...poolFillAgentIds, id] }));
  const hide = (id: number) =>
    store.setState(({ poolFillAgentIds }) => ({
      poolFillAgentIds: poolFillAgentIds.filter((other) => other !== id),
    }));

  /** Shows a search while it runs, then its result. Null: `search` did not start one. */
  async function follow(id: number, search: () => Promise<OutreachPoolFillResult | null>): Promise<void> {
    if (running.has(id)) return;
    const session = currentSession();
    running.add(id);
    show(id);
    const result = await search().finally(() => {
      running.delete(id);
      hide(id);
    });
    if (!result || session.hasEnded) return;
    report(result);
    emitCrossPlatformEvent(OUTREACH_POOL_REFRESH_EVENT, { agentId: id });
  }

  return {
    async fillPool(id: number, { saveFirst = false } = {}): Promise<void> {
      const statusCheck = statusChecks.get(id);
      if (statusCheck) {
        show(id);
        // If the service is already searching, `followPoolFill` shows the result and calls `hide`.
        if (await statusCheck) return;
      }
      await follow(id, async () => {
        const { editor, saveForm } = store.getState();
        if (saveFirst && hasEdits(editor) && (await saveForm()) === null) return null;
        showGlobalToast('补池推荐已提交，正在后台生成…', 'info');
        return runPoolFill(id);
      });
    },
    async followPoolFill(id: number): Promise<void> {
      if (running.has(id) || statusChecks.has(id)) return;
      const statusCheck = isSearching(id);
      statusChecks.set(id, statusCheck);
      const isFound = await statusCheck;
      statusChecks.delete(id);
      if (isFound) await follow(id, () => pollPoolFill(id));
    },
  };
}
