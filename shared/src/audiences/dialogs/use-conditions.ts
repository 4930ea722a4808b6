import { useCallback, useEffect, useEffectEvent, useLayoutEffect, useState } from 'react';
import { getAgent } from '@/agents/calls/agents';
import type { AcquisitionAgent, AgentForm, AgentPromptSlots } from '@/agents/model/record';
import { useMemberLimits } from '@/agents/use-member-limits';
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
import { buildEditableForm } from '../rules/editable-form';
import { useScheduleForm, type ScheduleValues } from './use-schedule-form';

interface ConditionValues {
  form: AgentForm;
}
/** Unsaved edits by audience. The drawer can close without asking, for example when the user opens a notification. */
export const useConditionsDraft = defineDraft<FormEdits<ConditionValues & ScheduleValues>>(
  'conditions',
  (draft) => (draft.form || draft.timetable ? withoutSecrets(draft) : null),
);

/** A running save. If the drawer opens again meanwhile, it continues with the same forms. */
interface RunningSave {
  conditions: DialogForm<ConditionValues>;
  schedule: DialogForm<ScheduleValues>;
  /** The forms when the user pressed save. */
  sent: { conditions: RecordForm<ConditionValues>; schedule: RecordForm<ScheduleValues> };
}

/** Changes are sent by section and field, such as `icp.countries`; the service replaces each field as a whole. */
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
  const limits = useMemberLimits();
  // Fixed at the opening: under new limits, the number of companies would seem to be changed by another device.
  const [{ tier, allowsAnyLeadCount }] = useState(limits);
  const toValues = (stored: AcquisitionAgent): ConditionValues => ({
    form: buildEditableForm(stored, tier, allowsAnyLeadCount),
  });
  const { read, save: saveDraft } = useConditionsDraft(agent.id);
  const [restored] = useState(read);
  const { pending: saving, run } = usePendingAction<RunningSave>(`conditions ${agent.id}`);
  const [existing] = useState(saving);
  const [state, conditions] = useRecordForm<ConditionValues>(() => {
    const values = toValues(agent);
    return { values, saved: values, restored: restored?.form && { form: restored.form } };
  }, existing?.conditions);
  const restore = useEffectEvent(() => {
    if (!existing) showNewest(conditions, toValues(agent));
  });
  // Before the first painting, which would show the stored values.
  useLayoutEffect(() => restore(), []);
  const schedule = useScheduleForm(
    agent.id,
    restored?.timetable && { timetable: restored.timetable },
    isOpen,
    existing?.schedule,
  );
  const findEdits = () => editsOf(conditions.read());
  const storeDraft = () => saveDraft({ ...findEdits(), ...schedule.findEdits() });
  const onEdited = useEffectEvent(storeDraft);
  useEffect(() => onEdited(), [state, schedule.state]);

  async function saveConditions(submitted: RecordForm<ConditionValues>): Promise<boolean> {
    const prepared = await prepareSave(conditions, submitted, async () => {
      const newest = await getAgent<AgentPromptSlots>(agent.id);
      return newest.error === undefined ? { ...newest, data: toValues(newest.data) } : newest;
    });
    if (!prepared) return false;
    if (prepared.error !== undefined) {
      showGlobalErrorNotice(prepared, { fallback: '保存客群配置失败' });
      return false;
    }
    const { values, saved } = prepared.data;
    if (!(await onSave(changesOf(values.form.prompt_slots, saved.form.prompt_slots, DEPTH)))) return false;
    showSaved(conditions, prepared.data, values);
    // Needed even if the drawer was closed: saved edits left in the draft would later overwrite other devices' changes.
    storeDraft();
    return true;
  }

  /**
   * Saves the conditions, then the schedule, which is skipped if saving the conditions has failed. Returns whether everything
   * is saved, including edits made during the save.
   */
  async function saveParts({ sent }: RunningSave): Promise<boolean> {
    if (editsOf(sent.conditions) && !(await saveConditions(sent.conditions))) return false;
    if (editsOf(sent.schedule)) {
      const response = await schedule.save({}, sent.schedule);
      if (!response) return false;
      if (response.error !== undefined) {
        showGlobalErrorNotice(response, { fallback: '自动找客设置保存失败' });
        return false;
      }
      storeDraft();
    }
    return !findEdits() && !schedule.findEdits();
  }

  const isChanged = Boolean(findEdits() ?? schedule.findEdits());
  return {
    form: state.values.form,
    change: useCallback(
      (update: DeepPartial<AgentForm>) =>
        conditions.change({ values: { form: deepPatch(conditions.read().values.form, update) } }),
      [conditions],
    ),
    schedule,
    isChanged,
    isSaving: saving !== undefined,
    /** Whether leaving would discard edits: the running save does not include them, or there is none. */
    hasUnsentEdits: saving
      ? isEditedSince(state, saving.sent.conditions) || isEditedSince(schedule.state, saving.sent.schedule)
      : isChanged,
    async save(): Promise<boolean> {
      const sent = { conditions: conditions.read(), schedule: schedule.handle.read() };
      const started = { conditions, schedule: schedule.handle, sent };
      let isSaved = false;
      await run(started, async () => {
        isSaved = await saveParts(started);
      });
      return isSaved;
    },
    /** Discards the unsent edits. Those being sent are kept in case the save fails. */
    discard() {
      discardEdits(conditions, saving?.sent.conditions);
      discardEdits(schedule.handle, saving?.sent.schedule);
      // Leaving may unmount the drawer before its effects run.
      storeDraft();
    },
  };
}
