import { pageStore } from '@/core/storage/page-stores';
import { readStoredDraft, writeStoredDraft } from '../quotes/stored';
import type { EditRole } from '../roles';
import type { AcceptedRequest, EditSessionOptions } from './contract';

const acceptedKey = (owner: string, role: EditRole) => `vostrel.edit.accepted.v1.${owner}.${role}`;

function readAccepted(key: string): AcceptedRequest | null {
  try {
    return JSON.parse(pageStore('sessionStorage')?.getItem(key) ?? 'null') as AcceptedRequest | null;
  } catch {
    return null;
  }
}
function writeAccepted(key: string, request: AcceptedRequest | null): void {
  try {
    if (request) pageStore('sessionStorage')?.setItem(key, JSON.stringify(request));
    else pageStore('sessionStorage')?.removeItem(key);
  } catch {
    // It holds as long as the panel is there.
  }
}

/** What one user has written, for as long as the window lives: a panel that is left or loaded anew loses nothing of it. */
export const keepFor = (owner: string): EditSessionOptions['keep'] => ({
  read: (role) => readStoredDraft(owner, role),
  write: (role, draft) => writeStoredDraft(owner, role, draft),
  readAccepted: (role) => readAccepted(acceptedKey(owner, role)),
  writeAccepted: (role, request) => writeAccepted(acceptedKey(owner, role), request),
});
