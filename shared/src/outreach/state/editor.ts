import type { StoreApi } from 'zustand';
import { getAgent, getAgentSchedule } from '@/agents/calls/agents';
import { OUTREACH_AGENT } from '@/agents/model/record';
import type { AuthContextValue } from '@/core/auth';
import type { FailedResult } from '@/core/http';
import { showGlobalErrorNotice, showGlobalToast } from '@/design/theme';
import { deepPatch } from '@/platform/deep-patch';
import { latestRun } from '@/platform/latest-run';
import type { OutreachAssistant } from '../model/assistant';
import { buildDefaultOutreachForm, buildDefaultOutreachScheduleSettings } from '../model/default-form';
import { resolveOutreachPoolCapacity } from '../model/pool-capacity';
import { createFormSessions } from './form-sessions';
import { createSaveAction } from './save';
import type { OutreachEditor, OutreachState } from './types';
import { storedForm } from './edits';

function showFailure(response: FailedResult, fallback: string): false {
  showGlobalErrorNotice(response, { fallback });
  return false;
}

/** Opens, refreshes and saves the assistant in the form. */
export function createEditor(
  store: StoreApi<OutreachState>,
  auth: StoreApi<AuthContextValue>,
  onSaved: (agent: OutreachAssistant) => Promise<void>,
) {
  const startOpening = latestRun();
  const sessions = createFormSessions(store, auth);
  const userId = () => auth.getState().authData?.userId ?? '';

  return {
    discard: sessions.discard,
    saveForm: createSaveAction(store, sessions, userId, onSaved),

    initCreateForm(): void {
      startOpening();
      const { poolTier } = store.getState();
      const form = buildDefaultOutreachForm();
      const capacity = resolveOutreachPoolCapacity(form.prompt_slots);
      const pool_capacity = poolTier?.limit ? Math.min(capacity, poolTier.limit) : capacity;
      store.setState({ isLoadingDetail: false });
      sessions.open({
        modalMode: 'create',
        editingAgent: null,
        form: deepPatch(form, { prompt_slots: { schedule: { pool_capacity } } }),
        scheduleSettings: buildDefaultOutreachScheduleSettings(),
      });
    },

    async loadAgentForEdit(id: number): Promise<boolean> {
      const isCurrent = startOpening();
      store.setState({ isLoadingDetail: true });
      const [agent, schedule] = await Promise.all([getAgent(id), getAgentSchedule(id)]);
      const storedEdits = await sessions.findStoredEdits(id);
      if (!isCurrent()) return false;
      store.setState({ isLoadingDetail: false });
      if (agent.error !== undefined) return showFailure(agent, '获取触达智能体失败');
      if (schedule.error !== undefined) return showFailure(schedule, '获取触达执行配置失败');
      const { agent_type, user_id } = agent.data;
      if (agent_type !== OUTREACH_AGENT) {
        showGlobalToast('该智能体不是触达类型', 'error');
        return false;
      }
      const ownId = auth.getState().authData?.userId;
      const isOwn = !ownId || user_id === ownId;
      const edits = isOwn ? storedEdits : undefined;
      sessions.open(
        {
          modalMode: isOwn ? 'edit' : 'view',
          editingAgent: agent.data,
          ...storedForm(agent.data, schedule.data),
        },
        edits,
      );
      return true;
    },

    /** Reloads the assistant and keeps the user's edits on top. */
    async refreshAgent(editor: OutreachEditor | null): Promise<void> {
      const id = editor?.editingAgentId;
      if (!id) return;
      const [agent, schedule] = await Promise.all([getAgent(id), getAgentSchedule(id)]);
      if (agent.error !== undefined) return;
      const editingAgent = agent.data;
      sessions.updateForm(editor.key, () => ({ editingAgent }));
      const current = sessions.find(editor.key);
      // The form has newer values if it was saved or the assistant switched meanwhile.
      const isNewer = store.getState().isSaving || current?.formSnapshot !== editor.formSnapshot;
      if (schedule.error === undefined && !isNewer)
        sessions.receive(editor.key, storedForm(editingAgent, schedule.data));
    },
  };
}
