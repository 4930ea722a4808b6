import { getGlobalStorageManager } from '@/core/storage';

/**
 * Entries that are never removed: the device id, and the owner of the embedded pages, whose data is cleared later if
 * it could not be cleared now.
 */
const KEPT_KEYS = ['@sable-wren/device-id', 'sw.auth.embedded_pages_owner'];

/** The prefix of drafts, whose keys contain the id of their user. */
const DRAFT_PREFIX = 'sw.draft.';

/** Removes everything that a deleted user has left in the client's storage, except other users' drafts. */
export async function clearDevice(userId: string): Promise<void> {
  // Closing screens store their last state first.
  await new Promise((closed) => setTimeout(closed));
  const adapter = getGlobalStorageManager().getAdapter();
  const isKept = (key: string) =>
    KEPT_KEYS.includes(key) || (key.startsWith(DRAFT_PREFIX) && !key.includes(userId));
  const keys = (await adapter.getAllKeys()).filter((key) => !isKept(key));
  await Promise.all(keys.map((key) => adapter.removeItem(key)));
}
