import { replaceEqualDeep } from '@tanstack/query-core';
import type { StoreApi } from 'zustand';
import { deleteAgent, getAgent, listAgents, updateAgent } from '@/agents/calls/agents';
import { copyOnce } from '@/agents/calls/create-once';
import { deepPatch } from '@/agents/model/deep-patch';
import { OUTREACH_AGENT } from '@/agents/model/record';
import type { AuthContextValue } from '@/core/auth';
import type { ApiResult } from '@/core/http';
import { resolveOutcome } from '@/core/http/lost-response';
import { showGlobalErrorNotice, showGlobalToast } from '@/design/theme';
import { emitCrossPlatformEvent } from '@/platform/events';
import { latestRun } from '@/platform/latest-run';
import { OUTREACH_POOL_REFRESH_EVENT } from '../events';
import type { OutreachAssistant } from '../model/assistant';
import type { StoredOutreachPromptSlots } from '../model/form';
import { resolveOutreachScheduleEnabled } from '../model/work-state';
import type { OutreachEditor, OutreachState } from './types';

/** The switch is written at once: it never makes the form differ from what is saved. */
function withSwitch(editor: OutreachEditor, agent: OutreachAssistant, enabled: boolean): OutreachEditor {
  const prompt_slots = { schedule: { enabled } };
  return {
    ...editor,
    editingAgent: agent,
    form: deepPatch(editor.form, { prompt_slots }),
    formSnapshot: deepPatch(editor.formSnapshot, { prompt_slots }),
    scheduleSettings: { ...editor.scheduleSettings, enabled },
    settingsSnapshot: { ...editor.settingsSnapshot, enabled },
  };
}

const read = () => listAgents<StoredOutreachPromptSlots>({ agent_type: OUTREACH_AGENT });

/** The list of assistants, and what is done to one without opening it. */
export function createListWork(store: StoreApi<OutreachState>, auth: StoreApi<AuthContextValue>) {
  const nextLoad = latestRun();
  /** A copy takes its time: another press in the meantime would make a second one. */
  const copying = new Set<number>();

  const take = ({ items, poolTier }: Pick<OutreachState, 'poolTier'> & { items: OutreachAssistant[] }) => {
    const known = new Map(store.getState().agents.map((agent) => [agent.id, agent]));
    store.setState({
      agents: items.map((agent) => replaceEqualDeep(known.get(agent.id), agent)),
      poolTier,
      isLoadingAgents: false,
      agentsLoaded: true,
      agentsFailure: null,
    });
  };

  /** Gives the answer when it failed; the old list then stays. */
  async function loadAgents(): Promise<ApiResult | null> {
    if (!auth.getState().isAuthenticated) return null;
    const isCurrent = nextLoad();
    store.setState({ isLoadingAgents: true });
    const answer = await read();
    if (!isCurrent()) return null;
    if (answer.error !== undefined) {
      store.setState({ isLoadingAgents: false, agentsFailure: answer });
      return answer;
    }
    take(answer.data);
    return null;
  }
  let renewing: Promise<void> | null = null;
  /** What others have changed meanwhile; nothing on the screen tells of the reading, nor that it failed. Callers share it. */
  const renewAgents = (): Promise<void> => (renewing ??= renew().finally(() => (renewing = null)));
  async function renew(): Promise<void> {
    if (!auth.getState().isAuthenticated || store.getState().isLoadingAgents) return;
    const isCurrent = nextLoad();
    const answer = await read();
    if (isCurrent() && answer.error === undefined) take(answer.data);
  }
  async function refreshAgents(): Promise<OutreachAssistant[]> {
    const failure = await loadAgents();
    if (failure) showGlobalErrorNotice(failure);
    return failure ? [] : store.getState().agents;
  }
  /**
   * An assistant as it has just been made or saved: reading the list anew may fail. Its switch is written apart, and known
   * better by the list.
   */
  function keep(agent: OutreachAssistant): void {
    const kept = (known: OutreachAssistant): OutreachAssistant => {
      const enabled = resolveOutreachScheduleEnabled(known);
      const prompt_slots = deepPatch(agent.prompt_slots ?? {}, { schedule: { enabled } });
      return { ...known, ...agent, prompt_slots, schedule_enabled: enabled };
    };
    const before = store.getState().agents.find(({ id }) => id === agent.id);
    store.setState(({ agents }) => ({
      agents: agents.some(({ id }) => id === agent.id)
        ? agents.map((known) => (known.id === agent.id ? kept(known) : known))
        : [agent, ...agents],
    }));
    // Its companies carry its name.
    if (before && before.name !== agent.name) emitCrossPlatformEvent('customer:refreshCompanies');
  }
  /** A list that was asked for before the change does not know of it: it is asked for again. */
  function change(update: (agents: OutreachAssistant[]) => OutreachAssistant[]): void {
    store.setState(({ agents }) => ({ agents: update(agents) }));
    if (store.getState().isLoadingAgents) void loadAgents();
    // One that is being read quietly can wait for the next look.
    else nextLoad();
  }

  async function copy(id: number): Promise<void> {
    const userId = auth.getState().authData?.userId ?? '';
    const answer = await copyOnce<StoredOutreachPromptSlots>(id, OUTREACH_AGENT, userId);
    if (answer.error !== undefined) {
      void loadAgents();
      return showGlobalErrorNotice(answer, { fallback: '复制失败', onRetry: () => copyAgent(id) });
    }
    showGlobalToast('智能体已复制', 'success');
    keep(answer.data);
    await refreshAgents();
    emitCrossPlatformEvent(OUTREACH_POOL_REFRESH_EVENT, { agentId: answer.data.id });
  }

  async function copyAgent(id: number): Promise<void> {
    if (copying.has(id)) return;
    copying.add(id);
    await copy(id).finally(() => copying.delete(id));
  }

  return {
    loadAgents,
    renewAgents,
    refreshAgents,
    keep,

    async deleteAgent(id: number, onGone: () => void): Promise<void> {
      const answer = await deleteAgent(id);
      if (answer.error !== undefined) return showGlobalErrorNotice(answer, { fallback: '删除失败' });
      showGlobalToast('智能体已删除', 'success');
      // Gone, whatever becomes of the next reading.
      store.setState(({ agents }) => ({ agents: agents.filter((agent) => agent.id !== id) }));
      emitCrossPlatformEvent('outreach:assistantDeleted', { agentId: id });
      onGone();
      await refreshAgents();
      emitCrossPlatformEvent(OUTREACH_POOL_REFRESH_EVENT, { agentId: id });
      // Its companies are free for other assistants.
      emitCrossPlatformEvent('customer:refreshCompanies');
    },

    copyAgent,

    async setAgentScheduleEnabled(id: number, enabled: boolean): Promise<boolean> {
      const { agents, editor } = store.getState();
      if (editor?.editingAgentId !== id && !agents.some((agent) => agent.id === id)) {
        showGlobalToast('未找到助手', 'error');
        return false;
      }
      // Where the answer was lost, mails may go out while the assistant shows as paused, or wait while it shows as working.
      const answer = await resolveOutcome(
        await updateAgent<StoredOutreachPromptSlots>(id, { prompt_slots: { schedule: { enabled } } }),
        () => getAgent<StoredOutreachPromptSlots>(id),
        (agent) => (resolveOutreachScheduleEnabled(agent) === enabled ? agent : undefined),
      );
      if (answer.error !== undefined) {
        showGlobalErrorNotice(answer, { fallback: '操作失败，请稍后重试' });
        return false;
      }
      const agent = {
        ...answer.data,
        prompt_slots: deepPatch(answer.data.prompt_slots ?? {}, { schedule: { enabled } }),
        schedule_enabled: enabled,
      };
      store.setState((state) =>
        state.editor?.editingAgentId === id ? { editor: withSwitch(state.editor, agent, enabled) } : {},
      );
      change((known) => known.map((other) => (other.id === id ? { ...other, ...agent } : other)));
      showGlobalToast(enabled ? '已恢复工作' : '已暂停工作', 'success');
      emitCrossPlatformEvent(OUTREACH_POOL_REFRESH_EVENT, { agentId: id });
      return true;
    },
  };
}
