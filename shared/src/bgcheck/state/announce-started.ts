import { writeItemSync } from '@/core/storage/page-stores';

const KEY = 'sw.checks.started';
type Listener = (names: ReadonlySet<string>) => void;
const listeners = new Set<Listener>();

/**
 * Tells all pages in all windows, also those that the user has left during a submission, that checks of typed companies have
 * started. A page that still offered them would charge them again.
 */
export function announceStarted(names: readonly string[]): void {
  for (const listener of listeners) listener(new Set(names));
  // Only to notify the other windows, which receive each change as an event.
  writeItemSync('localStorage', KEY, JSON.stringify(names));
  writeItemSync('localStorage', KEY, null);
}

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
