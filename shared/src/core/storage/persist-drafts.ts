import { onReturn } from '@/platform/on-return';
import { openDraftStore, type DraftLocation } from './draft-store';

const WRITE_MS = 400;
const DAY_MS = 24 * 60 * 60 * 1000;

type Entries<Entry> = Readonly<Record<string, Entry>>;

/** How two windows share an entry that both write. */
export interface DraftMerger<Entry> {
  /** Whether what this window wrote still stands in the entry. */
  contains: (there: Entry, own: Entry) => boolean;
  /** Puts what is written now in the place of what this window wrote before, and leaves the rest. */
  replace: (there: Entry, before: Entry | undefined, now: Entry | undefined) => Entry | undefined;
}

export interface DraftSource<Entry> extends DraftLocation {
  /** Everything that is begun and not finished in this window. What disappears from it is removed from the device. */
  read: () => Entries<Entry>;
  subscribe: (onChange: () => void) => () => void;
  /** Takes all that the device holds, once. Without it, entries are read one by one with `find`. */
  restore?: (found: Entries<Entry>) => void;
  /** Another window has changed an entry that was not touched here since, or finished it: then there is none. */
  onRemoteChange?: (name: string, entry: Entry | undefined) => unknown;
  /** A request may still finish an entry: the keeper stops after it. */
  isSending?: () => boolean;
  /** Without it, the last window to write an entry wins. */
  merger?: DraftMerger<Entry>;
}

export interface PersistedDrafts<Entry> {
  /** The newest state of an entry, whichever window wrote it. For a form that opens now. */
  find: (name: string) => Promise<Entry | undefined>;
  stop: () => void;
}

let underWay: Promise<unknown> = Promise.resolve();
/** Reads and writes one after another, so that a new keeper finds what the former one has just written. */
export function runInOrder<Result>(work: () => Promise<Result>): Promise<Result> {
  const done = underWay.then(work);
  underWay = done.catch(() => undefined);
  return done;
}

const textOf = (entry: unknown): string | undefined => JSON.stringify(entry);
function put<Value>(map: Map<string, Value>, name: string, value: Value | undefined): void {
  if (value === undefined) map.delete(name);
  else map.set(name, value);
}

/**
 * Keeps on the device what a user has begun, so that it outlives a reload and a restart. Only what was changed in this window
 * is written. Hand over nothing secret: it is readable there.
 */
export function persistDrafts<Entry>(kept: DraftSource<Entry>): PersistedDrafts<Entry> {
  const { read, subscribe, restore, onRemoteChange: follow, isSending = () => false, merger: joining } = kept;
  const device = openDraftStore<Entry>(kept);
  /** The entries of this window at the last look, as text; nothing until they are restored. */
  let seen: Map<string, string> | null = null;
  /** What of them stands on the device, as far as this window knows. */
  const stored = new Map<string, Entry>();
  /** Read for a form that is not open yet. */
  let opening: string | undefined;
  let hasStopped = false;
  let timer: ReturnType<typeof setTimeout> | undefined;

  function beginWith(entries: Entries<Entry>): void {
    seen = new Map();
    for (const [name, entry] of Object.entries(entries)) {
      put(seen, name, textOf(entry));
      stored.set(name, entry);
    }
  }

  /** Changes an entry from what this window left there; what others have written since stays. */
  async function store(name: string, now: Entry | undefined): Promise<void> {
    const there = await device.find(name);
    const before = stored.get(name);
    const isOthers = there !== undefined && textOf(there) !== textOf(before);
    let next = now;
    if (isOthers && joining) next = joining.replace(there, before, now);
    else if (isOthers && now === undefined) next = there;
    if (textOf(next) !== textOf(there)) await device.change(name, there, next);
    put(stored, name, now);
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
      put(seen, name, textOf(entry));
      // A failure has been logged by the storage; what was typed is still on the screen.
      runInOrder(() => store(name, entry)).catch(() => undefined);
    }
  }
  function writeSoon(): void {
    const opened = opening === undefined ? undefined : read()[opening];
    // From now on it is removed from the device when it is finished here.
    if (opening !== undefined && opened !== undefined) {
      seen?.set(opening, textOf(opened) ?? '');
      opening = undefined;
    }
    if (timer) return;
    timer = setTimeout(write, WRITE_MS);
    window.addEventListener('pagehide', write);
  }

  function hear(name: string, was: Entry | undefined, now: Entry | undefined): void {
    if (!seen) return;
    const entry = read()[name];
    const isIn = (there: Entry | undefined) =>
      textOf(there) === textOf(entry) ||
      Boolean(joining && there !== undefined && entry !== undefined && joining.contains(there, entry));
    // What was typed here meanwhile is another text: writing puts it beside the other, or in its place.
    if (isIn(now) || !isIn(was)) return;
    follow?.(name, now);
    const followed = read()[name];
    if (textOf(followed) === textOf(entry)) return;
    put(seen, name, textOf(followed));
    // Of a joined entry only the part that was taken over is this window's own.
    put(stored, name, followed === undefined || joining ? followed : now);
  }

  // What an earlier keeper has left in memory stands on the device, too, and may have been changed there.
  if (!restore) beginWith(read());
  else
    void runInOrder(device.findAll)
      .catch((): Entries<Entry> => ({}))
      .then((found) => {
        if (hasStopped) return;
        beginWith(found);
        restore(found);
        writeSoon();
      });

  /** A window stays open over a holiday: what stands in it must not be gone after the next restart. */
  const renew = () => {
    const entries = Object.entries(read()).filter(([name]) => seen?.has(name));
    runInOrder(() => device.renew(Object.fromEntries(entries))).catch(() => undefined);
  };
  const stops = [
    subscribe(writeSoon),
    device.follow(hear),
    ...(kept.isPermanent ? [] : [onReturn(renew, DAY_MS)]),
  ];
  function end(): void {
    for (const stop of stops) stop();
    write();
    hasStopped = true;
  }
  return {
    async find(name) {
      write();
      const entry = await runInOrder(() => device.find(name));
      hear(name, stored.get(name), entry);
      if (entry !== undefined && read()[name] === undefined) {
        stored.set(name, entry);
        opening = name;
      }
      return entry;
    },
    stop() {
      write();
      if (!isSending()) return end();
      const stopWaiting = subscribe(() => {
        if (isSending()) return;
        stopWaiting();
        end();
      });
    },
  };
}
