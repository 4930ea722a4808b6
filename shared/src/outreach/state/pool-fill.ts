import type { StoreApi } from 'zustand';
import type { AuthContextValue } from '@/core/auth';
import { hasEdits } from '@/core/forms/record-form';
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

/** Searches for companies that fit a pool, one at a time per assistant. */
export function createPoolFill(store: StoreApi<OutreachState>, auth: StoreApi<AuthContextValue>) {
  /** Prevents a second search for the same assistant. Screens show `poolFillAgentIds` of the store instead. */
  const running = new Set<number>();
  /** Pending status requests, by assistant. */
  const statusChecks = new Map<number, Promise<unknown>>();
  const showAsRunning = (id: number) =>
    store.setState(({ poolFillAgentIds }) => ({ poolFillAgentIds: [...poolFillAgentIds, id] }));

  /** `run` resolves to null if no search was started. */
  async function runOnce(id: number, run: () => Promise<OutreachPoolFillResult | null>): Promise<void> {
    if (!(id > 0) || running.has(id)) return;
    running.add(id);
    const userId = auth.getState().authData?.userId;
    const result = await run().finally(() => {
      running.delete(id);
      // Only updates the list if needed, since a new array re-renders the whole board for each assistant.
      if (store.getState().poolFillAgentIds.includes(id))
        store.setState(({ poolFillAgentIds }) => ({
          poolFillAgentIds: poolFillAgentIds.filter((agentId) => agentId !== id),
        }));
    });
    // Another user may have signed in meanwhile.
    if (!result || auth.getState().authData?.userId !== userId) return;
    report(result);
    emitCrossPlatformEvent(OUTREACH_POOL_REFRESH_EVENT, { agentId: id });
  }

  return {
    fillPool: async (id: number, { saveFirst = false } = {}) => {
      const statusCheck = statusChecks.get(id);
      if (statusCheck) {
        // If it finds a running search, `followPoolFill` follows that one and no other is started.
        showAsRunning(id);
        await statusCheck;
      }
      return runOnce(id, async () => {
        showAsRunning(id);
        const { editor, saveForm } = store.getState();
        if (saveFirst && hasEdits(editor) && (await saveForm()) === null) return null;
        showGlobalToast('补池推荐已提交，正在后台生成…', 'info');
        return runPoolFill(id);
      });
    },
    followPoolFill: async (id: number) => {
      if (!(id > 0) || running.has(id) || statusChecks.has(id)) return;
      const statusCheck = getPoolFillGenerateStatus(id);
      statusChecks.set(id, statusCheck);
      const response = await statusCheck;
      statusChecks.delete(id);
      if (response.error !== undefined || response.data.status.trim() !== 'in_progress') return;
      await runOnce(id, () => {
        showAsRunning(id);
        return pollPoolFill(id);
      });
    },
  };
}
