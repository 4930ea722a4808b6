import type { StoreApi } from 'zustand';
import { copyAgent as sendCopy, deleteAgent, listAgents, updateAgent } from '@/agents/calls/agents';
import { OUTREACH_AGENT } from '@/agents/model/record';
import { keepUnchanged } from '@/agents/state/keep-unchanged';
import type { AuthContextValue } from '@/core/auth';
import type { FailedResult } from '@/core/http';
import { createStoreReading } from '@/core/reading/store-reading';
import { showGlobalErrorNotice, showGlobalToast } from '@/design/theme';
import { deepPatch } from '@/platform/deep-patch';
import { emitCrossPlatformEvent } from '@/platform/events';
import { OUTREACH_POOL_REFRESH_EVENT } from '../events';
import type { OutreachAssistant } from '../model/assistant';
import type { StoredOutreachPromptSlots } from '../model/form';
import { resolveOutreachScheduleEnabled } from '../model/work-state';
import { withSwitch } from './form-values';
import type { OutreachEditor, OutreachFormValues, OutreachState } from './types';

const fetchAgents = () => listAgents<StoredOutreachPromptSlots>({ agent_type: OUTREACH_AGENT });

/** The list of assistants, and actions that do not need the form. */
export function createList(store: StoreApi<OutreachState>, auth: StoreApi<AuthContextValue>) {
  const reading = createStoreReading({
    read: fetchAgents,
    outdatedByChangeOf: () => store.getState().agents,
    show({ isLoading, failure }, answer) {
      store.setState({
        isLoadingAgents: isLoading,
        agentsFailure: failure,
        ...(answer && {
          agents: keepUnchanged(store.getState().agents, answer.data.items),
          poolTier: answer.data.poolTier,
          agentsLoaded: true,
        }),
      });
    },
  });
  /** Returns the failure, if any; the old list is then kept. */
  async function load(read: typeof reading.load): Promise<FailedResult | null> {
    if (!auth.getState().isAuthenticated) return null;
    const response = await read();
    return response.error === undefined ? null : response;
  }
  /** Shows that it loads, but no error notice. */
  const loadAgents = () => load(reading.loadAutomatically);
  /** Shows neither that it loads nor an error notice. Returns whether it succeeded. */
  async function refreshAgentsInBackground(): Promise<boolean> {
    return auth.getState().isAuthenticated && (await reading.refresh()).error === undefined;
  }
  /** Shows that it loads, and an error notice. Returns an empty list after a failure. */
  async function refreshAgents(): Promise<OutreachAssistant[]> {
    const failure = await load(reading.load);
    if (failure) showGlobalErrorNotice(failure);
    return failure ? [] : store.getState().agents;
  }
  /**
   * Adds or updates an assistant that was just created or saved, since reloading the list may fail. The work switch is
   * saved separately, so the list's value is kept.
   */
  function upsert(agent: OutreachAssistant): void {
    const merge = (current: OutreachAssistant): OutreachAssistant => {
      const enabled = resolveOutreachScheduleEnabled(current);
      const prompt_slots = deepPatch(agent.prompt_slots ?? {}, { schedule: { enabled } });
      return { ...current, ...agent, prompt_slots, schedule_enabled: enabled };
    };
    const before = store.getState().agents.find(({ id }) => id === agent.id);
    store.setState(({ agents }) => ({
      agents: agents.some(({ id }) => id === agent.id)
        ? agents.map((current) => (current.id === agent.id ? merge(current) : current))
        : [agent, ...agents],
    }));
    // Its companies display the assistant's name.
    if (before && before.name !== agent.name) emitCrossPlatformEvent('customer:refreshCompanies');
  }
  async function copyAgent(id: number): Promise<void> {
    const userId = auth.getState().authData?.userId ?? '';
    const response = await sendCopy<StoredOutreachPromptSlots>(id, OUTREACH_AGENT, userId);
    if (response.error !== undefined) {
      // The copy may exist although its response was lost.
      void loadAgents();
      return showGlobalErrorNotice(response, { fallback: '复制失败', onRetry: () => copyAgent(id) });
    }
    showGlobalToast('智能体已复制', 'success');
    upsert(response.data);
    await refreshAgents();
    emitCrossPlatformEvent(OUTREACH_POOL_REFRESH_EVENT, { agentId: response.data.id });
  }

  return {
    loadAgents,
    refreshAgentsInBackground,
    refreshAgents,
    upsert,

    async deleteAgent(id: number, onDeleted: () => void): Promise<void> {
      const response = await deleteAgent(id);
      if (response.error !== undefined) return showGlobalErrorNotice(response, { fallback: '删除失败' });
      showGlobalToast('智能体已删除', 'success');
      // Removed at once, since reloading the list may fail.
      store.setState(({ agents }) => ({ agents: agents.filter((agent) => agent.id !== id) }));
      emitCrossPlatformEvent('outreach:assistantDeleted', { agentId: id });
      onDeleted();
      await refreshAgents();
      emitCrossPlatformEvent(OUTREACH_POOL_REFRESH_EVENT, { agentId: id });
      // Its companies are available to other assistants now.
      emitCrossPlatformEvent('customer:refreshCompanies');
    },

    copyAgent,

    async setAgentScheduleEnabled(id: number, enabled: boolean): Promise<boolean> {
      const { agents, editor } = store.getState();
      if (editor?.recordId !== id && !agents.some((agent) => agent.id === id)) {
        showGlobalToast('未找到助手', 'error');
        return false;
      }
      const response = await updateAgent<StoredOutreachPromptSlots>(id, {
        prompt_slots: { schedule: { enabled } },
      });
      if (response.error !== undefined) {
        showGlobalErrorNotice(response, { fallback: '操作失败，请稍后重试' });
        return false;
      }
      // The response may lack the switch.
      const agent = {
        ...response.data,
        prompt_slots: deepPatch(response.data.prompt_slots ?? {}, { schedule: { enabled } }),
        schedule_enabled: enabled,
      };
      const change = (values: OutreachFormValues) => ({ ...values, form: withSwitch(values.form, enabled) });
      // Also in `saved`: otherwise the switch would count as an unsaved edit.
      const changeEditor = (open: OutreachEditor) => ({
        ...open,
        editingAgent: agent,
        values: change(open.values),
        saved: change(open.saved),
      });
      store.setState((now) => ({
        agents: now.agents.map((other) => (other.id === id ? { ...other, ...agent } : other)),
        editor: now.editor?.recordId === id ? changeEditor(now.editor) : now.editor,
      }));
      showGlobalToast(enabled ? '已恢复工作' : '已暂停工作', 'success');
      emitCrossPlatformEvent(OUTREACH_POOL_REFRESH_EVENT, { agentId: id });
      return true;
    },
  };
}
