import { useEffect, useEffectEvent } from 'react';
import { getAgentSchedule, saveSchedule } from '@/agents/calls/agents';
import { normalizeSchedule, type AgentSchedule } from '@/agents/model/schedule';
import type { FormEdits } from '@/core/forms/form-edits';
import { editsOf, prepareSave, showNewest, showSaved } from '@/core/forms/record-form';
import { useRecordForm, type DialogForm } from '@/core/forms/use-record-form';
import type { ApiResult } from '@/core/http';
import { loadedData, useReading } from '@/core/reading';

export interface ScheduleValues {
  /** The schedule; null until it is loaded. Drafts on the device use this name. */
  timetable: AgentSchedule | null;
}

/**
 * The form of an audience's schedule. It opens with `edits`; later loads do not overwrite what the user has typed.
 * @param existing see `useRecordForm`
 */
export function useScheduleForm(
  agentId: number,
  edits: FormEdits<ScheduleValues> | undefined,
  isOpen = true,
  existing?: DialogForm<ScheduleValues>,
) {
  const reading = useReading(
    // A closed dialog stays mounted; without this the next one would start with its outdated data.
    isOpen ? ['audience schedule', agentId] : null,
    () => getAgentSchedule(agentId),
    { discardOnClose: true },
  );
  const { failure, retry } = reading;
  const data = loadedData(reading);
  const [state, handle] = useRecordForm<ScheduleValues>(
    () => ({ values: { timetable: null }, saved: { timetable: null }, restored: edits }),
    existing,
  );
  const { timetable: form } = state.values;
  const open = useEffectEvent((schedule: AgentSchedule) => {
    if (!form) showNewest(handle, { timetable: normalizeSchedule(schedule) });
  });
  useEffect(() => {
    if (data) open(data);
  }, [data]);
  return {
    state,
    handle,
    form,
    findEdits: () => editsOf(handle.read()),
    isLoading: !form && !failure,
    failure: form ? null : failure,
    retry,
    change: (timetable: AgentSchedule) => handle.change({ values: { timetable } }),
    /**
     * Saves the edits on top of the newest stored schedule. Returns null if the user has to look at it first.
     * @param forced values saved even if the user has not changed them
     */
    async save(
      forced: Partial<AgentSchedule> = {},
      submitted = handle.read(),
    ): Promise<ApiResult<AgentSchedule> | null> {
      const prepared = await prepareSave(handle, submitted, async () => {
        const newest = await getAgentSchedule(agentId);
        if (newest.error !== undefined) return newest;
        return { ...newest, data: { timetable: normalizeSchedule(newest.data) } };
      });
      if (!prepared || prepared.error !== undefined) return prepared;
      const { values, saved } = prepared.data;
      const timetable = { ...values.timetable!, ...forced };
      const response = await saveSchedule(agentId, timetable, saved.timetable);
      if (response.error === undefined) showSaved(handle, prepared.data, { timetable });
      return response;
    },
  };
}
