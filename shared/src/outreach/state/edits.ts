import { deepPatch } from '@/agents/model/deep-patch';
import type { DeepPartial } from '@/agents/model/record';
import { changesOf, isAgentFormDirty } from '@/agents/model/unsaved';
import type { OutreachEmailStep } from '../model/email-step';
import type { OutreachForm, OutreachScheduleSettings } from '../model/form';
import type { OutreachEditor } from './types';

/**
 * The user's edits only, since other values may have been changed elsewhere. Stored on the device, so fields keep their
 * names.
 */
export interface FormEdits {
  form: DeepPartial<OutreachForm>;
  /** The saved mails at the time of the first edit. */
  mailsBefore?: readonly OutreachEmailStep[];
  scheduleSettings: DeepPartial<OutreachScheduleSettings>;
  isScheduleUnsaved: boolean;
}
const mailsOf = ({ prompt_slots }: OutreachForm) => prompt_slots.email.email_designer.steps;
const hasEditedMails = (form: OutreachForm, saved: OutreachForm): boolean =>
  isAgentFormDirty(mailsOf(form), mailsOf(saved));

const find = (mails: readonly OutreachEmailStep[], { id }: OutreachEmailStep) =>
  mails.find((mail) => mail.id === id);

/** Merges the user's edits to mails with those saved by another device since. */
function mergeMails(
  before: readonly OutreachEmailStep[],
  edited: readonly OutreachEmailStep[],
  saved: readonly OutreachEmailStep[],
): OutreachEmailStep[] {
  if (!isAgentFormDirty(saved, before)) return [...edited];
  const merged = edited.flatMap((mail) => {
    const old = find(before, mail);
    const other = find(saved, mail);
    if (old && other) return [deepPatch(other, changesOf(mail, old))];
    return old && !isAgentFormDirty(mail, old) ? [] : [mail];
  });
  const added = saved.filter((mail) => !find(before, mail) && !find(edited, mail));
  return merged.length ? [...merged, ...added] : [...edited];
}

/** Applies the user's edits to the saved form. */
export function applyEdits(saved: OutreachForm, { form, mailsBefore }: FormEdits): OutreachForm {
  const withEdits = deepPatch(saved, form);
  if (!mailsBefore) return withEdits;
  const steps = mergeMails(mailsBefore, mailsOf(withEdits), mailsOf(saved));
  return deepPatch(withEdits, { prompt_slots: { email: { email_designer: { steps } } } });
}

export const editsOf = ({
  form,
  formSnapshot,
  scheduleSettings,
  settingsSnapshot,
  isScheduleUnsaved,
}: OutreachEditor): FormEdits => ({
  form: changesOf(form, formSnapshot),
  ...(hasEditedMails(form, formSnapshot) ? { mailsBefore: mailsOf(formSnapshot) } : {}),
  scheduleSettings: changesOf(scheduleSettings, settingsSnapshot),
  isScheduleUnsaved,
});

/** Whether the form has unsaved edits. */
export const isFormDirty = (editor: OutreachEditor | null): boolean =>
  editor !== null &&
  editor.modalMode !== 'view' &&
  (editor.isScheduleUnsaved ||
    isAgentFormDirty(editor.form, editor.formSnapshot) ||
    isAgentFormDirty(editor.scheduleSettings, editor.settingsSnapshot));
