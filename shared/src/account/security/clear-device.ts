import { unansweredRequests } from '@/core/http/unanswered-requests';
import { getGlobalStorageManager } from '@/core/storage';

/**
 * Entries that are never removed: the device id, the owner of the embedded pages, whose data is cleared later if it could not be
 * cleared now, and the list of unanswered requests, of which only the user's own are removed.
 */
const KEPT_KEYS = ['@sable-wren/device-id', 'sw.auth.embedded_pages_owner', 'sw.requests.unanswered'];

/** The prefixes of drafts, whose keys contain the id of their user. The second is for changes to the knowledge base. */
const DRAFT_PREFIXES = ['sw.draft.', 'vostrel.edit.'];

/** Removes everything that a deleted user has left in the client's storage, except other users' drafts and orders. */
export async function clearDevice(userId: string): Promise<void> {
  // Closing screens store their last state first.
  await new Promise((closed) => setTimeout(closed));
  unansweredRequests.forgetUser(userId);
  const adapter = getGlobalStorageManager().getAdapter();
  const isKept = (key: string) =>
    KEPT_KEYS.includes(key) ||
    (DRAFT_PREFIXES.some((prefix) => key.startsWith(prefix)) && !key.includes(userId));
  const keys = (await adapter.getAllKeys()).filter((key) => !isKept(key));
  await Promise.all(keys.map((key) => adapter.removeItem(key)));
}
