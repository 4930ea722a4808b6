import { rebase } from '@/platform/rebase';
import { openDraftStore, type DraftLocation } from './draft-store';

const WRITE_MS = 400;

type Entries<Entry> = Readonly<Record<string, Entry>>;

/** Merges a draft that two windows write. */
export interface DraftMerger<Entry> {
  /** Whether the stored draft still contains what this window has now. */
  contains: (stored: Entry, current: Entry) => boolean;
  /** Replaces what this window has written last with what it has now, and leaves the rest. */
  replace: (stored: Entry, lastWritten: Entry | undefined, current: Entry | undefined) => Entry | undefined;
}

export interface DraftSource<Entry> extends DraftLocation {
  /**
   * Returns all drafts of this window. One that is missing since the last call is removed from the device. So is one that is
   * undefined: its form is open and nothing in it differs.
   */
  read: () => Entries<Entry | undefined>;
  subscribe: (onChange: () => void) => () => void;
  /** Receives all stored drafts, once. If absent, drafts are read one by one with `find`. */
  restore?: (found: Entries<Entry>) => void;
  /** Called when another window has changed or removed (undefined) a draft that was not edited here since. */
  onRemoteChange?: (name: string, entry: Entry | undefined) => unknown;
  /** While a request runs that may complete a draft, `stop` waits for its end. */
  isSending?: () => boolean;
  /** Without a merger, the changes of both windows are kept; of a field that both have changed, the later ones. */
  merger?: DraftMerger<Entry>;
}

export interface PersistedDrafts<Entry> {
  /** Returns the newest version of a draft, whichever window wrote it. For a form that opens now. */
  find: (name: string) => Promise<Entry | undefined>;
  /** Writes changes at once: late, they could remove what the user has typed again in another window. */
  write: () => void;
  stop: () => void;
}

let queue: Promise<unknown> = Promise.resolve();
/** Runs reads and writes in order, so that a new `persistDrafts` call sees what the previous one wrote. */
export function runInOrder<Result>(work: () => Promise<Result>): Promise<Result> {
  const done = queue.then(work);
  queue = done.catch(() => undefined);
  return done;
}

const textOf = (entry: unknown): string | undefined => JSON.stringify(entry);
function setOrDelete<Value>(map: Map<string, Value>, name: string, value: Value | undefined): void {
  if (value === undefined) map.delete(name);
  else map.set(name, value);
}

/**
 * Stores a user's unfinished input on the device, so that it survives reloads and restarts. Writes only what
 * changed in this window. Must not be used for secrets: stored drafts are readable.
 */
export function persistDrafts<Entry>(source: DraftSource<Entry>): PersistedDrafts<Entry> {
  const { read, subscribe, restore, onRemoteChange, isSending = () => false, merger } = source;
  const device = openDraftStore<Entry>(source);
  /** This window's drafts at the last write, as JSON; null until they are restored. */
  let seen: Map<string, string> | null = null;
  /** This window's drafts as stored on the device, as far as this window knows. */
  const stored = new Map<string, Entry>();
  /** Drafts whose last write waits for others. It merges what another window has written since. */
  const waiting = new Map<string, Entry | undefined>();
  /** The name of a draft that was read for a form that is about to open. */
  let opening: string | undefined;
  let hasStopped = false;
  let timer: ReturnType<typeof setTimeout> | undefined;

  function initialize(entries: Entries<Entry | undefined>): void {
    seen = new Map();
    for (const [name, entry] of Object.entries(entries)) {
      setOrDelete(seen, name, textOf(entry));
      setOrDelete(stored, name, entry);
    }
  }

  /** Writes a draft. What other windows have added to it since stays. */
  async function store(name: string, own: Entry | undefined): Promise<void> {
    const onDevice = await device.find(name).finally(() => {
      if (waiting.get(name) === own) waiting.delete(name);
    });
    const before = stored.get(name);
    const isChangedElsewhere = onDevice !== undefined && textOf(onDevice) !== textOf(before);
    let next = own;
    if (isChangedElsewhere && merger) next = merger.replace(onDevice, before, own);
    else if (isChangedElsewhere) next = own === undefined ? onDevice : rebase(before, own, onDevice);
    if (textOf(next) !== textOf(onDevice)) await device.change(name, onDevice, next);
    setOrDelete(stored, name, own);
    if (own !== undefined && !merger) handleRemoteChange(name, own, next);
  }
  function write(): void {
    clearTimeout(timer);
    timer = undefined;
    window.removeEventListener('pagehide', write);
    if (!seen) return;
    const entries = read();
    for (const name of new Set([...seen.keys(), ...Object.keys(entries)])) {
      const entry = entries[name];
      if (textOf(entry) === seen.get(name)) continue;
      setOrDelete(seen, name, textOf(entry));
      waiting.set(name, entry);
      // The storage has logged the failure, and the text is still on the screen.
      runInOrder(() => store(name, entry)).catch(() => undefined);
    }
  }
  function writeSoon(): void {
    // From now on, the device follows the form that was opened with this draft.
    if (seen && opening !== undefined && opening in read()) {
      setOrDelete(seen, opening, textOf(stored.get(opening)));
      opening = undefined;
    }
    if (timer) return;
    timer = setTimeout(write, WRITE_MS);
    window.addEventListener('pagehide', write);
  }

  function handleRemoteChange(name: string, before: Entry | undefined, after: Entry | undefined): void {
    if (!seen || waiting.has(name)) return;
    const entry = read()[name];
    const isInSync = (other: Entry | undefined) =>
      textOf(other) === textOf(entry) ||
      Boolean(merger && other !== undefined && entry !== undefined && merger.contains(other, entry));
    // Drafts that were taken over may differ from the stored ones.
    const isUnchanged =
      entry !== undefined && textOf(entry) === seen.get(name) && textOf(before) === textOf(stored.get(name));
    // Text typed here since is not overwritten; the next write merges it or replaces the stored one.
    if (isInSync(after) || !(isInSync(before) || isUnchanged)) return;
    onRemoteChange?.(name, after);
    const updated = read()[name];
    if (textOf(updated) === textOf(entry)) return;
    setOrDelete(seen, name, textOf(updated));
    // Of a merged draft, only the part that was taken over belongs to this window.
    setOrDelete(stored, name, updated === undefined || merger ? updated : after);
  }

  // Drafts left in memory by an earlier call are stored too, and may have been changed there.
  if (!restore) initialize(read());
  else
    void runInOrder(device.findAll)
      .catch((): Entries<Entry> => ({}))
      .then((found) => {
        if (hasStopped) return;
        initialize(found);
        restore(found);
        writeSoon();
      });

  const unsubscribers = [subscribe(writeSoon), device.subscribe(handleRemoteChange)];
  function stopNow(): void {
    for (const unsubscribe of unsubscribers) unsubscribe();
    write();
    hasStopped = true;
  }
  return {
    async find(name) {
      write();
      const entry = await runInOrder(() => device.find(name));
      handleRemoteChange(name, stored.get(name), entry);
      if (entry !== undefined && !(name in read())) {
        stored.set(name, entry);
        opening = name;
      }
      return entry;
    },
    write,
    stop() {
      write();
      if (!isSending()) return stopNow();
      const stopWaiting = subscribe(() => {
        if (isSending()) return;
        stopWaiting();
        stopNow();
      });
    },
  };
}
