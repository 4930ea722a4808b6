import { expect, test, vi } from 'vitest';
import { announceStarted, onStarted } from './announce-started';

test('other windows receive the names of started companies', () => {
  const write = vi.spyOn(Storage.prototype, 'setItem');
  announceStarted(['Alpha GmbH']);
  const [key, newValue] = write.mock.lastCall!;
  // Otherwise the same names could not be announced again.
  expect(localStorage.getItem(key)).toBeNull();
  const listener = vi.fn<(names: ReadonlySet<string>) => void>();
  const stop = onStarted(listener);
  const change = (changed: string) =>
    window.dispatchEvent(new StorageEvent('storage', { key: changed, newValue }));
  change('other');
  change(key);
  stop();
  change(key);
  announceStarted(['Beta GmbH']);
  expect(listener.mock.calls).toEqual([[new Set(['Alpha GmbH'])]]);
});
