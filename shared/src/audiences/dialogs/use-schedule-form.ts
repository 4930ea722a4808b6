import { useState } from 'react';
import { getAgentSchedule } from '@/agents/calls/agents';
import type { AgentScheduleUpdate } from '@/agents/model/schedule';
import { agentScheduleToUpdateRequest } from '@/agents/model/schedule-form';
import { isAgentFormDirty } from '@/agents/model/unsaved';
import { useReading } from '@/core/reading';

/**
 * An audience's timetable, to be edited in a dialog. The first answer begins the form; what is read later changes nothing of
 * what somebody has typed. `begin` may change what the form begins with.
 */
export function useScheduleForm(
  agentId: number,
  begin: (stored: AgentScheduleUpdate) => AgentScheduleUpdate = (stored) => stored,
) {
  const { data, failure, retry } = useReading(
    ['audience timetable', agentId],
    () => getAgentSchedule(agentId),
    { forgets: true },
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
    /** What was sent is what the service has now. */
    keep: (saved: AgentScheduleUpdate) => setState((now) => now && { ...now, saved }),
  };
}
