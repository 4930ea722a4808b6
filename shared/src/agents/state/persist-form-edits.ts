import type { StoreApi } from 'zustand';
import type { AuthContextValue } from '@/core/auth';
import { persistUserDrafts } from '@/core/auth/persist-user-drafts';
import { withoutSecrets } from '@/core/storage/without-secrets';

interface FormEditsSource<Edits> {
  subscribe: (onChange: () => void) => () => void;
  /** The unsaved edits of all forms, each with the id of its agent; undefined for an open form without any. */
  edits: () => readonly (readonly [id: number, edits: Edits | undefined])[];
  /**
   * Called when another window has changed the edits of a form. They are undefined once the form was saved or discarded
   * there. An open form must show the new edits, or the next input here would overwrite them. Not called for a form that
   * was edited here in the meantime.
   */
  onRemoteChange: (id: number, edits: Edits | undefined) => void;
  isSaving: () => boolean;
}

/** Finds the stored edits of an agent's form, from any window. */
export type FindStoredEdits<Edits> = (id: number) => Promise<Edits | undefined>;

/**
 * Stores unsaved edits of existing agents on the device, without secrets. Each form reads its edits when opened.
 * @param kind separates the edits of customer-search agents from those of outreach assistants
 */
export function persistFormEdits<Edits extends object>(
  auth: StoreApi<AuthContextValue>,
  kind: string,
  { subscribe, edits, onRemoteChange, isSaving }: FormEditsSource<Edits>,
): FindStoredEdits<Edits> {
  const drafts = persistUserDrafts<Edits>(auth, kind, {
    read: () => Object.fromEntries(edits().map(([id, changes]) => [id, changes && withoutSecrets(changes)])),
    subscribe,
    onRemoteChange: (id, changes) => onRemoteChange(Number(id), changes),
    isSending: isSaving,
  });
  return async (id) => drafts?.find(String(id));
}
