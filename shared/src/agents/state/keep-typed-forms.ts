import type { StoreApi } from 'zustand';
import type { AuthContextValue } from '@/core/auth';
import { persistUserDrafts } from '@/core/auth/persist-user-drafts';
import { withoutSecrets } from '../model/unsaved';

interface TypedForms<Changes> {
  subscribe: (onChange: () => void) => () => void;
  /** What all forms hold now, each with the id of its agent. */
  typed: () => readonly (readonly [id: number, changes: Changes])[];
  /**
   * Another window has changed or finished (undefined) a form that was not touched here since. One that waits unseen is read anew
   * when it is opened; an open one shows the changes, or typing here would replace them.
   */
  follow: (id: number, changes: Changes | undefined) => void;
  isSaving: () => boolean;
}

/** Gives what was typed into the form of an agent and neither saved nor given up, in whichever window. */
export type FindTyped<Changes> = (id: number) => Promise<Changes | undefined>;

/** Keeps on the device what the user types into the forms of existing agents. Each form reads its entry when it is opened. */
export function keepTypedForms<Changes extends object>(
  auth: StoreApi<AuthContextValue>,
  kind: string,
  { subscribe, typed, follow, isSaving }: TypedForms<Changes>,
): FindTyped<Changes> {
  const keeper = persistUserDrafts<Changes>(auth, kind, {
    read: () => Object.fromEntries(typed().map(([id, changes]) => [id, withoutSecrets(changes)])),
    subscribe,
    onRemoteChange: (id, changes) => follow(Number(id), changes),
    isSending: isSaving,
  });
  return async (id) => keeper?.find(String(id));
}
