import { deepPatch } from '../model/deep-patch';
import type { AgentCreateRequest, DeepPartial } from '../model/record';
import type { AgentScheduleUpdate } from '../model/schedule';
import { changesOf } from '../model/unsaved';
import type { AgentCreateSession, ScheduleReading } from './types';

/** An agent as the service has it now. */
export interface StoredAgentForm {
  form: AgentCreateRequest;
  /** Null when it was not needed and could not be read. */
  schedule: AgentScheduleUpdate | null;
}
/** What was typed into the timetable. */
export function typedTimetable({
  schedule,
  saved,
}: Pick<AgentCreateSession, 'schedule' | 'saved'>): DeepPartial<AgentScheduleUpdate> {
  if (schedule.state !== 'ready') return schedule.typed ?? {};
  return saved.schedule ? changesOf(schedule.value, saved.schedule) : {};
}
/** Where there is no timetable to lay it over yet, it waits for one. */
export const withTyped = (
  schedule: ScheduleReading,
  typed: DeepPartial<AgentScheduleUpdate>,
): ScheduleReading =>
  schedule.state === 'ready'
    ? { ...schedule, value: deepPatch(schedule.value, typed) }
    : { ...schedule, typed };
/** Lays what was typed over the agent as other devices have left it: a save sends the whole form. */
export function typedOver(
  { createForm, schedule, saved }: Pick<AgentCreateSession, 'createForm' | 'schedule' | 'saved'>,
  stored: StoredAgentForm,
) {
  return {
    createForm: deepPatch(stored.form, changesOf(createForm, saved.form)),
    schedule: stored.schedule
      ? { state: 'ready' as const, value: deepPatch(stored.schedule, typedTimetable({ schedule, saved })) }
      : schedule,
    saved: stored,
  };
}
