import { useCallback, useEffect, useState } from 'react';
import { getAgent } from '@/agents/calls/agents';
import { deepPatch } from '@/agents/model/deep-patch';
import type {
  AcquisitionAgent,
  AgentCreateRequest,
  AgentPromptSlots,
  DeepPartial,
} from '@/agents/model/record';
import type { AgentScheduleUpdate } from '@/agents/model/schedule';
import { changesOf, isAgentFormDirty, withoutSecrets } from '@/agents/model/unsaved';
import { useMemberLimits } from '@/agents/use-member-limits';
import { defineDraft } from '@/core/auth/define-draft';
import { readBefore } from '@/core/http/read-before';
import { showGlobalErrorNotice } from '@/design/theme';
import { useLatest } from '@/platform/use-latest';
import { buildEditableForm, conditionsToSave } from '../rules/editable-form';
import { useScheduleForm } from './use-schedule-form';

/** Stored on the device, so fields keep their names. */
interface ConditionsDraft {
  form: DeepPartial<AgentCreateRequest>;
  /** Edits of the schedule. */
  timetable: DeepPartial<AgentScheduleUpdate>;
}
const EMPTY_DRAFT: ConditionsDraft = { form: {}, timetable: {} };
/** Unsaved edits by audience. The drawer can close without asking, for example when the user opens a notification. */
export const useConditionsDraft = defineDraft<ConditionsDraft>('conditions', (draft) =>
  Object.keys({ ...draft.form, ...draft.timetable }).length ? withoutSecrets(draft) : null,
);

/**
 * The form state of an audience's conditions and schedule. Unsaved edits are stored as a draft.
 * @param onSave saves the conditions and returns whether that succeeded
 */
export function useConditions(
  agent: AcquisitionAgent,
  onSave: (conditions: AgentPromptSlots) => Promise<boolean>,
  isOpen: boolean,
) {
  const limits = useMemberLimits();
  // The limits at the opening, so that the number of companies at saving is compared with the displayed one.
  const [{ tier, allowsAnyLeadCount }] = useState(limits);
  const { read, save: saveDraft, discard: discardDraft } = useConditionsDraft(agent.id);
  const [restored] = useState(() => read() ?? EMPTY_DRAFT);
  const [saved, setSaved] = useState(() => buildEditableForm(agent, tier, allowsAnyLeadCount));
  const [form, setForm] = useState(() => deepPatch(saved, restored.form));
  const schedule = useScheduleForm(agent.id, (stored) => deepPatch(stored, restored.timetable), isOpen);
  const { form: scheduleForm, saved: savedSchedule } = schedule;
  // A closed drawer stays mounted, and a save may end there; it must not store the draft again.
  const [isDiscarded, setDiscarded] = useState(false);
  useEffect(() => {
    if (isDiscarded) return;
    saveDraft({
      form: changesOf(form, saved),
      timetable: scheduleForm && savedSchedule ? changesOf(scheduleForm, savedSchedule) : restored.timetable,
    });
  }, [saveDraft, restored, form, saved, scheduleForm, savedSchedule, isDiscarded]);

  /** Applies the user's edits to the stored audience. */
  const mergeConditions = (stored: AcquisitionAgent): AgentPromptSlots => {
    const storedForm = buildEditableForm(stored, tier, allowsAnyLeadCount);
    const changed = deepPatch(storedForm, changesOf(form, saved));
    return conditionsToSave(changed.prompt_slots, storedForm.prompt_slots, stored.prompt_slots);
  };
  const haveConditionsChanged = isAgentFormDirty(form.prompt_slots, saved.prompt_slots);
  const latest = useLatest({ form, scheduleForm });

  /**
   * Saves the conditions, then the schedule, which is skipped if saving the conditions has failed. Returns whether everything
   * is saved, including edits made during the save.
   */
  async function save(): Promise<boolean> {
    if (haveConditionsChanged) {
      // The request replaces all conditions, and another device may have changed others since.
      const newest = await readBefore(() => getAgent<AgentPromptSlots>(agent.id));
      if (newest.error !== undefined) {
        showGlobalErrorNotice(newest, { fallback: '保存客群配置失败' });
        return false;
      }
      if (!(await onSave(mergeConditions(newest.data)))) return false;
      // Needed even if the drawer was closed: saved edits left in the draft would later overwrite other devices' changes.
      saveDraft({ ...(read() ?? EMPTY_DRAFT), form: {} });
      setSaved(form);
    }
    if (schedule.isChanged && scheduleForm) {
      const response = await schedule.save();
      if (response.error !== undefined) {
        showGlobalErrorNotice(response, { fallback: '自动找客设置保存失败' });
        return false;
      }
      saveDraft({ ...(read() ?? EMPTY_DRAFT), timetable: {} });
      schedule.markSaved(scheduleForm);
    }
    return latest.current.form === form && latest.current.scheduleForm === scheduleForm;
  }

  return {
    form,
    change: useCallback(
      (update: DeepPartial<AgentCreateRequest>) => setForm((current) => deepPatch(current, update)),
      [],
    ),
    schedule,
    isChanged: haveConditionsChanged || schedule.isChanged,
    save,
    discard() {
      setDiscarded(true);
      discardDraft();
    },
  };
}
