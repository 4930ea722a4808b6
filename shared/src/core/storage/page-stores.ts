/** The page's own stores; a page may be denied either of them. */
export function pageStore(which: 'localStorage' | 'sessionStorage'): Storage | null {
  try {
    return typeof window === 'undefined' ? null : window[which];
  } catch {
    return null;
  }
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
