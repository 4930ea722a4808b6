/*
 * Binds one owner to read and write functions that take the role on each call. Drafts go through
 * the shared draft helpers, while requests are kept as JSON text, one entry per owner, role and
 * kind. Nothing is cached here, so each read goes back to the store.
 */
import { readWindowItemSync, writeWindowItemSync } from '@/core/storage/page-stores';
import { parseJsonObject } from '@/platform/json-object';
import { readStoredDraft, writeStoredDraft } from '../quotes/stored';
import type { EditRole } from '../roles';
import type { AcceptedRequest, EditRuntimeOptions, UnconfirmedRequest } from './contract';

const unconfirmedKey = (owner: string, role: EditRole) => `vostrel.edit.unheard.v1.${owner}.${role}`;
const acceptedKey = (owner: string, role: EditRole) => `vostrel.edit.accepted.v1.${owner}.${role}`;

/** Stores a user's drafts and requests on the device, so that they outlive the panel, a reload and a restart. */
export const draftStorageFor = (owner: string): EditRuntimeOptions['storage'] => ({
  readDraft: (role) => readStoredDraft(owner, role),
  writeDraft: (role, draft) => writeStoredDraft(owner, role, draft),
  readAccepted: (role) =>
    parseJsonObject(readWindowItemSync(acceptedKey(owner, role))) as AcceptedRequest | null,
  // With null, `&&` passes null itself on; `JSON.stringify(null)` would give the four-letter text
  // "null" and store that as if it were a request.
  writeAccepted: (role, request) =>
    writeWindowItemSync(acceptedKey(owner, role), request && JSON.stringify(request)),
  readUnconfirmed: (role) =>
    parseJsonObject(readWindowItemSync(unconfirmedKey(owner, role))) as UnconfirmedRequest | null,
  writeUnconfirmed: (role, request) =>
    writeWindowItemSync(unconfirmedKey(owner, role), request && JSON.stringify(request)),
});
