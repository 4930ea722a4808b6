import type { StoreApi } from 'zustand';
import { getAgent, getAgentSchedule } from '@/agents/calls/agents';
import { OUTREACH_AGENT } from '@/agents/model/record';
import type { AuthContextValue } from '@/core/auth';
import { createFormSessions } from '@/core/forms/form-sessions';
import { discardEdits, showNewest } from '@/core/forms/record-form';
import type { FailedResult } from '@/core/http';
import { belongsToAnother } from '@/core/ownership';
import { showGlobalErrorNotice, showGlobalToast } from '@/design/theme';
import { deepPatch } from '@/platform/deep-patch';
import { latestRun } from '@/platform/latest-run';
import type { OutreachAssistant } from '../model/assistant';
import { buildDefaultOutreachForm } from '../model/default-form';
import { buildDefaultOutreachScheduleSettings } from '../model/schedule-settings';
import { resolveOutreachPoolCapacity } from '../model/pool-capacity';
import { createSaveAction } from './save';
import type { OutreachEditor, OutreachFormValues, OutreachState } from './types';
import { toFormValues } from './form-values';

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
  const opening = latestRun();
  const forms = createFormSessions<OutreachFormValues, OutreachEditor>(store, auth, { kind: 'assistant' });
  const userId = () => auth.getState().authData?.userId ?? '';
  const openForm = (
    editingAgent: OutreachAssistant | null,
    values: OutreachFormValues,
    more: Pick<Partial<OutreachEditor>, 'isReadOnly' | 'restored'> = {},
  ) =>
    forms.open({
      ...forms.newSession(editingAgent?.id ?? null, values),
      editingAgent,
      formSubmitAttempted: false,
      ...more,
    });

  return {
    dropForms: forms.dropRecord,
    saveForm: createSaveAction(store, forms, userId, onSaved),

    initCreateForm(): void {
      // A pending `loadAgentForEdit` must not replace the new form.
      opening.cancel();
      store.setState({ isLoadingDetail: false });
      // A new assistant with unsaved input is continued.
      if (forms.reopen(null)) return;
      const { poolTier } = store.getState();
      const form = buildDefaultOutreachForm();
      const capacity = resolveOutreachPoolCapacity(form.prompt_slots);
      const pool_capacity = poolTier?.limit ? Math.min(capacity, poolTier.limit) : capacity;
      openForm(null, {
        form: deepPatch(form, { prompt_slots: { schedule: { pool_capacity } } }),
        scheduleSettings: buildDefaultOutreachScheduleSettings(),
        isScheduleUnsaved: false,
      });
    },

    async loadAgentForEdit(id: number): Promise<boolean> {
      const isCurrent = opening.start();
      // The previous form keeps its edits: closing the drawer while this one loads, or after a failure, must not discard them.
      forms.show(null);
      store.setState({ isLoadingDetail: true });
      const [agent, schedule] = await Promise.all([getAgent(id), getAgentSchedule(id)]);
      const storedEdits = await forms.findStoredEdits(id);
      if (!isCurrent()) return false;
      store.setState({ isLoadingDetail: false });
      if (agent.error !== undefined) return showFailure(agent, '获取触达智能体失败');
      if (schedule.error !== undefined) return showFailure(schedule, '获取触达执行配置失败');
      if (agent.data.agent_type !== OUTREACH_AGENT) {
        showGlobalToast('该智能体不是触达类型', 'error');
        return false;
      }
      const values = toFormValues(agent.data, schedule.data);
      // If the form was left with unsaved edits, they are kept on top of what is stored now.
      const reopened = forms.reopen(id);
      if (reopened) {
        forms.change(reopened.key, { editingAgent: agent.data });
        showNewest(forms.handleOf(reopened.key), values);
        return true;
      }
      const isReadOnly = belongsToAnother(agent.data, userId());
      openForm(agent.data, values, { isReadOnly, restored: isReadOnly ? undefined : storedEdits });
      return true;
    },

    /** Shows the saved values again. Edits that are being saved stay. */
    resetForm(editor: OutreachEditor | null): void {
      if (!editor) return;
      const { key, editingAgent, saved, saving } = editor;
      if (saving) return discardEdits(forms.handleOf(key), saving);
      // The new form has another key, so that "重试" in the notice of a failed save does not save the discarded edits.
      forms.drop(key);
      openForm(editingAgent, saved);
    },

    /** Reloads the assistant and keeps the user's edits on top. */
    async refreshAgent(editor: OutreachEditor | null): Promise<void> {
      const id = editor?.recordId;
      if (!id) return;
      await forms.refresh(editor, async () => {
        const [agent, schedule] = await Promise.all([getAgent(id), getAgentSchedule(id)]);
        if (agent.error !== undefined) return agent;
        forms.change(editor.key, { editingAgent: agent.data });
        return schedule.error === undefined
          ? { ...schedule, data: toFormValues(agent.data, schedule.data) }
          : schedule;
      });
    },
  };
}
