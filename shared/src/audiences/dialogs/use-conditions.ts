import { useCallback, useEffect, useEffectEvent, useLayoutEffect, useState } from 'react';
import { getAgent } from '@/agents/calls/agents';
import { agentToForm } from '@/agents/model/agent-form';
import type { AcquisitionAgent, AgentCreateRequest, AgentPromptSlots } from '@/agents/model/record';
import { useAllowedForm } from '@/agents/use-member-limits';
import { defineDraft } from '@/core/auth/define-draft';
import type { FormEdits } from '@/core/forms/form-edits';
import {
  discardEdits,
  editsOf,
  isEditedSince,
  prepareSave,
  showNewest,
  showSaved,
  type RecordForm,
} from '@/core/forms/record-form';
import { useRecordForm, type DialogForm } from '@/core/forms/use-record-form';
import { withoutSecrets } from '@/core/storage/without-secrets';
import { showGlobalErrorNotice } from '@/design/theme';
import { changesOf } from '@/platform/changes-of';
import { deepPatch, type DeepPartial } from '@/platform/deep-patch';
import { usePendingAction } from '@/platform/pending-action';
import { useScheduleForm, type ScheduleValues } from './use-schedule-form';

/** The form has the conditions and the schedule. Drafts on the device use these names. */
interface ConditionValues extends ScheduleValues {
  form: AgentCreateRequest;
}
/** Unsaved edits by audience. The drawer can close without asking, for example when the user opens a notification. */
export const useConditionsDraft = defineDraft<FormEdits<ConditionValues>>('conditions', (draft) =>
  draft.form || draft.timetable ? withoutSecrets(draft) : null,
);

/** A running save. If the drawer opens again meanwhile, it continues with the same form. */
interface RunningSave {
  handle: DialogForm<ConditionValues>;
  /** The form when the user pressed save. */
  sent: RecordForm<ConditionValues>;
}

/** Changes are sent by section and field, such as `icp.headcount_ranges`; the service replaces each field as a whole. */
const DEPTH = 2;

/**
 * The form state of an audience's conditions and schedule, for one opening of the drawer. Unsaved edits are stored as a draft.
 * @param onSave saves the changed conditions and returns whether that succeeded
 */
export function useConditions(
  agent: AcquisitionAgent,
  onSave: (conditions: AgentPromptSlots) => Promise<boolean>,
  isOpen: boolean,
) {
  const draft = useConditionsDraft(agent.id);
  const { pending: runningSave, run } = usePendingAction<RunningSave>(`conditions ${agent.id}`);
  /** The save that was running when the drawer opened. */
  const [continuedSave] = useState(runningSave);
  const recordForm = useRecordForm<ConditionValues>(() => {
    const values = { form: agentToForm(agent), timetable: null };
    // The draft waits in `restored` until `applyDraft` puts it into the values.
    return { values, saved: values, restored: draft.read() };
  }, continuedSave?.handle);
  const [state, handle] = recordForm;
  const applyDraft = useEffectEvent(() => {
    // The form of a continued save has its edits already.
    if (!continuedSave) showNewest(handle, { form: agentToForm(agent) });
  });
  // Before the first painting, so that the form never appears without the draft.
  useLayoutEffect(() => applyDraft(), []);
  const schedule = useScheduleForm(agent.id, recordForm, isOpen);

  const storeDraft = () => draft.save(editsOf(handle.read()) ?? {});
  const onEdited = useEffectEvent(storeDraft);
  useEffect(() => onEdited(), [state]);

  async function saveConditions(sent: RecordForm<ConditionValues>): Promise<boolean> {
    const prepared = await prepareSave(handle, sent, async () => {
      const newest = await getAgent<AgentPromptSlots>(agent.id);
      return newest.error === undefined ? { ...newest, data: { form: agentToForm(newest.data) } } : newest;
    });
    if (!prepared) return false;
    if (prepared.error !== undefined) {
      showGlobalErrorNotice(prepared, { fallback: '保存客群配置失败' });
      return false;
    }
    const { values, saved } = prepared.data;
    if (!(await onSave(changesOf(values.form.prompt_slots, saved.form.prompt_slots, DEPTH)))) return false;
    showSaved(handle, prepared.data, { form: values.form });
    // Needed even if the drawer was closed: saved edits left in the draft would later overwrite other devices' changes.
    storeDraft();
    return true;
  }
  async function saveSchedule(sent: RecordForm<ConditionValues>): Promise<boolean> {
    const response = await schedule.save({ submitted: sent });
    if (!response) return false;
    if (response.error !== undefined) {
      showGlobalErrorNotice(response, { fallback: '自动找客设置保存失败' });
      return false;
    }
    storeDraft();
    return true;
  }
  /**
   * Saves the conditions, then the schedule, which is skipped if saving the conditions has failed. Returns whether everything
   * is saved, including edits made during the save.
   */
  async function saveParts(sent: RecordForm<ConditionValues>): Promise<boolean> {
    const edits = editsOf(sent);
    if (edits?.form && !(await saveConditions(sent))) return false;
    if (edits?.timetable && !(await saveSchedule(sent))) return false;
    return !editsOf(handle.read());
  }

  const change = useCallback(
    (update: DeepPartial<AgentCreateRequest>) => {
      const { values } = handle.read();
      handle.change({ values: { ...values, form: deepPatch(values.form, update) } });
    },
    [handle],
  );
  const hasEdits = editsOf(state) !== undefined;
  const form = useAllowedForm(state.values.form);
  return {
    form,
    change,
    schedule,
    /** Whether the form differs from what is stored, also without an edit of the user. */
    hasChanges: hasEdits || form !== state.values.form,
    isSaving: runningSave !== undefined,
    /** Whether there are edits that are not being saved. */
    closingDiscardsEdits: runningSave ? isEditedSince(state, runningSave.sent) : hasEdits,
    async save(): Promise<boolean> {
      change({ prompt_slots: { run: form.prompt_slots.run } });
      const sent = handle.read();
      let isSaved = false;
      await run({ handle, sent }, async () => {
        isSaved = await saveParts(sent);
      });
      return isSaved;
    },
    /** Discards the unsent edits. Those being sent are kept in case the save fails. */
    discard() {
      discardEdits(handle, runningSave?.sent);
      // Leaving may unmount the drawer before its effects run.
      storeDraft();
    },
  };
}
