import { readNote, writeNote } from '@/core/storage/page-stores';
import { parseJsonObject } from '@/platform/json-object';
import { readStoredDraft, writeStoredDraft } from '../quotes/stored';
import type { EditRole } from '../roles';
import type { AcceptedRequest, EditSessionOptions } from './contract';

const acceptedKey = (owner: string, role: EditRole) => `vostrel.edit.accepted.v1.${owner}.${role}`;

/** What one user has written, for as long as the window lives: a panel that is left or loaded anew loses nothing of it. */
export const keepFor = (owner: string): EditSessionOptions['keep'] => ({
  read: (role) => readStoredDraft(owner, role),
  write: (role, draft) => writeStoredDraft(owner, role, draft),
  readAccepted: (role) =>
    parseJsonObject(readNote('sessionStorage', acceptedKey(owner, role))) as AcceptedRequest | null,
  writeAccepted: (role, request) =>
    writeNote('sessionStorage', acceptedKey(owner, role), request && JSON.stringify(request)),
});
