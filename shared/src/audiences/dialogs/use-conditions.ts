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
import { defineDraft } from '@/core/auth/define-draft';
import { readBefore } from '@/core/http/read-before';
import { useCreditContext } from '@/credit/store';
import { showGlobalErrorNotice } from '@/design/theme';
import { useNavigationContext } from '@/navigation/navigation-context';
import { isInActiveOrganization } from '@/navigation/organization-role';
import { useLatest } from '@/platform/use-latest';
import { buildEditableForm, conditionsToSave } from '../rules/editable-form';
import { useScheduleForm } from './use-schedule-form';

interface BegunConditions {
  form: DeepPartial<AgentCreateRequest>;
  timetable: DeepPartial<AgentScheduleUpdate>;
}
const NOTHING_BEGUN: BegunConditions = { form: {}, timetable: {} };
/** By audience: another screen can take the drawer's place without asking, as when a notification is pressed. */
export const useBegunConditions = defineDraft<BegunConditions>('conditions', (begun) =>
  Object.keys({ ...begun.form, ...begun.timetable }).length ? withoutSecrets(begun) : null,
);

/**
 * An audience's conditions and timetable as they are being changed; unsaved changes are kept.
 * @param onSave stores the conditions, and gives whether it did
 */
export function useConditions(
  agent: AcquisitionAgent,
  onSave: (conditions: AgentPromptSlots) => Promise<boolean>,
  isOpen: boolean,
) {
  const tier = useCreditContext((state) => state.memberType);
  const isMember = useNavigationContext((state) => isInActiveOrganization(state.userInfo));
  const { read, save: saveDraft, discard: discardDraft } = useBegunConditions(agent.id);
  const [left] = useState(() => read() ?? NOTHING_BEGUN);
  const [saved, setSaved] = useState(() => buildEditableForm(agent, tier, isMember));
  const [form, setForm] = useState(() => deepPatch(saved, left.form));
  const schedule = useScheduleForm(agent.id, (stored) => deepPatch(stored, left.timetable), isOpen);
  const { form: timetable, saved: savedTimetable } = schedule;
  // A closed drawer is still drawn, and a save may end there.
  const [isGivenUp, setGivenUp] = useState(false);
  useEffect(() => {
    if (isGivenUp) return;
    saveDraft({
      form: changesOf(form, saved),
      timetable: timetable && savedTimetable ? changesOf(timetable, savedTimetable) : left.timetable,
    });
  }, [saveDraft, left, form, saved, timetable, savedTimetable, isGivenUp]);

  /** What the user has changed, laid over the audience as it is stored. */
  const conditionsOver = (stored: AcquisitionAgent): AgentPromptSlots => {
    const opened = buildEditableForm(stored, tier, isMember);
    const changed = deepPatch(opened, changesOf(form, saved));
    return conditionsToSave(changed.prompt_slots, opened.prompt_slots, stored.prompt_slots);
  };
  const haveConditionsChanged = isAgentFormDirty(form.prompt_slots, saved.prompt_slots);
  const latest = useLatest({ form, timetable });

  /**
   * Conditions first: a timetable is not stored beside conditions that were refused. Gives whether everything is stored, also
   * what was typed meanwhile.
   */
  async function store(): Promise<boolean> {
    if (haveConditionsChanged) {
      // The request replaces all conditions, and another device may have changed others since.
      const newest = await readBefore(() => getAgent<AgentPromptSlots>(agent.id));
      if (newest.error !== undefined) {
        showGlobalErrorNotice(newest, { fallback: '保存客群配置失败' });
        return false;
      }
      if (!(await onSave(conditionsOver(newest.data)))) return false;
      // Also when the drawer has gone meanwhile: it would lie over what others change from now on.
      saveDraft({ ...(read() ?? NOTHING_BEGUN), form: {} });
      setSaved(form);
    }
    if (schedule.isChanged && timetable) {
      const answer = await schedule.store();
      if (answer.error !== undefined) {
        showGlobalErrorNotice(answer, { fallback: '自动找客设置保存失败' });
        return false;
      }
      saveDraft({ ...(read() ?? NOTHING_BEGUN), timetable: {} });
      schedule.keep(timetable);
    }
    return latest.current.form === form && latest.current.timetable === timetable;
  }

  return {
    form,
    change: useCallback(
      (update: DeepPartial<AgentCreateRequest>) => setForm((now) => deepPatch(now, update)),
      [],
    ),
    schedule,
    isChanged: haveConditionsChanged || schedule.isChanged,
    store,
    /** Nothing of what was changed is kept. */
    discard() {
      setGivenUp(true);
      discardDraft();
    },
  };
}
