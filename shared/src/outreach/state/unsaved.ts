import { deepPatch } from '@/agents/model/deep-patch';
import type { DeepPartial } from '@/agents/model/record';
import { changesOf, isAgentFormDirty } from '@/agents/model/unsaved';
import type { OutreachEmailStep } from '../model/email-step';
import type { OutreachForm, OutreachScheduleSettings } from '../model/form';
import type { OutreachEditor } from './types';

/** What differs from the saved assistant, and nothing else: the rest may have been changed elsewhere since. */
export interface TypedChanges {
  form: DeepPartial<OutreachForm>;
  /** The mails as they were saved when the user began to change them. */
  mailsBefore?: readonly OutreachEmailStep[];
  scheduleSettings: DeepPartial<OutreachScheduleSettings>;
  isScheduleUnsaved: boolean;
}
const mailsOf = ({ prompt_slots }: OutreachForm) => prompt_slots.email.email_designer.steps;
const hasOwnMails = (form: OutreachForm, saved: OutreachForm): boolean =>
  isAgentFormDirty(mailsOf(form), mailsOf(saved));

const find = (mails: readonly OutreachEmailStep[], { id }: OutreachEmailStep) =>
  mails.find((mail) => mail.id === id);

/** The user's mails beside those that another device has saved since: each has what was changed in it, here or there. */
function joinMails(
  before: readonly OutreachEmailStep[],
  own: readonly OutreachEmailStep[],
  saved: readonly OutreachEmailStep[],
): OutreachEmailStep[] {
  if (!isAgentFormDirty(saved, before)) return [...own];
  const joined = own.flatMap((mail) => {
    const old = find(before, mail);
    const other = find(saved, mail);
    if (old && other) return [deepPatch(other, changesOf(mail, old))];
    return old && !isAgentFormDirty(mail, old) ? [] : [mail];
  });
  const added = saved.filter((mail) => !find(before, mail) && !find(own, mail));
  return joined.length ? [...joined, ...added] : [...own];
}

/** What was typed, over the assistant as it is saved by now. */
export function layOver(saved: OutreachForm, { form, mailsBefore }: TypedChanges): OutreachForm {
  const whole = deepPatch(saved, form);
  if (!mailsBefore) return whole;
  const steps = joinMails(mailsBefore, mailsOf(whole), mailsOf(saved));
  return deepPatch(whole, { prompt_slots: { email: { email_designer: { steps } } } });
}

export const typedInto = ({
  form,
  formSnapshot,
  scheduleSettings,
  settingsSnapshot,
  isScheduleUnsaved,
}: OutreachEditor): TypedChanges => ({
  form: changesOf(form, formSnapshot),
  ...(hasOwnMails(form, formSnapshot) ? { mailsBefore: mailsOf(formSnapshot) } : {}),
  scheduleSettings: changesOf(scheduleSettings, settingsSnapshot),
  isScheduleUnsaved,
});

/** Leaving the form would lose something. */
export const isFormDirty = (editor: OutreachEditor | null): boolean =>
  editor !== null &&
  editor.modalMode !== 'view' &&
  (editor.isScheduleUnsaved ||
    isAgentFormDirty(editor.form, editor.formSnapshot) ||
    isAgentFormDirty(editor.scheduleSettings, editor.settingsSnapshot));
