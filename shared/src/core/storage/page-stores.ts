/** Holds what a page may not store, until the page is closed. */
class MemoryStore implements Storage {
  readonly #entries = new Map<string, string>();
  get length(): number {
    return this.#entries.size;
  }
  key = (at: number): string | null => [...this.#entries.keys()][at] ?? null;
  getItem = (key: string): string | null => this.#entries.get(key) ?? null;
  setItem = (key: string, text: string): void => void this.#entries.set(key, text);
  removeItem = (key: string): void => void this.#entries.delete(key);
  clear = (): void => this.#entries.clear();
}
const inMemory = { localStorage: new MemoryStore(), sessionStorage: new MemoryStore() };

export type StoreName = keyof typeof inMemory;

/** The page's own stores. A page may be denied either of them: then it remembers as long as it is open. */
export function pageStore(which: StoreName): Storage | null {
  if (typeof window === 'undefined') return null;
  try {
    const store = window[which];
    store.getItem('');
    return store;
  } catch {
    return inMemory[which];
  }
}

/** A short text that has to be at hand at once: on the device, or in `sessionStorage` until the window closes. */
export const readItemSync = (which: StoreName, key: string): string | null =>
  pageStore(which)?.getItem(key) ?? null;

/** Copies of chats, which fill the store in time: the service gives them back. */
const COPIES = 'sw.chat.';
function dropLargestCopy(store: Storage): boolean {
  const sizeOf = (key: string) => store.getItem(key)?.length ?? 0;
  const copies = storeKeys(store).filter((key) => key.startsWith(COPIES));
  const [largest] = copies.toSorted((one, other) => sizeOf(other) - sizeOf(one));
  if (largest) store.removeItem(largest);
  return largest !== undefined;
}

/** Null takes it away. One that finds no room, even without the copies of chats, is not kept, and nobody is told. */
export function writeItemSync(which: StoreName, key: string, text: string | null): void {
  const store = pageStore(which);
  try {
    if (text === null) store?.removeItem(key);
    else store?.setItem(key, text);
  } catch {
    if (store && dropLargestCopy(store)) writeItemSync(which, key, text);
  }
}

/**
 * What somebody is writing and the device has to have at once: each window finds its own again, and a new one what was written
 * last.
 */
export function readWindowItemSync(key: string): string | null {
  const own = readItemSync('sessionStorage', key);
  if (own !== null) return own || null;
  const last = readItemSync('localStorage', key);
  if (last !== null) writeItemSync('sessionStorage', key, last);
  return last;
}
/** Null takes away only what this window has written or read: another one may have its own on the device by now. */
export function writeWindowItemSync(key: string, text: string | null): void {
  const isLast = readItemSync('localStorage', key) === readItemSync('sessionStorage', key);
  // Empty, or this window would find another one's the next time.
  writeItemSync('sessionStorage', key, text ?? '');
  if (text !== null || isLast) writeItemSync('localStorage', key, text);
}

export const storeKeys = (store: Storage | null): string[] => {
  const keys: string[] = [];
  for (let at = 0; at < (store?.length ?? 0); at++) {
    const key = store?.key(at);
    if (key) keys.push(key);
  }
  return keys;
};

/** Entries with something in them. */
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
