import { useState } from 'react';
import { getAgentSchedule, updateAgentSchedule } from '@/agents/calls/agents';
import { deepPatch } from '@/agents/model/deep-patch';
import type { AgentSchedule, AgentScheduleUpdate } from '@/agents/model/schedule';
import { agentScheduleToUpdateRequest } from '@/agents/model/schedule-form';
import { changesOf, isAgentFormDirty } from '@/agents/model/unsaved';
import type { ApiResult } from '@/core/http';
import { readBefore } from '@/core/http/read-before';
import { useReading } from '@/core/reading';

/**
 * The form state of an audience's schedule. Later loads do not overwrite the user's edits. `initialize` can change the
 * initial values.
 */
export function useScheduleForm(
  agentId: number,
  initialize: (stored: AgentScheduleUpdate) => AgentScheduleUpdate = (stored) => stored,
  isOpen = true,
) {
  const { data, failure, retry } = useReading(
    // A closed dialog stays mounted; without this the next one would start with its outdated data.
    isOpen ? ['audience schedule', agentId] : null,
    () => getAgentSchedule(agentId),
    { discardOnClose: true },
  );
  const [state, setState] = useState<{ form: AgentScheduleUpdate; saved: AgentScheduleUpdate } | null>(null);
  if (data && !state) {
    const saved = agentScheduleToUpdateRequest(data);
    setState({ form: initialize(saved), saved });
  }
  return {
    form: state?.form ?? null,
    saved: state?.saved ?? null,
    isLoading: !state && !failure,
    failure: state ? null : failure,
    retry,
    isChanged: state !== null && isAgentFormDirty(state.form, state.saved),
    change: (form: AgentScheduleUpdate) => setState((current) => current && { ...current, form }),
    /**
     * Saves the edits on top of the newest stored schedule. The request replaces the whole schedule, and could otherwise turn
     * runs, which cost points, on again after another device has turned them off.
     * @param forced values sent even if the user has not changed them
     */
    async save(forced: Partial<AgentScheduleUpdate> = {}): Promise<ApiResult<AgentSchedule>> {
      const { form, saved } = state!;
      const newest = await readBefore(() => getAgentSchedule(agentId));
      if (newest.error !== undefined) return newest;
      const stored = agentScheduleToUpdateRequest(newest.data);
      return updateAgentSchedule(agentId, { ...deepPatch(stored, changesOf(form, saved)), ...forced });
    },
    /** Marks the given values as saved. */
    markSaved: (saved: AgentScheduleUpdate) => setState((current) => current && { ...current, saved }),
  };
}
