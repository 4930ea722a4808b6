import type { StoreApi } from 'zustand';
import { getAgent, getAgentSchedule } from '../calls/agents';
import type { ApiResult } from '@/core/http';
import { showGlobalErrorNotice } from '@/design/theme';
import { isInActiveOrganization } from '@/navigation/organization-role';
import { latestRun } from '@/platform/latest-run';
import { onFirstUse } from '@/platform/on-first-use';
import { agentToCreateRequest, buildDefaultCreateRequest } from '../model/new-agent';
import type { AgentCreateRequest, AgentPromptSlots } from '../model/record';
import { agentScheduleToUpdateRequest, EMPTY_SCHEDULE_FORM } from '../model/schedule-form';
import { normalizeTargetLeadCount } from '../model/tier-limits';
import { createAudiences } from './audience';
import { keepForms, type TypedChanges } from './kept-forms';
import { createList } from './list';
import { createOpenings } from './openings';
import { createRuns, type RunStores } from './runs';
import { createSaving } from './saving';
import { createSmartFill } from './smart-fill';
import { typedOver, typedTimetable, withTyped, type StoredAgentForm } from './typed-over';
import type { AgentState, ScheduleReading } from './types';

const readSchedule = async (id: number): Promise<ScheduleReading> => {
  const answer = await getAgentSchedule(id);
  return answer.error === undefined
    ? { state: 'ready', value: agentScheduleToUpdateRequest(answer.data) }
    : { state: 'failed', failure: answer };
};

/** All that the store does, fetched when first called. */
export function createWork(store: StoreApi<AgentState>, stores: RunStores) {
  const { auth, navigation, credit } = stores;
  const nextOpening = latestRun();
  const userId = () => auth.getState().authData?.userId ?? '';
  const openings = createOpenings(store, userId);
  const list = createList(store, auth, navigation);
  /** What was typed and not saved before the last start. */
  const keptForms = onFirstUse(async () => {
    if (!userId()) throw new Error('Nobody has signed in yet');
    return keepForms(store, auth, userId());
  });
  const findTyped = (id: number): Promise<TypedChanges | undefined> =>
    keptForms()
      .then((find) => find(id))
      .catch(() => undefined);

  /** How many companies this user may look for; left alone until that is known. */
  function fitLeadCount(form: AgentCreateRequest): AgentCreateRequest {
    const { creditLoaded, memberType } = credit.getState();
    const { userInfo } = navigation.getState();
    if (!creditLoaded || !userInfo) return form;
    const { run } = form.prompt_slots;
    const target_lead_count = normalizeTargetLeadCount(
      run?.target_lead_count,
      memberType,
      isInActiveOrganization(userInfo),
    );
    return { ...form, prompt_slots: { ...form.prompt_slots, run: { ...run, target_lead_count } } };
  }

  // Whoever opens a form right after the start finds it fitted as soon as that is known.
  const fitOpenForm = () => {
    const { editor } = store.getState();
    if (!editor || editor.modalMode === 'view') return;
    const { key, createForm, saved } = editor;
    const fitted = fitLeadCount(createForm);
    if (fitted.prompt_slots.run?.target_lead_count !== createForm.prompt_slots.run?.target_lead_count)
      openings.change(key, { createForm: fitted, saved: { ...saved, form: fitLeadCount(saved.form) } });
  };
  credit.subscribe((now, before) => {
    if (now.creditLoaded !== before.creditLoaded) fitOpenForm();
  });
  navigation.subscribe((now, before) => {
    if (now.userInfo !== before.userInfo) fitOpenForm();
  });

  async function readStored(id: number, needsSchedule: boolean): Promise<ApiResult<StoredAgentForm>> {
    const [agent, schedule] = await Promise.all([getAgent<AgentPromptSlots>(id), readSchedule(id)]);
    if (agent.error !== undefined) return agent;
    if (schedule.state === 'failed' && needsSchedule) return schedule.failure;
    const form = fitLeadCount(agentToCreateRequest(agent.data));
    return { ...agent, data: { form, schedule: schedule.state === 'ready' ? schedule.value : null } };
  }
  /** Brings a form that is shown again up to date. */
  async function renew(id: number): Promise<void> {
    const { editor } = store.getState();
    if (!editor) return;
    const { key, saved } = editor;
    const stored = await readStored(id, true);
    const now = openings.find(key);
    // A form that was saved meanwhile is newer than these answers.
    if (stored.error !== undefined || !now || now.isSaving || now.saved !== saved) return;
    openings.change(key, typedOver(now, stored.data));
  }

  // The agent's chats carry its name.
  const onSaved = () => void navigation.getState().refreshConversations(false);

  return {
    openings,
    loadAgents: list.load,
    forgetChat: list.forgetChat,
    refreshAgents: list.refreshAgents,
    copyAgent: list.copyAgent,
    createAudience: createAudiences(store, list, userId),
    save: createSaving(openings, list, { userId, readStored, onSaved }),
    smartFill: createSmartFill(store, openings),
    runs: createRuns(store, list, stores),

    async deleteAgent(...[id, words]: Parameters<AgentState['deleteAgent']>): Promise<boolean> {
      const isGone = await list.deleteAgent(id, words);
      if (isGone) openings.forget(id);
      return isGone;
    },

    openCreateModal(form?: AgentCreateRequest): void {
      nextOpening();
      if (!form && openings.reopen(null)) return;
      openings.open({
        modalMode: 'create',
        editingAgentId: null,
        createForm: form ?? buildDefaultCreateRequest(),
        schedule: { state: 'ready', value: { ...EMPTY_SCHEDULE_FORM } },
      });
    },

    async editAgent(id: number): Promise<boolean> {
      const isCurrent = nextOpening();
      // The form counts how many of them run by themselves.
      if (!store.getState().agentsLoaded) void list.load();
      const typed = await findTyped(id);
      if (!isCurrent()) return false;
      if (openings.reopen(id)) {
        void renew(id);
        return true;
      }
      const [agent, schedule] = await Promise.all([getAgent<AgentPromptSlots>(id), readSchedule(id)]);
      if (!isCurrent()) return false;
      if (agent.error !== undefined) {
        showGlobalErrorNotice(agent, { fallback: '获取获客任务详情失败' });
        return false;
      }
      const isOwn = !userId() || agent.data.user_id === userId();
      openings.open(
        {
          modalMode: isOwn ? 'edit' : 'view',
          editingAgentId: id,
          createForm: fitLeadCount(agentToCreateRequest(agent.data)),
          schedule,
        },
        isOwn ? typed : undefined,
      );
      if (schedule.state === 'failed')
        showGlobalErrorNotice(schedule.failure, { fallback: '获取自动运行设置失败' });
      return true;
    },

    closeCreateModal(editor: AgentState['editor']): void {
      nextOpening();
      // As it is by now: a smart fill may have begun with the press before.
      const latest = editor && openings.find(editor.key);
      if (latest) openings.leave(latest);
    },

    async retrySchedule(editor: AgentState['editor']): Promise<void> {
      if (!editor?.editingAgentId) return;
      const { key, editingAgentId } = editor;
      const typed = typedTimetable(editor);
      openings.change(key, { schedule: { state: 'loading', typed } });
      const schedule = await readSchedule(editingAgentId);
      const form = openings.find(key)?.saved.form ?? editor.saved.form;
      openings.change(key, {
        schedule: withTyped(schedule, typed),
        saved: { form, schedule: schedule.state === 'ready' ? schedule.value : null },
      });
    },
  };
}
