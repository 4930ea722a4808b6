import { replaceEqualDeep } from '@tanstack/query-core';
import type { StoreApi } from 'zustand';
import type { AuthContextValue } from '@/core/auth';
import type { ApiResult } from '@/core/http';
import { showGlobalErrorNotice, showGlobalToast } from '@/design/theme';
import { getKnowledgeBaseOverview } from '@/knowledge-base/api/client';
import type { NavigationContextValue } from '@/navigation/navigation-context';
import { latestRun } from '@/platform/latest-run';
import { deleteAgent, ensureDemoAcquisitionAgent, listAgents } from '../calls/agents';
import { copyOnce } from '../calls/create-once';
import { ACQUISITION_AGENT, type AcquisitionAgent, type AgentPromptSlots } from '../model/record';
import { chatOfAgent } from '../model/run-chat';
import type { AgentState } from './types';

/** Whoever has a knowledge base but no agent gets an example, once, however many lists ask for it. */
let demo: Promise<boolean> | null = null;
async function makeDemo(): Promise<boolean> {
  const overview = await getKnowledgeBaseOverview();
  if (overview.error !== undefined || !overview.data.binding) return false;
  return (await ensureDemoAcquisitionAgent()).error === undefined;
}

const read = () => listAgents<AgentPromptSlots>({ agent_type: ACQUISITION_AGENT });

export type AgentList = ReturnType<typeof createList>;

export function createList(
  store: StoreApi<AgentState>,
  auth: StoreApi<AuthContextValue>,
  navigation: StoreApi<NavigationContextValue>,
) {
  const nextLoad = latestRun();

  /** Gives what the service sent, or the failed answer; nothing when a later load has taken over. */
  async function load(): Promise<ApiResult<AcquisitionAgent[]> | null> {
    const { isAuthenticated, authData } = auth.getState();
    if (!isAuthenticated) return null;
    const isCurrent = nextLoad();
    const member = navigation.getState().selectedOrgMemberUserId;
    const isOwnView = !member || member === authData?.userId;
    // An administrator is sent those of all members, and looks at one member's beside his own.
    const shown = (agents: AcquisitionAgent[]) =>
      agents.filter(({ user_id }) => user_id === authData?.userId || user_id === member);

    store.setState({ isLoadingAgents: true });
    let answer = await read();
    if (isCurrent() && isOwnView && answer.error === undefined && !shown(answer.data.items).length) {
      store.setState({ isAutoCreatingAgent: true });
      const isMade = await (demo ??= makeDemo().finally(() => (demo = null)));
      if (isMade && isCurrent()) answer = await read();
      store.setState({ isAutoCreatingAgent: false });
    }
    if (!isCurrent()) return null;
    if (answer.error !== undefined) {
      store.setState({ isLoadingAgents: false, agentsFailure: answer });
      return answer;
    }
    const { items } = answer.data;
    // Lists are read every few seconds while something runs: who has not changed is not drawn again.
    const known = new Map(store.getState().agents.map((agent) => [agent.id, agent]));
    store.setState({
      agents: shown(items).map((agent) => replaceEqualDeep(known.get(agent.id), agent)),
      isLoadingAgents: false,
      agentsLoaded: true,
      agentsFailure: null,
    });
    return { ...answer, data: items };
  }

  /** A list that was asked for before the change does not know of it: it is asked for again. */
  function change(update: (agents: AcquisitionAgent[]) => AcquisitionAgent[]): void {
    store.setState(({ agents }) => ({ agents: update(agents) }));
    if (store.getState().isLoadingAgents) void load();
  }
  const add = (agent: AcquisitionAgent) =>
    change((agents) => [agent, ...agents.filter(({ id }) => id !== agent.id)]);

  return {
    load,
    add,
    change,
    /** The next run of its agent opens another one. */
    forgetChat: (chatId: number) =>
      change((agents) =>
        agents.map((agent) =>
          chatOfAgent(agent) === chatId
            ? {
                ...agent,
                schedule_chat_id: null,
                audience_card: { ...agent.audience_card, primary_chat_id: null },
              }
            : agent,
        ),
      ),
    replace: (agent: AcquisitionAgent) =>
      change((agents) => agents.map((known) => (known.id === agent.id ? agent : known))),

    async refreshAgents({ isQuiet = false } = {}): Promise<AcquisitionAgent[]> {
      const answer = await load();
      if (answer && answer.error === undefined) return answer.data;
      if (answer && !isQuiet) showGlobalErrorNotice(answer);
      return store.getState().agents;
    },

    async copyAgent(id: number): Promise<void> {
      const userId = auth.getState().authData?.userId ?? '';
      const answer = await copyOnce<AgentPromptSlots>(id, ACQUISITION_AGENT, userId);
      if (answer.error !== undefined) return showGlobalErrorNotice(answer, { fallback: '复制失败' });
      add(answer.data);
      showGlobalToast('获客任务已复制', 'success');
    },

    async deleteAgent(
      id: number,
      { done, failed } = { done: '获客任务已删除', failed: '删除失败' },
    ): Promise<boolean> {
      const answer = await deleteAgent(id);
      if (answer.error !== undefined) {
        showGlobalErrorNotice(answer, { fallback: failed });
        return false;
      }
      change((agents) => agents.filter((agent) => agent.id !== id));
      showGlobalToast(done, 'success');
      return true;
    },
  };
}
