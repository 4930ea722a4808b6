import { writeItemSync } from '@/core/storage/page-stores';

const KEY = 'sw.checks.started';
type Listener = (names: ReadonlySet<string>) => void;
const listeners = new Set<Listener>();

/**
 * Tells the pages of all windows that checks of typed companies have started. They remove these companies from their text, because
 * submitting them again would cost points again.
 */
export function announceStarted(names: readonly string[]): void {
  for (const listener of listeners) listener(new Set(names));
  // Other windows receive the change as a storage event; nothing needs to stay stored.
  writeItemSync('localStorage', KEY, JSON.stringify(names));
  writeItemSync('localStorage', KEY, null);
}

/** Calls `listener` with the names that any window announces. Returns the unsubscriber. */
export function onStarted(listener: Listener): () => void {
  const handleStorage = ({ key, newValue }: StorageEvent) => {
    if (key === KEY && newValue) listener(new Set(JSON.parse(newValue) as string[]));
  };
  listeners.add(listener);
  window.addEventListener('storage', handleStorage);
  return () => {
    listeners.delete(listener);
    window.removeEventListener('storage', handleStorage);
  };
}
