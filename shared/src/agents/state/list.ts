import type { StoreApi } from 'zustand';
import type { AuthContextValue } from '@/core/auth';
import type { ApiResult } from '@/core/http';
import { createStoreReading } from '@/core/reading/store-reading';
import { showGlobalErrorNotice, showGlobalToast } from '@/design/theme';
import { getKnowledgeBaseOverview } from '@/knowledge-base/api/client';
import type { NavigationContextValue } from '@/navigation/navigation-context';
import { copyAgent, deleteAgent, ensureDemoAcquisitionAgent, listAgents } from '../calls/agents';
import { createOnce } from '../calls/create-once';
import { audienceRequest, type AudienceDraft } from '../model/audience-request';
import { ACQUISITION_AGENT, type AcquisitionAgent, type AgentPromptSlots } from '../model/record';
import { chatOfAgent, withChat } from '../model/run-chat';
import { keepUnchanged } from './keep-unchanged';
import type { AgentState, CreatedAudience } from './types';

/** Creates an example agent for users who have a knowledge base but no agent. */
async function createDemo(): Promise<boolean> {
  const overview = await getKnowledgeBaseOverview();
  if (overview.error !== undefined || !overview.data.binding) return false;
  return (await ensureDemoAcquisitionAgent()).error === undefined;
}

const fetchAgents = () => listAgents<AgentPromptSlots>({ agent_type: ACQUISITION_AGENT });

export type AgentList = ReturnType<typeof createList>;

/** The functions that load and change the user's list of agents. */
export function createList(
  store: StoreApi<AgentState>,
  auth: StoreApi<AuthContextValue>,
  navigation: StoreApi<NavigationContextValue>,
) {
  const me = () => auth.getState().authData?.userId;
  const selectedMember = () => navigation.getState().selectedOrgMemberUserId;
  /** Administrators receive the agents of all members, but see only their own and the selected member's. */
  const filterVisible = (agents: readonly AcquisitionAgent[]) =>
    agents.filter(({ user_id }) => user_id === me() || user_id === selectedMember());

  /** The pending creation of the example agent, shared by concurrent loads. */
  let demo: Promise<boolean> | null = null;
  async function read(_: void, signal: AbortSignal): Promise<ApiResult<AcquisitionAgent[]>> {
    let response = await fetchAgents();
    const isEmpty = response.error === undefined && !filterVisible(response.data.items).length;
    const isOwnView = !selectedMember() || selectedMember() === me();
    if (isEmpty && isOwnView && !signal.aborted) {
      store.setState({ isAutoCreatingAgent: true });
      const isCreated = await (demo ??= createDemo().finally(() => (demo = null)));
      if (isCreated && !signal.aborted) response = await fetchAgents();
      store.setState({ isAutoCreatingAgent: false });
    }
    return response.error === undefined ? { ...response, data: response.data.items } : response;
  }
  const reading = createStoreReading({
    read,
    outdatedByChangeOf: () => store.getState().agents,
    show({ isLoading, failure }, answer) {
      store.setState({
        isLoadingAgents: isLoading,
        agentsFailure: failure,
        ...(answer && {
          agents: keepUnchanged(store.getState().agents, filterVisible(answer.data)),
          agentsLoaded: true,
        }),
      });
    },
  });
  /** Returns null for guests. */
  const loadIfSignedIn = async (load: typeof reading.load) =>
    auth.getState().isAuthenticated ? load() : null;

  const change = (update: (agents: AcquisitionAgent[]) => AcquisitionAgent[]): void =>
    store.setState(({ agents }) => ({ agents: update(agents) }));
  const add = (agent: AcquisitionAgent) =>
    change((agents) => [agent, ...agents.filter(({ id }) => id !== agent.id)]);

  return {
    load: () => loadIfSignedIn(reading.loadAutomatically),
    add,
    change,
    /** Detaches a deleted chat from its agent; the next run creates a new one. */
    forgetChat: (chatId: number) =>
      change((agents) =>
        agents.map((agent) => (chatOfAgent(agent) === chatId ? withChat(agent, null) : agent)),
      ),
    replace: (agent: AcquisitionAgent) =>
      change((agents) => agents.map((current) => (current.id === agent.id ? agent : current))),

    /**
     * Returns all agents that the service sent, so that administrators can run one that the list hides; after a failure, the
     * list's.
     */
    async refreshAgents({ isQuiet = false } = {}): Promise<AcquisitionAgent[]> {
      const response = await loadIfSignedIn(reading.load);
      if (response && response.error === undefined) return response.data;
      if (response && !isQuiet) showGlobalErrorNotice(response);
      return store.getState().agents;
    },

    async createAudience(input: AudienceDraft, form: string): Promise<CreatedAudience | null> {
      store.setState({ isCreating: true });
      const response = await createOnce(audienceRequest(input), me() ?? '', form);
      store.setState({ isCreating: false });
      if (response.error !== undefined) {
        showGlobalErrorNotice(response, { fallback: '创建失败' });
        return null;
      }
      const { agent, isNew } = response.data;
      add(agent);
      showGlobalToast('客群已创建', 'success');
      return { id: agent.id, isNew };
    },

    async copyAgent(id: number): Promise<void> {
      const response = await copyAgent<AgentPromptSlots>(id, ACQUISITION_AGENT, me() ?? '');
      if (response.error !== undefined) return showGlobalErrorNotice(response, { fallback: '复制失败' });
      add(response.data);
      showGlobalToast('获客任务已复制', 'success');
    },

    async deleteAgent(
      id: number,
      { done, failed } = { done: '获客任务已删除', failed: '删除失败' },
    ): Promise<boolean> {
      const response = await deleteAgent(id);
      if (response.error !== undefined) {
        showGlobalErrorNotice(response, { fallback: failed });
        return false;
      }
      change((agents) => agents.filter((agent) => agent.id !== id));
      showGlobalToast(done, 'success');
      return true;
    },
  };
}
