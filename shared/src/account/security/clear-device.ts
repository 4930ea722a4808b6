import { getGlobalStorageManager } from '@/core/storage';

/**
 * The device's own id, and the name of whoever the embedded pages still belong to: while those could not be cleared, the
 * next look at them tries again.
 */
const STAYS = ['@sable-wren/device-id', 'sw.auth.embedded_pages_owner'];

/** What has been begun on this device, each entry under the id of whoever wrote it. */
const BEGUN = 'sw.draft.';

/**
 * Takes away whatever a user who is gone has left in the client's stores, whichever part of it wrote it. What others who use
 * this device have begun is theirs.
 */
export async function clearDevice(userId: string): Promise<void> {
  // What was open writes down its last state while it closes.
  await new Promise((closed) => setTimeout(closed));
  const adapter = getGlobalStorageManager().getAdapter();
  const stays = (key: string) => STAYS.includes(key) || (key.startsWith(BEGUN) && !key.includes(userId));
  const keys = (await adapter.getAllKeys()).filter((key) => !stays(key));
  await Promise.all(keys.map((key) => adapter.removeItem(key)));
}
