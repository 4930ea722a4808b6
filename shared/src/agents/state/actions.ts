import type { StoreApi } from 'zustand';
import { getAgent, getAgentSchedule } from '../calls/agents';
import type { ApiResult } from '@/core/http';
import { showGlobalErrorNotice } from '@/design/theme';
import { isInActiveOrganization } from '@/navigation/organization-role';
import { latestRun } from '@/platform/latest-run';
import { onFirstUse } from '@/platform/on-first-use';
import { agentToCreateRequest, buildDefaultCreateRequest, withAllowedLeadCount } from '../model/agent-form';
import type { AgentCreateRequest, AgentPromptSlots } from '../model/record';
import { agentScheduleToUpdateRequest, EMPTY_SCHEDULE_FORM } from '../model/schedule-form';
import { createAudienceAction } from './audience';
import { scheduleEditsOf, type FormEdits, type FormValues } from './edits';
import { createFormSessions } from './form-sessions';
import { createList } from './list';
import { persistAgentEdits } from './persist-agent-edits';
import { createRuns } from './runs';
import type { RunStores } from './start-run';
import { createSaveAction } from './save';
import { createSmartFill } from './smart-fill';
import type { AgentState, ScheduleReading } from './types';

const loadSchedule = async (id: number): Promise<ScheduleReading> => {
  const response = await getAgentSchedule(id);
  return response.error === undefined
    ? { state: 'ready', value: agentScheduleToUpdateRequest(response.data) }
    : { state: 'failed', failure: response };
};

/** The actions of the agent store, loaded when first called. */
export function createActions(store: StoreApi<AgentState>, stores: RunStores) {
  const { auth, navigation, credit } = stores;
  const startOpening = latestRun();
  const userId = () => auth.getState().authData?.userId ?? '';
  const sessions = createFormSessions(store, userId);
  const list = createList(store, auth, navigation);
  /** Unsaved edits stored on the device. */
  const storedEdits = onFirstUse(async () => {
    if (!userId()) throw new Error('No user is signed in');
    return persistAgentEdits(store, auth, userId());
  });
  const findStoredEdits = (id: number): Promise<FormEdits | undefined> =>
    storedEdits()
      .then((find) => find(id))
      .catch(() => undefined);

  /** Limits the number of companies per run once the membership is known. */
  function limitLeadCount(form: AgentCreateRequest): AgentCreateRequest {
    const { creditLoaded, memberType } = credit.getState();
    const { userInfo } = navigation.getState();
    if (!creditLoaded || !userInfo) return form;
    return withAllowedLeadCount(form, memberType, isInActiveOrganization(userInfo));
  }

  // A form opened right after the start is limited as soon as the membership is known.
  const limitOpenForm = () => {
    const { editor } = store.getState();
    if (!editor || editor.modalMode === 'view') return;
    const { key, createForm, saved } = editor;
    const limited = limitLeadCount(createForm);
    if (limited.prompt_slots.run?.target_lead_count !== createForm.prompt_slots.run?.target_lead_count)
      sessions.change(key, { createForm: limited, saved: { ...saved, form: limitLeadCount(saved.form) } });
  };
  credit.subscribe((current, before) => {
    if (current.creditLoaded !== before.creditLoaded) limitOpenForm();
  });
  navigation.subscribe((current, before) => {
    if (current.userInfo !== before.userInfo) limitOpenForm();
  });

  async function loadStored(id: number, needsSchedule: boolean): Promise<ApiResult<FormValues>> {
    const [agent, schedule] = await Promise.all([getAgent<AgentPromptSlots>(id), loadSchedule(id)]);
    if (agent.error !== undefined) return agent;
    if (schedule.state === 'failed' && needsSchedule) return schedule.failure;
    return { ...agent, data: { createForm: limitLeadCount(agentToCreateRequest(agent.data)), schedule } };
  }
  /** Merges changes from other devices into a form that was reopened with unsaved edits. */
  async function refreshReopened(id: number): Promise<void> {
    const { editor } = store.getState();
    if (!editor) return;
    const { key, saved } = editor;
    const stored = await loadStored(id, true);
    const current = sessions.find(key);
    // A form saved meanwhile is newer than this response.
    if (stored.error !== undefined || !current || current.isSaving || current.saved !== saved) return;
    sessions.receive(key, stored.data);
  }

  // Chats are named after their agent.
  const onSaved = () => void navigation.getState().refreshConversations(false);

  return {
    sessions,
    loadAgents: list.load,
    forgetChat: list.forgetChat,
    refreshAgents: list.refreshAgents,
    copyAgent: list.copyAgent,
    createAudience: createAudienceAction(store, list, userId),
    save: createSaveAction(sessions, list, { userId, loadStored, onSaved }),
    smartFill: createSmartFill(store, sessions),
    runs: createRuns(store, list, stores),

    async deleteAgent(...[id, texts]: Parameters<AgentState['deleteAgent']>): Promise<boolean> {
      const isDeleted = await list.deleteAgent(id, texts);
      if (isDeleted) sessions.removeAgent(id);
      return isDeleted;
    },

    openCreateModal(form?: AgentCreateRequest): void {
      startOpening();
      if (!form && sessions.reopen(null)) return;
      sessions.open({
        modalMode: 'create',
        editingAgentId: null,
        createForm: form ?? buildDefaultCreateRequest(),
        schedule: { state: 'ready', value: { ...EMPTY_SCHEDULE_FORM } },
      });
    },

    async editAgent(id: number): Promise<boolean> {
      const isCurrent = startOpening();
      // The form needs the list to count agents with automatic runs.
      if (!store.getState().agentsLoaded) void list.load();
      const edits = await findStoredEdits(id);
      if (!isCurrent()) return false;
      if (sessions.reopen(id)) {
        void refreshReopened(id);
        return true;
      }
      const [agent, schedule] = await Promise.all([getAgent<AgentPromptSlots>(id), loadSchedule(id)]);
      if (!isCurrent()) return false;
      if (agent.error !== undefined) {
        showGlobalErrorNotice(agent, { fallback: '获取获客任务详情失败' });
        return false;
      }
      const isOwn = !userId() || agent.data.user_id === userId();
      sessions.open(
        {
          modalMode: isOwn ? 'edit' : 'view',
          editingAgentId: id,
          createForm: limitLeadCount(agentToCreateRequest(agent.data)),
          schedule,
        },
        isOwn ? edits : undefined,
      );
      if (schedule.state === 'failed')
        showGlobalErrorNotice(schedule.failure, { fallback: '获取自动运行设置失败' });
      return true;
    },

    closeCreateModal(editor: AgentState['editor']): void {
      startOpening();
      // Reads the current state, since a smart fill may have started just before.
      const latest = editor && sessions.find(editor.key);
      if (latest) sessions.close(latest);
    },

    async retrySchedule(editor: AgentState['editor']): Promise<void> {
      if (!editor?.editingAgentId) return;
      const { key, editingAgentId } = editor;
      const edits = scheduleEditsOf(editor);
      sessions.change(key, { schedule: { state: 'loading', ...(edits && { edits }) } });
      const schedule = await loadSchedule(editingAgentId);
      const form = sessions.find(key)?.saved.form;
      if (form) sessions.receive(key, { createForm: form, schedule });
    },
  };
}
