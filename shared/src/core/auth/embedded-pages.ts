import { getGlobalStorageManager } from '@/core/storage';
import { getHostBridge } from '@/platform/host-bridge';

/**
 * The partition that holds cookies and storage of embedded pages: separate from the client's own, persistent,
 * and for one user only. Some of these pages receive the session, so the next user must not find them signed
 * in.
 */
export const PAGES_PARTITION = 'persist:url-preview';

const OWNER = 'embedded_pages_owner';
const OPTIONS = { namespace: 'auth' };

async function clearPartition(): Promise<boolean> {
  for (const surface of document.querySelectorAll(`webview[partition="${PAGES_PARTITION}"]`))
    surface.remove();
  const reply = await getHostBridge()
    ?.invoke('clear-webview-storage', PAGES_PARTITION)
    .catch((error: unknown) => ({ success: false, error: String(error) }));
  if (reply?.success === false) console.error('Pages of the previous user were not cleared:', reply.error);
  return reply?.success !== false;
}

async function setOwner(user: string | null, previous: string | null): Promise<boolean> {
  const storage = getGlobalStorageManager();
  const owner = previous ?? (await storage.get<string>(OWNER, OPTIONS).catch(() => null));
  const isCleared = !owner || owner === user || (await clearPartition());
  const next = isCleared ? user : owner;
  await (next ? storage.set(OWNER, next, OPTIONS) : storage.remove(OWNER, OPTIONS)).catch(() => undefined);
  return isCleared;
}

let pending: Promise<boolean> = Promise.resolve(true);

/**
 * Clears the data that embedded pages stored for another user. Returns false if that failed; no page may open
 * then.
 */
export const assignPagesToUser = (user: string | null, previous: string | null = null): Promise<boolean> =>
  (pending = pending.then(() => setOwner(user, previous)));
