import { storeKeys } from '@/core/storage/page-stores';
import { emptyDraft } from '../request/draft';
import type { EditRole } from '../roles';
import { requestStorageOf, type RequestStorage } from '../storage';

interface SimulatedWindow {
  device: string;
  sessionEntries: Record<string, string>;
  onDraftChanged?: () => void;
}

const entriesOf = (store: Storage) =>
  Object.fromEntries(storeKeys(store).map((key) => [key, store.getItem(key) ?? '']));

/** Runs `work` with the window's own `sessionStorage`. */
function runIn<Result>(own: SimulatedWindow, work: () => Result): Result {
  sessionStorage.clear();
  for (const [key, text] of Object.entries(own.sessionEntries)) sessionStorage.setItem(key, text);
  const result = work();
  own.sessionEntries = entriesOf(sessionStorage);
  return result;
}

/**
 * Simulates the storage of several windows on several devices, although a test has only one page: each window's `sessionStorage`
 * is swapped in while the window uses it, and each device has its own entries in `localStorage`, under its name as the owner.
 */
export function simulateWindows(devices: readonly string[]) {
  let windows: SimulatedWindow[] = [];
  // One listener for all windows of a device: `announceChanges` calls it with the storage of each.
  for (const device of devices) requestStorageOf(device).onDraftChangedElsewhere(() => undefined);

  /** Tells the device's other windows what has changed, as a browser does. */
  function announceChanges(own: SimulatedWindow, before: Record<string, string>): void {
    const others = windows.filter((other) => other !== own && other.device === own.device);
    for (const [key, oldValue] of Object.entries(before)) {
      const newValue = localStorage.getItem(key);
      if (newValue === oldValue) continue;
      for (const other of others) {
        runIn(other, () => window.dispatchEvent(new StorageEvent('storage', { key, oldValue, newValue })));
        other.onDraftChanged?.();
      }
    }
  }

  return {
    open(device: string): RequestStorage {
      const own: SimulatedWindow = { device, sessionEntries: {} };
      windows.push(own);
      const storage = requestStorageOf(device);
      const isOpen = () => windows.includes(own);
      return {
        readDraft: (role) => (isOpen() ? runIn(own, () => storage.readDraft(role)) : emptyDraft()),
        writeDraft(role, draft) {
          if (!isOpen()) return;
          const before = entriesOf(localStorage);
          runIn(own, () => storage.writeDraft(role, draft));
          announceChanges(own, before);
        },
        readTickets: (role) => (isOpen() ? storage.readTickets(role) : []),
        writeTickets: (role, tickets) => isOpen() && storage.writeTickets(role, tickets),
        onDraftChangedElsewhere: (onChange) => void (own.onDraftChanged = onChange),
      };
    },
    /** Closes all windows of a device, or of all devices. */
    close(device?: string): void {
      windows = device === undefined ? [] : windows.filter((one) => one.device !== device);
    },
    /** The drafts that a new window of the device starts with. */
    storedDraft(device: string, role: EditRole) {
      return runIn({ device, sessionEntries: {} }, () => requestStorageOf(device).readDraft(role));
    },
  };
}
