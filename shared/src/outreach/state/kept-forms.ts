import type { StoreApi } from 'zustand';
import { withoutSecrets } from '@/agents/model/unsaved';
import { keepEntries } from '@/core/storage/kept-entries';
import type { OutreachEditor, OutreachState } from './types';
import { typedInto, type TypedChanges } from './unsaved';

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
          unsaved().map((editor) => [editor.editingAgentId, withoutSecrets(typedInto(editor))]),
        ),
      }),
      subscribe,
    });
  });
