import type { StoreApi } from 'zustand';
import { copyAgent, deleteAgent, listAgents, updateAgent } from '@/agents/calls/agents';
import { deepPatch } from '@/agents/model/deep-patch';
import { OUTREACH_AGENT } from '@/agents/model/record';
import type { AuthContextValue } from '@/core/auth';
import type { ApiResult } from '@/core/http';
import { showGlobalErrorNotice, showGlobalToast } from '@/design/theme';
import { emitCrossPlatformEvent } from '@/platform/events';
import { latestRun } from '@/platform/latest-run';
import { OUTREACH_POOL_REFRESH_EVENT } from '../events';
import type { OutreachAssistant } from '../model/assistant';
import type { StoredOutreachPromptSlots } from '../model/form';
import type { OutreachState } from './types';

/** The list of assistants, and what is done to one without opening it. */
export function createListWork(store: StoreApi<OutreachState>, auth: StoreApi<AuthContextValue>) {
  const nextLoad = latestRun();

  /** Gives the answer when it failed; the old list then stays. */
  async function loadAgents(): Promise<ApiResult | null> {
    if (!auth.getState().isAuthenticated) return null;
    const isCurrent = nextLoad();
    store.setState({ isLoadingAgents: true });
    const answer = await listAgents<StoredOutreachPromptSlots>({ agent_type: OUTREACH_AGENT });
    if (!isCurrent()) return null;
    store.setState({ isLoadingAgents: false });
    if (answer.error !== undefined) return answer;
    store.setState({ agents: answer.data.items, poolTier: answer.data.poolTier });
    return null;
  }
  async function refreshAgents(): Promise<OutreachAssistant[]> {
    const failure = await loadAgents();
    if (failure) showGlobalErrorNotice(failure);
    return failure ? [] : store.getState().agents;
  }

  return {
    loadAgents,
    refreshAgents,

    async deleteAgent(id: number): Promise<void> {
      const answer = await deleteAgent(id);
      if (answer.error !== undefined) return showGlobalErrorNotice(answer, { fallback: '删除失败' });
      showGlobalToast('智能体已删除', 'success');
      // Gone, whatever becomes of the next reading.
      store.setState(({ agents }) => ({ agents: agents.filter((agent) => agent.id !== id) }));
      await refreshAgents();
      emitCrossPlatformEvent(OUTREACH_POOL_REFRESH_EVENT, { agentId: id });
    },

    async copyAgent(id: number): Promise<void> {
      const answer = await copyAgent(id);
      if (answer.error !== undefined) return showGlobalErrorNotice(answer, { fallback: '复制失败' });
      showGlobalToast('智能体已复制', 'success');
      await refreshAgents();
      emitCrossPlatformEvent(OUTREACH_POOL_REFRESH_EVENT, { agentId: answer.data.id });
    },

    async setAgentScheduleEnabled(id: number, enabled: boolean): Promise<boolean> {
      const change = { schedule: { enabled } };
      const answer = await updateAgent<StoredOutreachPromptSlots>(id, { prompt_slots: change });
      if (answer.error !== undefined) {
        showGlobalErrorNotice(answer, { fallback: '操作失败，请稍后重试' });
        return false;
      }
      const agent = { ...answer.data, schedule_enabled: enabled };
      store.setState(({ agents, editor }) => ({
        agents: agents.map((known) => (known.id === id ? { ...known, ...agent } : known)),
        // The switch is written at once: it never makes the form differ from what is saved.
        editor:
          editor?.editingAgentId === id
            ? {
                ...editor,
                editingAgent: agent,
                form: deepPatch(editor.form, { prompt_slots: change }),
                formSnapshot: deepPatch(editor.formSnapshot, { prompt_slots: change }),
                scheduleSettings: { ...editor.scheduleSettings, enabled },
                settingsSnapshot: { ...editor.settingsSnapshot, enabled },
              }
            : editor,
      }));
      showGlobalToast(enabled ? '已恢复工作' : '已暂停工作', 'success');
      emitCrossPlatformEvent(OUTREACH_POOL_REFRESH_EVENT, { agentId: id });
      return true;
    },
  };
}
