import { STORAGE_NAMESPACES } from '@/platform/storage-keys';
import { draftKey, packDraft, unpackDraft } from './draft-keys';
import { getGlobalStorageManager } from './storage-factory';
import { fromStoredText } from './stored-text';

/** Longer than any holiday on which the computer is off. */
const LASTS_MS = 30 * 24 * 60 * 60 * 1000;

export interface DraftLocation {
  /** Keys begin with it: what is kept, and for whom. */
  prefix: string;
  /** Until it is finished, not only for a month after its last use. */
  isPermanent?: boolean;
  /** In the window's own store, which is empty in other windows and after a restart. */
  isPerWindow?: boolean;
}

type Listener = (name: string, was: unknown, now: unknown) => void;
interface Follower {
  prefix: string;
  hear: Listener;
}
/** The browser tells only other windows of a change. */
const inThisWindow = new Set<Follower>();

/** The entries of one kind and one user, each under a key of its own. */
export function openDraftStore<Entry>({ prefix, isPermanent = false, isPerWindow = false }: DraftLocation) {
  const storage = getGlobalStorageManager();
  const place = { namespace: STORAGE_NAMESPACES.DRAFT, type: isPerWindow ? 'session' : 'local' } as const;
  let own: Follower | undefined;

  async function readKey(key: string): Promise<{ name: string; entry: Entry } | undefined> {
    const stored = await storage.get(key, place);
    return stored === null ? undefined : (unpackDraft(prefix, key, stored) as { name: string; entry: Entry });
  }
  async function find(name: string): Promise<Entry | undefined> {
    const found = await readKey(draftKey(prefix, name));
    return found?.name === name ? found.entry : undefined;
  }
  const keysHere = async () => (await storage.getAllKeys()).filter((key) => key.startsWith(prefix));
  const store = (name: string, entry: Entry) =>
    storage.set(draftKey(prefix, name), packDraft(prefix, name, entry), {
      ...place,
      ...(isPermanent ? {} : { expires: Date.now() + LASTS_MS }),
    });

  return {
    find,
    /** By name, in the order of their keys. */
    async findAll(): Promise<Record<string, Entry>> {
      const found = await Promise.all((await keysHere()).toSorted().map(readKey));
      return Object.fromEntries(found.flatMap((one) => (one?.entry ? [[one.name, one.entry] as const] : [])));
    },
    async change(name: string, was: Entry | undefined, now: Entry | undefined): Promise<void> {
      if (now === undefined) await storage.remove(draftKey(prefix, name), place);
      else await store(name, now);
      for (const other of inThisWindow)
        if (other !== own && other.prefix === prefix) other.hear(name, was, now);
    },
    /** Has what is still there last for another month. One that is out of date by now is written anew. */
    async renew(entries: Readonly<Record<string, Entry>>): Promise<void> {
      const keys = new Set(await keysHere());
      for (const [name, entry] of Object.entries(entries))
        if (keys.has(draftKey(prefix, name))) await store(name, (await find(name)) ?? entry);
    },
    /** Hears of changes made elsewhere: in other windows, and by others in this one. */
    follow(hear: (name: string, was: Entry | undefined, now: Entry | undefined) => void): () => void {
      const follower: Follower = { prefix, hear: hear as Listener };
      own = follower;
      const hearWindows = ({ key, oldValue, newValue }: StorageEvent) => {
        const parsed = key === null ? null : storage.getKeyManager().tryParseKey(key);
        if (parsed?.namespace !== place.namespace || !parsed.key.startsWith(prefix)) return;
        const read = (text: string | null) => {
          const options = { ...place, encrypt: false, compress: false };
          const stored = text === null ? null : fromStoredText(text, options);
          return stored ? unpackDraft(prefix, parsed.key, stored.value) : undefined;
        };
        const [was, now] = [read(oldValue), read(newValue)];
        const name = (now ?? was)?.name;
        if (name !== undefined) follower.hear(name, was?.entry, now?.entry);
      };
      inThisWindow.add(follower);
      window.addEventListener('storage', hearWindows);
      return () => {
        inThisWindow.delete(follower);
        window.removeEventListener('storage', hearWindows);
      };
    },
  };
}
