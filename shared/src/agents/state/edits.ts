import { deepPatch } from '../model/deep-patch';
import type { AgentCreateRequest, DeepPartial } from '../model/record';
import type { AgentScheduleUpdate } from '../model/schedule';
import { changesOf, isAgentFormDirty } from '../model/unsaved';
import type { AgentCreateSession, ScheduleReading } from './types';

/** An agent as currently stored by the service. */
export interface StoredAgentForm {
  form: AgentCreateRequest;
  /** Null when it could not be loaded and was not needed. */
  schedule: AgentScheduleUpdate | null;
}

/**
 * The user's unsaved edits only, since other values may have been changed elsewhere. Stored on the device, so the fields keep
 * their names.
 */
export interface FormEdits {
  form: DeepPartial<AgentCreateRequest>;
  schedule: DeepPartial<AgentScheduleUpdate>;
}
export function scheduleEditsOf({
  schedule,
  saved,
}: Pick<AgentCreateSession, 'schedule' | 'saved'>): DeepPartial<AgentScheduleUpdate> {
  if (schedule.state !== 'ready') return schedule.edits ?? {};
  return saved.schedule ? changesOf(schedule.value, saved.schedule) : {};
}
export const hasUnsavedChanges = ({ modalMode, createForm, schedule, saved }: AgentCreateSession): boolean =>
  modalMode !== 'view' &&
  (isAgentFormDirty(createForm, saved.form) || Object.keys(scheduleEditsOf({ schedule, saved })).length > 0);
/** Applies edits to the schedule, or stores them in it until it is loaded. */
export const applyScheduleEdits = (
  schedule: ScheduleReading,
  edits: DeepPartial<AgentScheduleUpdate>,
): ScheduleReading =>
  schedule.state === 'ready'
    ? { ...schedule, value: deepPatch(schedule.value, edits) }
    : { ...schedule, edits };
/**
 * Applies the form's edits to the newest stored agent. A save sends the whole form, so without this it would revert changes
 * from other devices.
 */
export function rebaseEdits(
  { createForm, schedule, saved }: Pick<AgentCreateSession, 'createForm' | 'schedule' | 'saved'>,
  stored: StoredAgentForm,
) {
  return {
    createForm: deepPatch(stored.form, changesOf(createForm, saved.form)),
    schedule: stored.schedule
      ? { state: 'ready' as const, value: deepPatch(stored.schedule, scheduleEditsOf({ schedule, saved })) }
      : schedule,
    saved: stored,
  };
}
