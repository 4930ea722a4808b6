import type { StoreApi } from 'zustand';
import type { AuthContextValue } from '@/core/auth';
import { persistUserDrafts } from '@/core/auth/persist-user-drafts';
import { withoutSecrets } from '../model/unsaved';

interface FormEditsSource<Edits> {
  subscribe: (onChange: () => void) => () => void;
  /** The unsaved edits of all forms, each with the id of its agent. */
  edits: () => readonly (readonly [id: number, edits: Edits])[];
  /**
   * Another window has changed a form, or saved or discarded it (undefined), and it has not been edited here since. An
   * open form must show the new edits, or the next input here would overwrite them; others are read again when opened.
   */
  onRemoteChange: (id: number, edits: Edits | undefined) => void;
  isSaving: () => boolean;
}

/** Finds the stored edits of an agent's form, from any window. */
export type FindStoredEdits<Edits> = (id: number) => Promise<Edits | undefined>;

/** Stores unsaved edits of existing agents on the device, without secrets. Each form reads its edits when opened. */
export function persistFormEdits<Edits extends object>(
  auth: StoreApi<AuthContextValue>,
  kind: string,
  { subscribe, edits, onRemoteChange, isSaving }: FormEditsSource<Edits>,
): FindStoredEdits<Edits> {
  const drafts = persistUserDrafts<Edits>(auth, kind, {
    read: () => Object.fromEntries(edits().map(([id, changes]) => [id, withoutSecrets(changes)])),
    subscribe,
    onRemoteChange: (id, changes) => onRemoteChange(Number(id), changes),
    isSending: isSaving,
  });
  return async (id) => drafts?.find(String(id));
}
