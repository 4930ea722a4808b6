import type { DeepPartial } from '@/agents/model/record';
import { changesOf, isAgentFormDirty } from '@/agents/model/unsaved';
import type { OutreachForm, OutreachScheduleSettings } from '../model/form';
import type { OutreachEditor } from './types';

/** What differs from the saved assistant, and nothing else: the rest may have been changed elsewhere since. */
export interface TypedChanges {
  form: DeepPartial<OutreachForm>;
  scheduleSettings: DeepPartial<OutreachScheduleSettings>;
  isScheduleUnsaved: boolean;
}
export const typedInto = ({
  form,
  formSnapshot,
  scheduleSettings,
  settingsSnapshot,
  isScheduleUnsaved,
}: OutreachEditor): TypedChanges => ({
  form: changesOf(form, formSnapshot),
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
