import type { StoreApi } from 'zustand';
import { showNewest } from '@/core/forms/record-form';
import type { ApiResult } from '@/core/http';
import { belongsToAnother } from '@/core/ownership';
import { showGlobalErrorNotice } from '@/design/theme';
import { latestRun } from '@/platform/latest-run';
import { getAgent, getAgentSchedule } from '../calls/agents';
import { agentToForm, buildDefaultCreateRequest } from '../model/agent-form';
import type { AcquisitionAgent, AgentPromptSlots } from '../model/record';
import { EMPTY_SCHEDULE_FORM, agentScheduleToUpdateRequest, type AgentSchedule } from '../model/schedule';
import { createForms } from './forms';
import { createList } from './list';
import { createRuns } from './runs';
import type { RunStores } from './start-run';
import { createSaveAction } from './save';
import { createSmartFill } from './smart-fill';
import type { AgentFormValues, AgentState } from './types';

async function readSchedule(id: number): Promise<ApiResult<AgentSchedule>> {
  const response = await getAgentSchedule(id);
  return response.error === undefined
    ? { ...response, data: agentScheduleToUpdateRequest(response.data) }
    : response;
}

const readWithSchedule = (id: number) => Promise.all([getAgent<AgentPromptSlots>(id), readSchedule(id)]);

/** A schedule that could not be read is null. */
const toValues = (agent: AcquisitionAgent, schedule: ApiResult<AgentSchedule>): AgentFormValues => ({
  form: agentToForm(agent),
  schedule: schedule.error === undefined ? schedule.data : null,
});

/**
 * Reads a form's record again, to refresh or save the form. `needsSchedule` is false if the form's schedule could not be loaded: the
 * agent can be saved without it.
 */
async function loadStored(id: number, needsSchedule = true): Promise<ApiResult<AgentFormValues>> {
  const [agent, schedule] = await readWithSchedule(id);
  if (agent.error !== undefined) return agent;
  if (schedule.error !== undefined && needsSchedule) return schedule;
  return { ...agent, data: toValues(agent.data, schedule) };
}

/** The actions of the agent store, loaded when first called. */
export function createActions(store: StoreApi<AgentState>, stores: RunStores) {
  const { auth, navigation } = stores;
  /** The agent that is being loaded for its form. */
  const opening = latestRun();
  const userId = () => auth.getState().authData?.userId ?? '';
  const forms = createForms(store, auth);
  const list = createList(store, auth, navigation);

  // An agent's chats show its name.
  const onSaved = () => void navigation.getState().refreshConversations(false);

  return {
    forms,
    loadAgents: list.load,
    forgetChat: list.forgetChat,
    refreshAgents: list.refreshAgents,
    copyAgent: list.copyAgent,
    createAudience: list.createAudience,
    save: createSaveAction(forms, list, { userId, loadStored, onSaved }),
    smartFill: createSmartFill(store, forms),
    runs: createRuns(store, list, stores),

    async deleteAgent(id: number, texts?: { done: string; failed: string }): Promise<boolean> {
      const isDeleted = await list.deleteAgent(id, texts);
      if (isDeleted) forms.dropRecord(id);
      return isDeleted;
    },

    openNewForm(): void {
      opening.cancel();
      // The form of a new agent that was left with edits opens again.
      if (forms.reopen(null)) return;
      forms.open(null, { form: buildDefaultCreateRequest(), schedule: EMPTY_SCHEDULE_FORM });
    },

    async editAgent(id: number): Promise<boolean> {
      const isCurrent = opening.start();
      // The form needs the list to count agents with automatic runs.
      if (!store.getState().agentsLoaded) void list.load();
      // Also needed if the form reopens: the edits of the first form are stored only from here on.
      const storedEdits = await forms.findStoredEdits(id);
      if (!isCurrent()) return false;
      const reopened = forms.reopen(id);
      if (reopened) {
        void forms.refresh(reopened, () => loadStored(id));
        return true;
      }
      const [agent, schedule] = await readWithSchedule(id);
      if (!isCurrent()) return false;
      if (agent.error !== undefined) {
        showGlobalErrorNotice(agent, { fallback: '获取获客任务详情失败' });
        return false;
      }
      const isReadOnly = belongsToAnother(agent.data, userId());
      const restored = isReadOnly ? undefined : storedEdits;
      forms.open(id, toValues(agent.data, schedule), { isReadOnly, restored });
      // The form offers to read the schedule again.
      if (schedule.error !== undefined) showGlobalErrorNotice(schedule, { fallback: '获取自动运行设置失败' });
      return true;
    },

    closeForm(editor: AgentState['editor']): void {
      opening.cancel();
      // Reads the current state, since a smart fill may have started just before.
      const latest = editor && forms.find(editor.key);
      if (latest) forms.close(latest);
    },

    async retrySchedule(editor: AgentState['editor']): Promise<void> {
      if (!editor?.recordId) return;
      const { key, recordId } = editor;
      forms.change(key, { isScheduleLoading: true });
      const schedule = await readSchedule(recordId);
      forms.change(key, { isScheduleLoading: false });
      if (schedule.error === undefined) showNewest(forms.handleOf(key), { schedule: schedule.data });
    },
  };
}
