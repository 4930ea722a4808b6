import type { StoreApi } from 'zustand';
import { isAgentFormDirty } from '@/agents/model/unsaved';
import type { DeepPartial } from '@/agents/model/record';
import { keepEntries } from '@/core/storage/kept-entries';
import { isRecord } from '@/platform/is-record';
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

/** Whoever has the address of a group's robot can write to the group. */
const SECRET = /_(webhook_url|secret)$/;

/** What `deepPatch` has to lay over `before` for `now`. */
function changesOf<Value extends object>(now: Value, before: Value): DeepPartial<Value> {
  const known = before as Record<string, unknown>;
  const changes = Object.entries(now).flatMap(([name, value]: [string, unknown]) => {
    const old = known[name];
    if (SECRET.test(name) || !isAgentFormDirty(value, old)) return [];
    return [[name, isRecord(value) && isRecord(old) ? changesOf(value, old) : value] as const];
  });
  return Object.fromEntries(changes) as DeepPartial<Value>;
}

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
              form: changesOf(editor.form, editor.formSnapshot),
              scheduleSettings: changesOf(editor.scheduleSettings, editor.settingsSnapshot),
              isScheduleUnsaved: editor.isScheduleUnsaved,
            },
          ]),
        ),
      }),
      subscribe,
    });
  });
