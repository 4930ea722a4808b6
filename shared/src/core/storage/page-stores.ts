/** Replaces a store that the page may not use, and takes texts that a full one refuses. Lost when the page closes. */
class MemoryStore implements Storage {
  readonly #entries = new Map<string, string>();
  get length(): number {
    return this.#entries.size;
  }
  key = (index: number): string | null => [...this.#entries.keys()][index] ?? null;
  getItem = (key: string): string | null => this.#entries.get(key) ?? null;
  setItem = (key: string, text: string): void => void this.#entries.set(key, text);
  removeItem = (key: string): void => void this.#entries.delete(key);
  clear = (): void => this.#entries.clear();
}
const memoryStores = { localStorage: new MemoryStore(), sessionStorage: new MemoryStore() };

type StoreName = keyof typeof memoryStores;

/** Returns the page's `localStorage` or `sessionStorage`, or a memory store where the browser forbids it. */
export function pageStore(which: StoreName): Storage | null {
  if (typeof window === 'undefined') return null;
  try {
    const store = window[which];
    store.getItem('');
    return store;
  } catch {
    return memoryStores[which];
  }
}

/** Reads a short text synchronously. Use `localStorage` for the device, `sessionStorage` for this window. */
export const readItemSync = (which: StoreName, key: string): string | null =>
  memoryStores[which].getItem(key) ?? pageStore(which)?.getItem(key) ?? null;

/** Copies of chats, which fill the store over time. The service has the originals. */
const CHAT_COPY_PREFIX = 'sw.chat.';
function removeLargestChatCopy(store: Storage): boolean {
  const sizeOf = (key: string) => store.getItem(key)?.length ?? 0;
  const copies = storeKeys(store).filter((key) => key.startsWith(CHAT_COPY_PREFIX));
  const [largest] = copies.toSorted((one, other) => sizeOf(other) - sizeOf(one));
  if (largest) store.removeItem(largest);
  return largest !== undefined;
}

/**
 * Writes a short text synchronously; null removes it. A full store loses its copies of chats first. If that
 * is not enough, the text is kept in memory until the page closes.
 */
export function writeItemSync(which: StoreName, key: string, text: string | null): void {
  const store = pageStore(which);
  const memory = memoryStores[which];
  memory.removeItem(key);
  try {
    if (text === null) store?.removeItem(key);
    else store?.setItem(key, text);
  } catch {
    if (store && removeLargestChatCopy(store)) writeItemSync(which, key, text);
    else if (text !== null) memory.setItem(key, text);
  }
}

/**
 * Reads a text of which each window has its own version. A new window starts with the version written last.
 */
export function readWindowItemSync(key: string): string | null {
  const own = readItemSync('sessionStorage', key);
  if (own !== null) return own || null;
  const last = readItemSync('localStorage', key);
  // An empty text instead of none: otherwise this window would read another one's version next time.
  writeItemSync('sessionStorage', key, last ?? '');
  return last;
}
/**
 * Writes this window's version. Null only removes the device's version if this window wrote or read it last.
 */
export function writeWindowItemSync(key: string, text: string | null): void {
  const isLast = readItemSync('localStorage', key) === readItemSync('sessionStorage', key);
  writeItemSync('sessionStorage', key, text ?? '');
  if (text !== null || isLast) writeItemSync('localStorage', key, text);
}

export const storeKeys = (store: Storage | null): string[] => {
  const keys: string[] = [];
  for (let index = 0; index < (store?.length ?? 0); index++) {
    const key = store?.key(index);
    if (key) keys.push(key);
  }
  return keys;
};

/** Returns all non-empty entries. */
export const storeEntries = (store: Storage | null): Record<string, string> =>
  Object.fromEntries(
    storeKeys(store).flatMap((key) => {
      const text = store?.getItem(key);
      return text ? [[key, text]] : [];
    }),
  );

export const entriesSize = (entries: Iterable<readonly [string, string]>): number => {
  let size = 0;
  for (const [key, text] of entries) size += key.length + text.length;
  return size;
};
