import type { StoreApi } from 'zustand';
import { changesOf, isSecret } from '@/agents/model/unsaved';
import type { DeepPartial } from '@/agents/model/record';
import { keepEntries } from '@/core/storage/kept-entries';
import type { OutreachForm, OutreachScheduleSettings } from '../model/form';
import type { OutreachEditor, OutreachState } from './types';

/** What differs from the saved assistant, and nothing else: the rest may have been changed elsewhere since. */
export interface TypedChanges {
  form: DeepPartial<OutreachForm>;
  scheduleSettings: DeepPartial<OutreachScheduleSettings>;
  isScheduleUnsaved: boolean;
}
/** By the assistant's id. */
type Kept = Record<string, TypedChanges>;

/**
 * Keeps on the device what a user has typed into assistants' forms and neither saved nor given up. Gives what was there; an
 * entry is taken out of it once its form is open.
 *
 * @param unsaved all forms that hold such edits now
 */
export const keepForms = (
  { subscribe }: StoreApi<OutreachState>,
  userId: string,
  unsaved: () => readonly OutreachEditor[],
): Promise<Kept> =>
  new Promise((resolve) => {
    let waiting: Kept = {};
    keepEntries<TypedChanges>({
      prefix: `assistant_${userId}_`,
      restore: (found) => resolve((waiting = { ...found })),
      read: () => ({
        ...waiting,
        ...Object.fromEntries(
          unsaved().map((editor) => [
            editor.editingAgentId,
            {
              form: changesOf(editor.form, editor.formSnapshot, isSecret),
              scheduleSettings: changesOf(editor.scheduleSettings, editor.settingsSnapshot, isSecret),
              isScheduleUnsaved: editor.isScheduleUnsaved,
            },
          ]),
        ),
      }),
      subscribe,
    });
  });
