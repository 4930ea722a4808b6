import { applyEdits, editsOf, type Edits } from '@/core/forms/edits';
import type { AgentCreateRequest } from '../model/record';
import type { AgentScheduleUpdate } from '../model/schedule';
import type { AgentCreateSession } from './types';

/** The user's unsaved edits. Stored on the device, so the fields keep their names. */
export interface FormEdits {
  form?: Edits<AgentCreateRequest> | undefined;
  schedule?: Edits<AgentScheduleUpdate> | undefined;
}
export type FormValues = Pick<AgentCreateSession, 'createForm' | 'schedule'>;

export const valuesOf = ({ createForm, schedule }: FormValues): FormValues => ({ createForm, schedule });

export function scheduleEditsOf({
  schedule,
  saved,
}: Pick<AgentCreateSession, 'schedule' | 'saved'>): FormEdits['schedule'] {
  if (schedule.state !== 'ready') return schedule.edits;
  return saved.schedule ? editsOf(schedule.value, saved.schedule) : undefined;
}
/** Returns undefined if nothing differs from the saved values. */
export function unsavedEdits(session: AgentCreateSession): FormEdits | undefined {
  if (session.modalMode === 'view') return undefined;
  const form = editsOf(session.createForm, session.saved.form);
  const schedule = scheduleEditsOf(session);
  return form || schedule ? { form, schedule } : undefined;
}

/** Applies edits to the newest values. Those to a schedule that is not loaded are kept in it until then. */
export const withEdits = (
  { createForm, schedule }: FormValues,
  edits: FormEdits = {},
  prefersNewest = false,
): FormValues => ({
  createForm: applyEdits(createForm, edits.form, prefersNewest),
  schedule:
    schedule.state === 'ready'
      ? { ...schedule, value: applyEdits(schedule.value, edits.schedule, prefersNewest) }
      : { ...schedule, ...(edits.schedule && { edits: edits.schedule }) },
});
export const savedOf = ({ createForm, schedule }: FormValues): AgentCreateSession['saved'] => ({
  form: createForm,
  schedule: schedule.state === 'ready' ? schedule.value : null,
});
