import { session, type Cookie, type Session } from 'electron';
import type { PartitionReply } from '@/platform/host-contract';
import { failureText } from './failure-text';
import { asPersistentCookie } from './persistent-cookie';

/** Cookies and storage are separate in each partition. This one is meant when a call names none. */
export const BACKGROUND_PARTITION = 'persist:brisvane-background';
const QUIET_MS = 500;

const partition = (name: string | undefined) => session.fromPartition(name || BACKGROUND_PARTITION);

async function toReply(run: () => Promise<Partial<PartitionReply> | void>): Promise<PartitionReply> {
  try {
    return { success: true, ...(await run()) };
  } catch (error) {
    return { success: false, error: failureText(error) };
  }
}

/**
 * Clears what embedded pages and the sign-in provider's window have stored, when the user signs out, and the cache of the
 * client's own session.
 */
export const clearStorage = (name: string | undefined, client: Session): Promise<PartitionReply> =>
  toReply(async () => {
    await client.clearCache();
    // The provider's window uses the default session (`oauth-window.ts`).
    await Promise.all(
      [session.defaultSession, partition(name)].map(async (pages) => {
        await pages.clearStorageData({ storages: ['cookies', 'localstorage', 'indexdb', 'cachestorage'] });
        await pages.clearCache();
      }),
    );
  });

/**
 * Stores session cookies as persistent ones and returns their number. Otherwise closing the client would sign the
 * user out of the embedded pages. Reports only the names of cookies, as their values are secret.
 */
async function storePersistently(
  cookies: Cookie[],
  name: string | undefined,
  onFailure: (cookie: string) => void,
) {
  let count = 0;
  for (const cookie of cookies) {
    const persistent = asPersistentCookie(cookie, new Date());
    if (!persistent) continue;
    try {
      // Sequential, to preserve the order of the cookies.
      await partition(name).cookies.set(persistent);
      count += 1;
    } catch {
      onFailure(cookie.name);
    }
  }
  return count;
}

/** Makes the existing session cookies persistent. */
export const convertSessionCookies = (name?: string): Promise<PartitionReply> =>
  toReply(async () => ({
    convertedCount: await storePersistently(await partition(name).cookies.get({}), name, (cookie) =>
      console.warn(`[host] The cookie ${cookie} could not be kept.`),
    ),
  }));

/** Makes future session cookies persistent. Changes are collected until 500 ms have passed without another one. */
export const persistSessionCookies = (name?: string): Promise<PartitionReply> =>
  toReply(async () => {
    const pending = new Map<string, Cookie>();
    let timer: NodeJS.Timeout | undefined;
    partition(name).cookies.on('changed', (_event, cookie, _cause, removed) => {
      if (removed || !asPersistentCookie(cookie, new Date())) return;
      pending.set(`${cookie.domain}:${cookie.name}`, cookie);
      clearTimeout(timer);
      timer = setTimeout(() => {
        const cookies = [...pending.values()];
        pending.clear();
        void storePersistently(cookies, name, () => {});
      }, QUIET_MS);
    });
  });
