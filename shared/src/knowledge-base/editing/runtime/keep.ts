/*
 * Turns an owner into an object whose functions read and write that owner's draft and requests for
 * a given role. A write replaces the role's single entry of its kind, so a second accepted request
 * overwrites the first.
 */
import { readWindowItemSync, writeWindowItemSync } from '@/core/storage/page-stores';
import { parseJsonObject } from '@/platform/json-object';
import { readStoredDraft, writeStoredDraft } from '../quotes/stored';
import type { EditRole } from '../roles';
import type { AcceptedRequest, EditRuntimeOptions, UnheardRequest } from './contract';

/**
 * The key text is the same as in `draft-storage.ts`, so both read and write the same entry for an
 * owner and role. Changing it in one place would separate them and leave stored requests unread.
 */
const unheardKey = (owner: string, role: EditRole) => `vostrel.edit.unheard.v1.${owner}.${role}`;
const acceptedKey = (owner: string, role: EditRole) => `vostrel.edit.accepted.v1.${owner}.${role}`;

/** What one user has written: a panel that is left or loaded anew, and a client that is closed, lose nothing of it. */
export const keepFor = (owner: string): EditRuntimeOptions['keep'] => ({
  read: (role) => readStoredDraft(owner, role),
  write: (role, draft) => writeStoredDraft(owner, role, draft),
  readAccepted: (role) =>
    parseJsonObject(readWindowItemSync(acceptedKey(owner, role))) as AcceptedRequest | null,
  writeAccepted: (role, request) =>
    writeWindowItemSync(acceptedKey(owner, role), request && JSON.stringify(request)),
  readUnheard: (role) =>
    parseJsonObject(readWindowItemSync(unheardKey(owner, role))) as UnheardRequest | null,
  writeUnheard: (role, request) =>
    writeWindowItemSync(unheardKey(owner, role), request && JSON.stringify(request)),
});
