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
  for (const changed of ['other', key])
    window.dispatchEvent(new StorageEvent('storage', { key: changed, newValue }));
  stop();
  expect(listener.mock.calls).toEqual([[new Set(['Alpha GmbH'])]]);
});
