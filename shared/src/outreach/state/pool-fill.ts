import type { StoreApi } from 'zustand';
import type { AuthContextValue } from '@/core/auth';
import { showGlobalToast } from '@/design/theme';
import { emitCrossPlatformEvent } from '@/platform/events';
import { getPoolFillGenerateStatus } from '../calls/batches';
import { OUTREACH_POOL_REFRESH_EVENT } from '../events';
import { pollPoolFillGenerate, runPoolFillGenerate, type OutreachPoolFillResult } from '../jobs/pool-fill';
import { tellOfOutreach } from '../tell-elsewhere';
import type { OutreachState } from './types';
import { isFormDirty } from './unsaved';

function report({ status, error, skippedReason, recommendedCount }: OutreachPoolFillResult): void {
  if (status !== 'done') tellOfOutreach(error ?? '触发补池推荐失败', 'error');
  else if (skippedReason) tellOfOutreach(`补池跳过：${skippedReason}`, 'info');
  else if (recommendedCount > 0) tellOfOutreach(`已生成补池推荐 ${recommendedCount} 家（待确认）`, 'success');
  else tellOfOutreach('未写入新的补池推荐', 'info');
}

/** The search for companies that fit into a pool: one at a time for each assistant. */
export function createPoolFillWork(store: StoreApi<OutreachState>, auth: StoreApi<AuthContextValue>) {
  const driven = new Set<number>();
  /** Assistants for which it is being asked whether a search is under way. */
  const asking = new Map<number, Promise<unknown>>();
  const show = (id: number) =>
    store.setState(({ poolFillAgentIds }) => ({ poolFillAgentIds: [...poolFillAgentIds, id] }));

  /** `run` gives nothing when there was nothing to wait for. */
  async function drive(id: number, run: () => Promise<OutreachPoolFillResult | null>): Promise<void> {
    if (!(id > 0) || driven.has(id)) return;
    driven.add(id);
    const me = auth.getState().authData?.userId;
    const result = await run().finally(() => {
      driven.delete(id);
      // Mostly nothing was under way, and a new list would have the whole board drawn again for each assistant.
      if (store.getState().poolFillAgentIds.includes(id))
        store.setState(({ poolFillAgentIds }) => ({
          poolFillAgentIds: poolFillAgentIds.filter((known) => known !== id),
        }));
    });
    // Whoever has signed in since did not ask for it.
    if (!result || auth.getState().authData?.userId !== me) return;
    report(result);
    emitCrossPlatformEvent(OUTREACH_POOL_REFRESH_EVENT, { agentId: id });
  }

  return {
    submitPoolFillGenerate: async (id: number, { saveFirst = false } = {}) => {
      const question = asking.get(id);
      if (question) {
        show(id);
        await question;
      }
      return drive(id, async () => {
        show(id);
        const { editor, saveForm } = store.getState();
        if (saveFirst && isFormDirty(editor) && (await saveForm()) === null) return null;
        showGlobalToast('补池推荐已提交，正在后台生成…', 'info');
        return runPoolFillGenerate(id);
      });
    },
    syncPoolFillGenerateStatus: async (id: number) => {
      if (!(id > 0) || driven.has(id) || asking.has(id)) return;
      const question = getPoolFillGenerateStatus(id);
      asking.set(id, question);
      const answer = await question;
      asking.delete(id);
      if (answer.error !== undefined || answer.data.status.trim() !== 'in_progress') return;
      await drive(id, () => {
        show(id);
        return pollPoolFillGenerate(id);
      });
    },
  };
}
