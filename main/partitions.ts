import { session, type Cookie, type Session } from 'electron';
import type { PartitionReply } from '@/platform/host-contract';
import { failureText } from './failure-text';
import { asPersistentCookie } from './persistent-cookie';

export const BACKGROUND_PARTITION = 'persist:brisvane-background';
const QUIET_MS = 500;

const partition = (name: string | undefined) => session.fromPartition(name || BACKGROUND_PARTITION);

async function answer(run: () => Promise<Partial<PartitionReply> | void>): Promise<PartitionReply> {
  try {
    return { success: true, ...(await run()) };
  } catch (error) {
    return { success: false, error: failureText(error) };
  }
}

/** The user is leaving: what the client's own page has fetched for them goes too, and lies in the cache of `client`. */
export const clearStorage = (name: string | undefined, client: Session): Promise<PartitionReply> =>
  answer(async () => {
    await client.clearCache();
    const pages = partition(name);
    await pages.clearStorageData({ storages: ['cookies', 'localstorage', 'indexdb', 'cachestorage'] });
    await pages.clearCache();
  });

/** Writes session cookies again as lasting ones and counts them. Never logs more of a cookie than its name. */
async function persist(cookies: Cookie[], name: string | undefined, onFailure: (cookie: string) => void) {
  let count = 0;
  for (const cookie of cookies) {
    const lasting = asPersistentCookie(cookie, new Date());
    if (!lasting) continue;
    try {
      // One after another: the store keeps the order.
      await partition(name).cookies.set(lasting);
      count += 1;
    } catch {
      onFailure(cookie.name);
    }
  }
  return count;
}

export const restoreSessionCookies = (name?: string): Promise<PartitionReply> =>
  answer(async () => ({
    convertedCount: await persist(await partition(name).cookies.get({}), name, (cookie) =>
      console.warn(`[host] The cookie ${cookie} could not be kept.`),
    ),
  }));

/** From now on turns new session cookies into lasting ones, together once 500 ms passed without another. */
export const keepSessionCookies = (name?: string): Promise<PartitionReply> =>
  answer(async () => {
    const pending = new Map<string, Cookie>();
    let timer: NodeJS.Timeout | undefined;
    partition(name).cookies.on('changed', (_event, cookie, _cause, removed) => {
      if (removed || !asPersistentCookie(cookie, new Date())) return;
      pending.set(`${cookie.domain}:${cookie.name}`, cookie);
      clearTimeout(timer);
      timer = setTimeout(() => {
        const cookies = [...pending.values()];
        pending.clear();
        void persist(cookies, name, () => {});
      }, QUIET_MS);
    });
  });
