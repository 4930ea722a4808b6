import type { StoreApi } from 'zustand';
import { getAgent, getAgentSchedule } from '@/agents/calls/agents';
import { deepPatch } from '@/agents/model/deep-patch';
import { OUTREACH_AGENT } from '@/agents/model/record';
import { isAgentFormDirty } from '@/agents/model/unsaved';
import type { AuthContextValue } from '@/core/auth';
import type { FailedResult } from '@/core/http';
import { showGlobalErrorNotice, showGlobalToast } from '@/design/theme';
import { latestRun } from '@/platform/latest-run';
import type { OutreachAssistant } from '../model/assistant';
import {
  agentToOutreachForm,
  buildDefaultOutreachForm,
  buildDefaultOutreachScheduleSettings,
} from '../model/default-form';
import { resolveOutreachPoolCapacity } from '../model/pool-capacity';
import { agentScheduleToOutreachSettings } from '../model/schedule-settings';
import { createOpenings } from './openings';
import { createSaving } from './saving';
import type { OutreachEditor, OutreachState } from './types';
import { layOver, typedInto } from './unsaved';

type StoredAssistant = [
  agent: Parameters<typeof agentToOutreachForm>[0],
  schedule: Parameters<typeof agentScheduleToOutreachSettings>[0],
];

/** The form of an assistant as the service has it. */
function storedForm(
  ...[agent, schedule]: StoredAssistant
): Pick<OutreachEditor, 'form' | 'scheduleSettings'> {
  const form = agentToOutreachForm(agent);
  const { enabled } = form.prompt_slots.schedule;
  return { form, scheduleSettings: { ...agentScheduleToOutreachSettings(schedule), enabled } };
}

function refuse(answer: FailedResult, fallback: string): false {
  showGlobalErrorNotice(answer, { fallback });
  return false;
}

/** The one assistant in the form: opening it and bringing it up to date. */
export function createEditorWork(
  store: StoreApi<OutreachState>,
  auth: StoreApi<AuthContextValue>,
  listSaved: (agent: OutreachAssistant) => Promise<void>,
) {
  const nextOpening = latestRun();
  const openings = createOpenings(store, auth);
  const userId = () => auth.getState().authData?.userId ?? '';

  return {
    forget: openings.forget,
    saveForm: createSaving(store, openings, userId, listSaved),

    initCreateForm(): void {
      nextOpening();
      const { poolTier } = store.getState();
      const form = buildDefaultOutreachForm();
      const capacity = resolveOutreachPoolCapacity(form.prompt_slots);
      const pool_capacity = poolTier?.limit ? Math.min(capacity, poolTier.limit) : capacity;
      store.setState({ isLoadingDetail: false });
      openings.open({
        modalMode: 'create',
        editingAgent: null,
        form: deepPatch(form, { prompt_slots: { schedule: { pool_capacity } } }),
        scheduleSettings: buildDefaultOutreachScheduleSettings(),
      });
    },

    async loadAgentForEdit(id: number): Promise<boolean> {
      const isCurrent = nextOpening();
      store.setState({ isLoadingDetail: true });
      const [agent, schedule] = await Promise.all([getAgent(id), getAgentSchedule(id)]);
      const found = await openings.findTyped(id);
      if (!isCurrent()) return false;
      store.setState({ isLoadingDetail: false });
      if (agent.error !== undefined) return refuse(agent, '获取触达智能体失败');
      if (schedule.error !== undefined) return refuse(schedule, '获取触达执行配置失败');
      const { agent_type, user_id } = agent.data;
      if (agent_type !== OUTREACH_AGENT) {
        showGlobalToast('该智能体不是触达类型', 'error');
        return false;
      }
      const me = auth.getState().authData?.userId;
      const isOwn = !me || user_id === me;
      const typed = isOwn ? found : undefined;
      openings.open(
        {
          modalMode: isOwn ? 'edit' : 'view',
          editingAgent: agent.data,
          ...storedForm(agent.data, schedule.data),
        },
        typed,
      );
      return true;
    },

    /** What was typed stays, laid over the assistant as other devices have left it. */
    async renewAgent(editor: OutreachEditor | null): Promise<void> {
      const id = editor?.editingAgentId;
      if (!id) return;
      const [agent, schedule] = await Promise.all([getAgent(id), getAgentSchedule(id)]);
      if (agent.error !== undefined) return;
      const editingAgent = agent.data;
      openings.change(editor.key, (now) => {
        const { formSnapshot: first, settingsSnapshot } = now;
        const typed = typedInto(now);
        // Saved or switched meanwhile, the form knows better than this answer.
        const isNewer = store.getState().isSaving || first !== editor.formSnapshot;
        if (schedule.error !== undefined || isNewer) return { editingAgent };
        const { form, scheduleSettings } = storedForm(editingAgent, schedule.data);
        if (!isAgentFormDirty(form, first) && !isAgentFormDirty(scheduleSettings, settingsSnapshot))
          return { editingAgent };
        return {
          editingAgent,
          form: layOver(form, typed),
          formSnapshot: form,
          scheduleSettings: deepPatch(scheduleSettings, typed.scheduleSettings),
          settingsSnapshot: scheduleSettings,
        };
      });
    },
  };
}
