import type { StoreApi } from 'zustand';
import type { AuthContextValue } from '@/core/auth';
import type { ApiResult } from '@/core/http';
import { showGlobalErrorNotice, showGlobalToast } from '@/design/theme';
import { latestRun } from '@/platform/latest-run';
import { createFormToUpdateRequest } from '../agent-update-request';
import {
  copyAgent,
  createAgent,
  deleteAgent,
  getAgent,
  getAgentSchedule,
  listAgents,
  updateAgent,
  updateAgentSchedule,
} from '../calls/agents';
import { agentToCreateRequest, buildDefaultCreateRequest, EMPTY_SCHEDULE_FORM } from '../model/new-agent';
import { ACQUISITION_AGENT, type AcquisitionAgent, type AgentPromptSlots } from '../model/record';
import type { AgentEditor, AgentState, ScheduleReading } from './types';

const readSchedule = async (id: number): Promise<ScheduleReading> => {
  const answer = await getAgentSchedule(id);
  return answer.error === undefined
    ? { state: 'ready', value: answer.data }
    : { state: 'failed', failure: answer };
};

export function createWork(store: StoreApi<AgentState>, auth: StoreApi<AuthContextValue>) {
  const [nextLoad, nextOpening] = [latestRun(), latestRun()];
  let lastKey = 0;

  /** Gives the answer when it failed; the old list then stays. */
  async function loadAgents(): Promise<ApiResult | null> {
    if (!auth.getState().isAuthenticated) return null;
    const isCurrent = nextLoad();
    store.setState({ isLoadingAgents: true });
    const answer = await listAgents<AgentPromptSlots>({ agent_type: ACQUISITION_AGENT });
    if (!isCurrent()) return null;
    store.setState({ isLoadingAgents: false });
    if (answer.error !== undefined) return answer;
    store.setState({ agents: answer.data.items });
    return null;
  }

  function open(editor: Omit<AgentEditor, 'key' | 'formSubmitAttempted'>): void {
    lastKey += 1;
    store.setState({ editor: { ...editor, key: lastKey, formSubmitAttempted: false } });
  }
  /** Changes the opening with this key, if it is still there. */
  const change = (key: number, fields: Partial<AgentEditor>) =>
    store.setState(({ editor }) => (editor?.key === key ? { editor: { ...editor, ...fields } } : {}));

  async function save(
    editor: AgentEditor | null,
    words: string,
    send: (editor: AgentEditor) => Promise<ApiResult<AcquisitionAgent>>,
  ) {
    if (!editor || store.getState().isCreating || editor.modalMode === 'view') return null;
    store.setState({ isCreating: true });
    try {
      const answer = await send(editor);
      if (answer.error !== undefined) {
        showGlobalErrorNotice(answer, { fallback: `${words}失败` });
        return null;
      }
      const agent = answer.data;
      store.setState(({ agents }) => ({ agents: [agent, ...agents.filter(({ id }) => id !== agent.id)] }));
      const { schedule } = editor;
      const saved = schedule.state === 'ready' ? await updateAgentSchedule(agent.id, schedule.value) : null;
      if (saved?.error === undefined) showGlobalToast(`${words}成功`, 'success');
      else showGlobalErrorNotice(saved, { fallback: '保存自动运行设置失败' });
      return agent.id;
    } finally {
      store.setState({ isCreating: false });
    }
  }

  return {
    loadAgents,
    async refreshAgents(): Promise<AcquisitionAgent[]> {
      const failure = await loadAgents();
      if (failure) showGlobalErrorNotice(failure);
      return failure ? [] : store.getState().agents;
    },

    async deleteAgent(id: number): Promise<void> {
      const answer = await deleteAgent(id);
      if (answer.error !== undefined) return showGlobalErrorNotice(answer, { fallback: '删除失败' });
      showGlobalToast('智能体已删除', 'success');
      store.setState(({ agents }) => ({ agents: agents.filter((agent) => agent.id !== id) }));
    },

    async copyAgent(id: number): Promise<void> {
      const answer = await copyAgent<AgentPromptSlots>(id);
      if (answer.error !== undefined) return showGlobalErrorNotice(answer, { fallback: '复制失败' });
      store.setState(({ agents }) => ({ agents: [answer.data, ...agents] }));
      showGlobalToast('智能体已复制', 'success');
    },

    openCreateModal: () =>
      open({
        modalMode: 'create',
        editingAgentId: null,
        createForm: buildDefaultCreateRequest(),
        schedule: { state: 'ready', value: { ...EMPTY_SCHEDULE_FORM } },
      }),

    async editAgent(id: number): Promise<boolean> {
      const isCurrent = nextOpening();
      const [agent, schedule] = await Promise.all([getAgent<AgentPromptSlots>(id), readSchedule(id)]);
      if (!isCurrent()) return false;
      if (agent.error !== undefined) {
        showGlobalErrorNotice(agent, { fallback: '获取智能体失败' });
        return false;
      }
      const me = auth.getState().authData?.userId;
      open({
        modalMode: !me || agent.data.user_id === me ? 'edit' : 'view',
        editingAgentId: id,
        createForm: agentToCreateRequest(agent.data),
        schedule,
      });
      if (schedule.state === 'failed')
        showGlobalErrorNotice(schedule.failure, { fallback: '获取自动运行设置失败' });
      return true;
    },

    async retrySchedule(): Promise<void> {
      const { editor } = store.getState();
      if (!editor?.editingAgentId) return;
      change(editor.key, { schedule: { state: 'loading' } });
      change(editor.key, { schedule: await readSchedule(editor.editingAgentId) });
    },

    createAgent: (editor: AgentEditor | null) =>
      save(editor, '创建', ({ createForm }) => createAgent(createForm)),
    updateAgent: (editor: AgentEditor | null) =>
      save(editor, '更新', ({ editingAgentId, createForm }) =>
        updateAgent<AgentPromptSlots>(editingAgentId ?? 0, createFormToUpdateRequest(createForm)),
      ),
  };
}
