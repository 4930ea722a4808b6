import { useCallback, useEffect, useEffectEvent, useLayoutEffect, useState } from 'react';
import { getAgent } from '@/agents/calls/agents';
import type { AcquisitionAgent, AgentCreateRequest, AgentPromptSlots } from '@/agents/model/record';
import type { AgentScheduleUpdate } from '@/agents/model/schedule';
import { useMemberLimits } from '@/agents/use-member-limits';
import { defineDraft } from '@/core/auth/define-draft';
import { applyEdits, type Edits } from '@/core/forms/edits';
import { readBefore } from '@/core/http/read-before';
import { withoutSecrets } from '@/core/storage/without-secrets';
import { showGlobalErrorNotice } from '@/design/theme';
import { changesOf } from '@/platform/changes-of';
import { deepPatch, type DeepPartial } from '@/platform/deep-patch';
import { buildEditableForm } from '../rules/editable-form';
import { useEditedForm } from './use-edited-form';
import { useScheduleForm } from './use-schedule-form';

/** Stored on the device, so fields keep their names. */
interface ConditionsDraft {
  form?: Edits<AgentCreateRequest> | undefined;
  /** Edits of the schedule. */
  timetable?: Edits<AgentScheduleUpdate> | undefined;
}
/** Unsaved edits by audience. The drawer can close without asking, for example when the user opens a notification. */
export const useConditionsDraft = defineDraft<ConditionsDraft>('conditions', (draft) =>
  draft.form || draft.timetable ? withoutSecrets(draft) : null,
);

/** The service merges the sections of the conditions, whose fields are sent as a whole. */
const DEPTH = 2;

/**
 * The form state of an audience's conditions and schedule. Unsaved edits are stored as a draft.
 * @param onSave saves the changed conditions and returns whether that succeeded
 */
export function useConditions(
  agent: AcquisitionAgent,
  onSave: (conditions: AgentPromptSlots) => Promise<boolean>,
  isOpen: boolean,
) {
  const limits = useMemberLimits();
  // The limits at the opening, so that the number of companies at saving is compared with the displayed one.
  const [{ tier, allowsAnyLeadCount }] = useState(limits);
  const toForm = (stored: AcquisitionAgent) => buildEditableForm(stored, tier, allowsAnyLeadCount);
  const { read, save: saveDraft, discard: discardDraft } = useConditionsDraft(agent.id);
  const [restored] = useState(read);
  const [state, conditions] = useEditedForm(() => toForm(agent));
  const restore = useEffectEvent(() => void conditions.receive(toForm(agent), restored?.form));
  // Before the first painting, which would show the stored values.
  useLayoutEffect(() => restore(), []);
  const schedule = useScheduleForm(agent.id, restored?.timetable, isOpen);
  // A closed drawer stays mounted, and a save may end there; it must not store the draft again.
  const [isDiscarded, setDiscarded] = useState(false);
  const storeDraft = useEffectEvent(() => {
    const timetable = schedule.state ? schedule.findEdits() : restored?.timetable;
    if (!isDiscarded) saveDraft({ form: conditions.findEdits(), timetable });
  });
  useEffect(() => storeDraft(), [state, schedule.state]);

  async function saveConditions(edits: Edits<AgentCreateRequest>): Promise<boolean> {
    const newest = await readBefore(() => getAgent<AgentPromptSlots>(agent.id));
    if (newest.error !== undefined) {
      showGlobalErrorNotice(newest, { fallback: '保存客群配置失败' });
      return false;
    }
    const stored = toForm(newest.data);
    if (conditions.receive(stored)) return false;
    const saved = applyEdits(stored, edits);
    if (!(await onSave(changesOf(saved.prompt_slots, stored.prompt_slots, DEPTH)))) return false;
    // Needed even if the drawer was closed: saved edits left in the draft would later overwrite other devices' changes.
    saveDraft({ ...read(), form: undefined });
    conditions.markSaved(saved);
    return true;
  }

  /**
   * Saves the conditions, then the schedule, which is skipped if saving the conditions has failed. Returns whether everything
   * is saved, including edits made during the save.
   */
  async function save(): Promise<boolean> {
    const edits = conditions.findEdits();
    if (edits && !(await saveConditions(edits))) return false;
    if (schedule.findEdits()) {
      const response = await schedule.save();
      if (!response) return false;
      if (response.error !== undefined) {
        showGlobalErrorNotice(response, { fallback: '自动找客设置保存失败' });
        return false;
      }
      saveDraft({ ...read(), timetable: undefined });
    }
    return !conditions.findEdits() && !schedule.findEdits();
  }

  return {
    form: state!.form,
    change: useCallback(
      (update: DeepPartial<AgentCreateRequest>) => conditions.change((form) => deepPatch(form, update)),
      [conditions],
    ),
    schedule,
    isChanged: Boolean(conditions.findEdits() ?? schedule.findEdits()),
    save,
    discard() {
      setDiscarded(true);
      discardDraft();
    },
  };
}
