import { useEffect, useEffectEvent } from 'react';
import { getAgentSchedule, saveScheduleChanges } from '@/agents/calls/agents';
import type { AgentSchedule, AgentScheduleUpdate } from '@/agents/model/schedule';
import { agentScheduleToUpdateRequest } from '@/agents/model/schedule-form';
import { applyEdits, type Edits } from '@/core/forms/edits';
import type { ApiResult } from '@/core/http';
import { readBefore } from '@/core/http/read-before';
import { loadedData, useReading } from '@/core/reading';
import { useEditedForm } from './use-edited-form';

/** The form state of an audience's schedule. It opens with `initialEdits`, and later loads do not overwrite the user's. */
export function useScheduleForm(
  agentId: number,
  initialEdits: Edits<AgentScheduleUpdate> | undefined,
  isOpen = true,
) {
  const reading = useReading(
    // A closed dialog stays mounted; without this the next one would start with its outdated data.
    isOpen ? ['audience schedule', agentId] : null,
    () => getAgentSchedule(agentId),
    { discardOnClose: true },
  );
  const { failure, retry } = reading;
  const data = loadedData(reading);
  const [state, edited] = useEditedForm<AgentScheduleUpdate>(() => null);
  const open = useEffectEvent((schedule: AgentSchedule) => {
    if (!state) edited.receive(agentScheduleToUpdateRequest(schedule), initialEdits);
  });
  useEffect(() => {
    if (data) open(data);
  }, [data]);
  return {
    state,
    form: state?.form ?? null,
    findEdits: edited.findEdits,
    isLoading: !state && !failure,
    failure: state ? null : failure,
    retry,
    change: (form: AgentScheduleUpdate) => edited.change(() => form),
    /**
     * Saves the edits on top of the newest stored schedule. Returns null if the user has to look at it first.
     * @param forced values saved even if the user has not changed them
     */
    async save(forced: Partial<AgentScheduleUpdate> = {}): Promise<ApiResult<AgentSchedule> | null> {
      const edits = edited.findEdits();
      const newest = await readBefore(() => getAgentSchedule(agentId));
      if (newest.error !== undefined) return newest;
      const stored = agentScheduleToUpdateRequest(newest.data);
      if (edited.receive(stored)) return null;
      const schedule = { ...applyEdits(stored, edits), ...forced };
      const response = await saveScheduleChanges(agentId, schedule, stored);
      if (response.error === undefined) edited.markSaved(schedule);
      return response;
    },
  };
}
