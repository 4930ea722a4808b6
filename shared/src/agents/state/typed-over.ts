import { deepPatch } from '../model/deep-patch';
import type { AgentCreateRequest } from '../model/record';
import type { AgentScheduleUpdate } from '../model/schedule';
import { changesOf } from '../model/unsaved';
import type { AgentCreateSession } from './types';

/** An agent as the service has it now. */
export interface StoredAgentForm {
  form: AgentCreateRequest;
  /** Null when it was not needed and could not be read. */
  schedule: AgentScheduleUpdate | null;
}
/** Lays what was typed over the agent as other devices have left it: a save sends the whole form. */
export function typedOver(
  { createForm, schedule, saved }: Pick<AgentCreateSession, 'createForm' | 'schedule' | 'saved'>,
  stored: StoredAgentForm,
) {
  const timetable =
    schedule.state === 'ready' && saved.schedule ? changesOf(schedule.value, saved.schedule) : {};
  return {
    createForm: deepPatch(stored.form, changesOf(createForm, saved.form)),
    schedule: stored.schedule
      ? { state: 'ready' as const, value: deepPatch(stored.schedule, timetable) }
      : schedule,
    saved: stored,
  };
}
