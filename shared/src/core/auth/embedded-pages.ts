import { getGlobalStorageManager } from '@/core/storage';
import { getHostBridge } from '@/platform/host-bridge';

/**
 * Where pages that the client shows keep their cookies and storage: apart from the client's own, over restarts, and for
 * one user alone. Some of them are handed the session, so whoever comes next must not find them signed in.
 */
export const PAGES_PARTITION = 'persist:url-preview';

const OWNER = 'embedded_pages_owner';
const place = { namespace: 'auth' };

async function clearPartition(): Promise<boolean> {
  for (const surface of document.querySelectorAll(`webview[partition="${PAGES_PARTITION}"]`))
    surface.remove();
  const reply = await getHostBridge()
    ?.invoke('clear-webview-storage', PAGES_PARTITION)
    .catch((failure: unknown) => ({ success: false, error: String(failure) }));
  if (reply?.success === false) console.error('The pages of the former user were not cleared:', reply.error);
  return reply?.success !== false;
}

async function handOver(user: string | null, former: string | null): Promise<boolean> {
  const storage = getGlobalStorageManager();
  const owner = former ?? (await storage.get<string>(OWNER, place).catch(() => null));
  const isCleared = !owner || owner === user || (await clearPartition());
  const next = isCleared ? user : owner;
  await (next ? storage.set(OWNER, next, place) : storage.remove(OWNER, place)).catch(() => undefined);
  return isCleared;
}

let last: Promise<boolean> = Promise.resolve(true);

/** Clears what another user's pages have left. False: they are still there, and no page may open yet. */
export const assignPagesToUser = (user: string | null, former: string | null = null): Promise<boolean> =>
  (last = last.then(() => handOver(user, former)));
