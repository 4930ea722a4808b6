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
 * An audience's timetable, to be edited in a dialog. The first answer begins the form; what is read later changes nothing of
 * what somebody has typed. `begin` may change what the form begins with.
 */
export function useScheduleForm(
  agentId: number,
  begin: (stored: AgentScheduleUpdate) => AgentScheduleUpdate = (stored) => stored,
  isOpen = true,
) {
  const { data, failure, retry } = useReading(
    // A closed dialog that is still drawn would hand its old answer to the next one.
    isOpen ? ['audience timetable', agentId] : null,
    () => getAgentSchedule(agentId),
    { discardOnClose: true },
  );
  const [state, setState] = useState<{ form: AgentScheduleUpdate; saved: AgentScheduleUpdate } | null>(null);
  if (data && !state) {
    const saved = agentScheduleToUpdateRequest(data);
    setState({ form: begin(saved), saved });
  }
  return {
    form: state?.form ?? null,
    saved: state?.saved ?? null,
    isLoading: !state && !failure,
    failure: state ? null : failure,
    retry,
    isChanged: state !== null && isAgentFormDirty(state.form, state.saved),
    change: (form: AgentScheduleUpdate) => setState((now) => now && { ...now, form }),
    /**
     * Stores the form. The request replaces the whole timetable: it must not switch runs, which cost points, on again after
     * another device has switched them off.
     * @param always counts as chosen, though the form may have begun with it
     */
    async store(always: Partial<AgentScheduleUpdate> = {}): Promise<ApiResult<AgentSchedule>> {
      const { form, saved } = state!;
      const newest = await readBefore(() => getAgentSchedule(agentId));
      if (newest.error !== undefined) return newest;
      const stored = agentScheduleToUpdateRequest(newest.data);
      return updateAgentSchedule(agentId, { ...deepPatch(stored, changesOf(form, saved)), ...always });
    },
    /** What was sent is what the service has now. */
    keep: (saved: AgentScheduleUpdate) => setState((now) => now && { ...now, saved }),
  };
}
