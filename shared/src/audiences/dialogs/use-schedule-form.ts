import { useEffect, useEffectEvent } from 'react';
import { getAgentSchedule, saveSchedule } from '@/agents/calls/agents';
import { agentScheduleToUpdateRequest, type AgentSchedule } from '@/agents/model/schedule';
import { useAgentStore } from '@/agents/store';
import { prepareSave, showNewest, showSaved, type RecordForm } from '@/core/forms/record-form';
import type { DialogForm } from '@/core/forms/use-record-form';
import type { ApiResult } from '@/core/http';
import { loadedData, useReading } from '@/core/reading';
import { showSchedule } from '../changes';

export interface ScheduleValues {
  /** The schedule; null until it is loaded. The name must stay, since drafts on the device contain it. */
  timetable: AgentSchedule | null;
}

/** Loads and saves the schedule of a form. Only the first load fills the form; saving reads the schedule again. */
export function useScheduleForm<Values extends ScheduleValues>(
  agentId: number,
  [state, handle]: readonly [RecordForm<Values>, DialogForm<Values>],
  isOpen = true,
) {
  const agentStore = useAgentStore();
  const reading = useReading(
    // A closed dialog stays mounted. The null key ends its reading, so that the next opening, with a new form, reads the schedule again.
    isOpen ? ['audience schedule', agentId] : null,
    () => getAgentSchedule(agentId),
    { discardOnClose: true },
  );
  const { failure, retry } = reading;
  const loaded = loadedData(reading);
  const { timetable: schedule } = state.values;
  const toValues = (timetable: AgentSchedule) => ({ timetable }) as Partial<Values>;
  const onLoaded = useEffectEvent((stored: AgentSchedule) => {
    if (!schedule) showNewest(handle, toValues(agentScheduleToUpdateRequest(stored)));
  });
  useEffect(() => {
    if (loaded) onLoaded(loaded);
  }, [loaded]);
  return {
    /** The schedule as edited; null until it is loaded. */
    value: schedule,
    isLoading: !schedule && !failure,
    failure: schedule ? null : failure,
    retry,
    change: (edited: AgentSchedule) =>
      handle.change({ values: { ...handle.read().values, ...toValues(edited) } }),
    /**
     * Saves the edits on top of the newest stored schedule. If another device has changed the same fields, returns null without
     * saving, and a notice asks the user to look at them.
     * @param submitted the form when the user pressed save; by default as it is now
     * @param forced values that are saved even if another device has changed them, unless other fields are in conflict
     */
    async save({
      submitted = handle.read(),
      forced = {},
    }: {
      submitted?: RecordForm<Values>;
      forced?: Partial<AgentSchedule>;
    } = {}): Promise<ApiResult<AgentSchedule> | null> {
      const prepared = await prepareSave(handle, submitted, async () => {
        const newest = await getAgentSchedule(agentId);
        return newest.error === undefined
          ? { ...newest, data: toValues(agentScheduleToUpdateRequest(newest.data)) }
          : newest;
      });
      if (!prepared || prepared.error !== undefined) return prepared;
      const { timetable: stored } = prepared.data.saved;
      const edited = { ...prepared.data.values.timetable!, ...forced };
      const response = await saveSchedule(agentId, edited, stored);
      if (response.error !== undefined) return response;
      showSaved(handle, prepared.data, toValues(edited));
      showSchedule(agentStore, agentId, response.data);
      return response;
    },
  };
}
