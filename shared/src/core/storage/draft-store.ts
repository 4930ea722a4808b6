import { STORAGE_NAMESPACES } from '@/platform/storage-keys';
import { toStorageKey, packDraft, unpackDraft } from './draft-keys';
import { getGlobalStorageManager } from './storage-factory';
import { fromStoredText } from './stored-text';

export interface DraftLocation {
  /** The beginning of all keys: the kind of draft and the user. */
  prefix: string;
  /** Stored in `sessionStorage`: other windows do not see it, and a restart deletes it. */
  isPerWindow?: boolean;
}

type Listener = (name: string, before: unknown, after: unknown) => void;
interface Subscriber {
  prefix: string;
  onChange: Listener;
}
/** Listeners in this window; the browser's `storage` event only reaches other windows. */
const subscribers = new Set<Subscriber>();

/** Reads and writes the drafts of one kind and one user, each under its own key. */
export function openDraftStore<Entry>({ prefix, isPerWindow = false }: DraftLocation) {
  const storage = getGlobalStorageManager();
  const options = { namespace: STORAGE_NAMESPACES.DRAFT, type: isPerWindow ? 'session' : 'local' } as const;
  let own: Subscriber | undefined;

  async function readKey(key: string): Promise<{ name: string; entry: Entry } | undefined> {
    const stored = await storage.get(key, options);
    return stored === null ? undefined : (unpackDraft(prefix, key, stored) as { name: string; entry: Entry });
  }
  async function find(name: string): Promise<Entry | undefined> {
    const found = await readKey(toStorageKey(prefix, name));
    return found?.name === name ? found.entry : undefined;
  }
  const findKeys = async () => (await storage.getAllKeys()).filter((key) => key.startsWith(prefix));
  const store = (name: string, entry: Entry) =>
    storage.set(toStorageKey(prefix, name), packDraft(prefix, name, entry), options);

  return {
    find,
    /** Returns all drafts by name, in the order of their keys. */
    async findAll(): Promise<Record<string, Entry>> {
      const found = await Promise.all((await findKeys()).toSorted().map(readKey));
      return Object.fromEntries(
        found.flatMap((draft) => (draft?.entry ? [[draft.name, draft.entry] as const] : [])),
      );
    },
    async change(name: string, before: Entry | undefined, after: Entry | undefined): Promise<void> {
      if (after === undefined) await storage.remove(toStorageKey(prefix, name), options);
      else await store(name, after);
      for (const other of subscribers)
        if (other !== own && other.prefix === prefix) other.onChange(name, before, after);
    },
    /** Calls `onChange` for changes made by other windows, and by other draft stores in this one. */
    subscribe(
      onChange: (name: string, before: Entry | undefined, after: Entry | undefined) => void,
    ): () => void {
      const subscriber: Subscriber = { prefix, onChange: onChange as Listener };
      own = subscriber;
      const onStorage = ({ key, oldValue, newValue }: StorageEvent) => {
        const parsed = key === null ? null : storage.getKeyManager().tryParseKey(key);
        if (parsed?.namespace !== options.namespace || !parsed.key.startsWith(prefix)) return;
        const read = (text: string | null) => {
          const plain = { ...options, encrypt: false, compress: false };
          const stored = text === null ? null : fromStoredText(text, plain);
          return stored ? unpackDraft(prefix, parsed.key, stored.value) : undefined;
        };
        const [before, after] = [read(oldValue), read(newValue)];
        const name = (after ?? before)?.name;
        if (name !== undefined) subscriber.onChange(name, before?.entry, after?.entry);
      };
      subscribers.add(subscriber);
      window.addEventListener('storage', onStorage);
      return () => {
        subscribers.delete(subscriber);
        window.removeEventListener('storage', onStorage);
      };
    },
  };
}
