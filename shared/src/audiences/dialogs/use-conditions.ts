import { useCallback, useEffect, useEffectEvent, useLayoutEffect, useState } from 'react';
import { getAgent } from '@/agents/calls/agents';
import type { AcquisitionAgent, AgentCreateRequest, AgentPromptSlots } from '@/agents/model/record';
import { useMemberLimits } from '@/agents/use-member-limits';
import { defineDraft } from '@/core/auth/define-draft';
import { editsOf, prepareSave, showNewest, showSaved, type FormEdits } from '@/core/forms/record-form';
import { useRecordForm } from '@/core/forms/use-record-form';
import { withoutSecrets } from '@/core/storage/without-secrets';
import { showGlobalErrorNotice } from '@/design/theme';
import { changesOf } from '@/platform/changes-of';
import { deepPatch, type DeepPartial } from '@/platform/deep-patch';
import { buildEditableForm } from '../rules/editable-form';
import { useScheduleForm, type ScheduleValues } from './use-schedule-form';

interface ConditionValues {
  form: AgentCreateRequest;
}
/** Unsaved edits by audience. The drawer can close without asking, for example when the user opens a notification. */
export const useConditionsDraft = defineDraft<FormEdits<ConditionValues & ScheduleValues>>(
  'conditions',
  (draft) => (draft.form || draft.timetable ? withoutSecrets(draft) : null),
);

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
  const { read, save: saveDraft, discard: discardDraft } = useConditionsDraft(agent.id);
  const [restored] = useState(read);
  const [state, conditions] = useRecordForm<ConditionValues>(() => {
    const values = toValues(agent);
    return { values, saved: values, restored: restored?.form && { form: restored.form } };
  });
  const restore = useEffectEvent(() => void showNewest(conditions, toValues(agent)));
  // Before the first painting, which would show the stored values.
  useLayoutEffect(() => restore(), []);
  const schedule = useScheduleForm(
    agent.id,
    restored?.timetable && { timetable: restored.timetable },
    isOpen,
  );
  // Needed because the closed drawer stays mounted: a save that ends there would store the draft again.
  const [isDiscarded, setDiscarded] = useState(false);
  const findEdits = () => editsOf(conditions.read());
  const storeDraft = useEffectEvent(() => {
    if (!isDiscarded) saveDraft({ ...findEdits(), ...schedule.findEdits() });
  });
  useEffect(() => storeDraft(), [state, schedule.state]);

  async function saveConditions(): Promise<boolean> {
    const prepared = await prepareSave(conditions, conditions.read(), async () => {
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
    const draft = read();
    // Needed even if the drawer was closed: saved edits left in the draft would later overwrite other devices' changes.
    if (draft?.form) saveDraft({ ...draft, form: findEdits()?.form });
    return true;
  }

  /**
   * Saves the conditions, then the schedule, which is skipped if saving the conditions has failed. Returns whether everything
   * is saved, including edits made during the save.
   */
  async function save(): Promise<boolean> {
    if (findEdits() && !(await saveConditions())) return false;
    if (schedule.findEdits()) {
      const response = await schedule.save();
      if (!response) return false;
      if (response.error !== undefined) {
        showGlobalErrorNotice(response, { fallback: '自动找客设置保存失败' });
        return false;
      }
      const draft = read();
      if (draft?.timetable) saveDraft({ ...draft, timetable: schedule.findEdits()?.timetable });
    }
    return !findEdits() && !schedule.findEdits();
  }

  return {
    form: state.values.form,
    change: useCallback(
      (update: DeepPartial<AgentCreateRequest>) =>
        conditions.change({ values: { form: deepPatch(conditions.read().values.form, update) } }),
      [conditions],
    ),
    schedule,
    isChanged: Boolean(findEdits() ?? schedule.findEdits()),
    save,
    discard() {
      setDiscarded(true);
      discardDraft();
    },
  };
}
