import { applyEdits, editsOf, type Edits } from '@/core/forms/edits';
import { agentToOutreachForm } from '../model/default-form';
import type { OutreachEmailStep } from '../model/email-step';
import type { OutreachForm, OutreachScheduleSettings } from '../model/form';
import { agentScheduleToOutreachSettings } from '../model/schedule-settings';
import type { OutreachEditor } from './types';

/** The user's unsaved edits. Stored on the device, so fields keep their names. */
export interface FormEdits {
  form?: Edits<OutreachForm> | undefined;
  scheduleSettings?: Edits<OutreachScheduleSettings> | undefined;
  isScheduleUnsaved: boolean;
  /** Only in edits of earlier versions: the saved mails at the time of the first edit. */
  mailsBefore?: OutreachEmailStep[];
}
export type FormValues = Pick<OutreachEditor, 'form' | 'scheduleSettings'>;

/** Converts the stored assistant and schedule to form values. */
export function storedForm(
  agent: Parameters<typeof agentToOutreachForm>[0],
  schedule: Parameters<typeof agentScheduleToOutreachSettings>[0],
): FormValues {
  const form = agentToOutreachForm(agent);
  const { enabled } = form.prompt_slots.schedule;
  return { form, scheduleSettings: { ...agentScheduleToOutreachSettings(schedule), enabled } };
}

/** Returns undefined if nothing differs from the saved values. */
export function unsavedEdits(editor: OutreachEditor): FormEdits | undefined {
  const { isScheduleUnsaved } = editor;
  if (editor.modalMode === 'view') return undefined;
  const form = editsOf(editor.form, editor.formSnapshot);
  const scheduleSettings = editsOf(editor.scheduleSettings, editor.settingsSnapshot);
  return form || scheduleSettings || isScheduleUnsaved
    ? { form, scheduleSettings, isScheduleUnsaved }
    : undefined;
}
export const isFormDirty = (editor: OutreachEditor | null): boolean =>
  editor !== null && unsavedEdits(editor) !== undefined;

/** Applies edits to the newest values. */
export function withEdits(newest: FormValues, edits?: FormEdits, prefersNewest = false): FormValues {
  const { form, scheduleSettings, mailsBefore: steps } = edits ?? {};
  const before = steps && { prompt_slots: { email: { email_designer: { steps } } } };
  return {
    form: applyEdits<OutreachForm>(
      newest.form,
      form && { ...(before && { before }), ...form },
      prefersNewest,
    ),
    scheduleSettings: applyEdits(newest.scheduleSettings, scheduleSettings, prefersNewest),
  };
}
