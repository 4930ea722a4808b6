import type { SimulatedWindow } from '@/testing/simulation/windows';

const KEY = 'sw.requests.unanswered';

/**
 * Tells the open windows when one of them has changed the unanswered requests, as browsers do. Drafts need no event, because
 * the simulated windows share the module that announces their changes. Returns a function to stop.
 */
export function announceRequests(openWindows: () => readonly SimulatedWindow[]): () => void {
  const { setItem, removeItem } = Storage.prototype;
  function announce(change: () => void): void {
    const oldValue = localStorage.getItem(KEY);
    change();
    const event = { key: KEY, oldValue, newValue: localStorage.getItem(KEY) };
    for (const open of openWindows())
      open.run(() => window.dispatchEvent(new StorageEvent('storage', event)));
  }
  Storage.prototype.setItem = function (key, text) {
    if (key === KEY) announce(() => setItem.call(this, key, text));
    else setItem.call(this, key, text);
  };
  Storage.prototype.removeItem = function (key) {
    if (key === KEY) announce(() => removeItem.call(this, key));
    else removeItem.call(this, key);
  };
  return () => void Object.assign(Storage.prototype, { setItem, removeItem });
}
