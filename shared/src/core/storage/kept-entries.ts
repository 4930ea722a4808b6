import { parseJsonObject } from '@/platform/json-object';
import { onReturn } from '@/platform/on-return';
import { STORAGE_NAMESPACES } from '@/platform/storage-keys';
import { onDraftRemoved } from './draft-removed';
import { getGlobalStorageManager } from './storage-factory';

const WRITE_MS = 400;
const PLACE = { namespace: STORAGE_NAMESPACES.DRAFT, type: 'local' } as const;
const DAY_MS = 24 * 60 * 60 * 1000;
/** Longer than any holiday on which the computer is off. By then it has been decided elsewhere, or what it belongs to is another. */
const LASTS_MS = 30 * DAY_MS;

type Entries<Entry> = Readonly<Record<string, Entry>>;

interface KeptEntries<Entry> {
  /** Names on the device begin with it: what is kept, and for whom. */
  prefix: string;
  /** Takes what the device holds, once. Nothing is written before. */
  restore: (found: Entries<Entry>) => void;
  /** All that is begun and not finished. What is missing here is taken off the device. */
  read: () => Entries<Entry>;
  subscribe: (onChange: () => void) => () => void;
  /** Another window, or a screen that was left, has finished an entry that stands here unchanged. */
  finished?: (name: string) => unknown;
  /** Something is on its way that may finish an entry: whoever stops meanwhile hears its end. */
  isSending?: () => boolean;
}

interface Keeper {
  prefix: string;
  /** An entry that somebody else has taken off the device, and the text that stood there. */
  hear: (name: string, was: string | undefined) => void;
}
/** All of this window: what a screen was left with may be finished while the next one shows it. */
const keepers = new Set<Keeper>();

/** Whoever comes right after somebody has stopped finds what that one has just written. */
let underWay: Promise<unknown> = Promise.resolve();

async function find<Entry>(prefix: string): Promise<Entries<Entry>> {
  await underWay;
  const storage = getGlobalStorageManager();
  const keys = (await storage.getAllKeys()).filter((key) => key.startsWith(prefix));
  const entries = await Promise.all(keys.map((key) => storage.get<Entry>(key, PLACE)));
  return Object.fromEntries(
    keys.flatMap((key, at) => {
      const entry = entries[at];
      return entry ? [[key.slice(prefix.length), entry] as const] : [];
    }),
  );
}

/**
 * Keeps on the device what a user has begun, for a month after the window was last used, so that it outlives a reload and a
 * restart; gives the way to stop.
 * Each entry stands alone, so that two windows do not take each other's away. Hand over nothing secret: it is readable there.
 */
export function keepEntries<Entry>({
  prefix,
  restore,
  read,
  subscribe,
  finished,
  isSending = () => false,
}: KeptEntries<Entry>): () => void {
  const storage = getGlobalStorageManager();
  /** What the device holds, as text; nothing until that is known. */
  let kept: Entries<string> | null = null;
  let hasStopped = false;
  let timer: ReturnType<typeof setTimeout> | undefined;

  const asTexts = (entries: Entries<Entry>): Entries<string> =>
    Object.fromEntries(Object.entries(entries).map(([name, entry]) => [name, JSON.stringify(entry)]));

  const put = (name: string, entry: Entry | undefined) =>
    storage.set(prefix + name, entry, { ...PLACE, expires: Date.now() + LASTS_MS });

  function write(): void {
    clearTimeout(timer);
    timer = undefined;
    window.removeEventListener('pagehide', write);
    if (!kept) return;
    const entries = read();
    const texts = asTexts(entries);
    for (const name of new Set([...Object.keys(kept), ...Object.keys(texts)])) {
      if (texts[name] === kept[name]) continue;
      const done = name in texts ? put(name, entries[name]) : storage.remove(prefix + name, PLACE);
      // A failure has been logged by the storage; what was typed is still on the screen.
      underWay = Promise.allSettled([underWay, done]);
      if (name in texts) continue;
      for (const other of keepers) if (other !== own && other.prefix === prefix) other.hear(name, kept[name]);
    }
    kept = texts;
  }
  /** A window stays open over a holiday: what stands in it must not be gone after the next restart. */
  async function renew(): Promise<void> {
    const there = new Set(await storage.getAllKeys());
    // What is there no more has been finished elsewhere.
    const held = Object.entries(read()).filter(([name]) => kept && name in kept && there.has(prefix + name));
    await Promise.allSettled(held.map(([name, entry]) => put(name, entry)));
  }
  function writeSoon(): void {
    if (timer) return;
    timer = setTimeout(write, WRITE_MS);
    window.addEventListener('pagehide', write);
  }

  function hear(name: string, was: string | undefined): void {
    if (!kept) return;
    const { [name]: _, ...others } = kept;
    kept = others;
    const now = asTexts(read())[name];
    if (now === was) finished?.(name);
    // What was written here since is another text, and went off the device with the first.
    else if (now !== undefined) writeSoon();
  }
  const own: Keeper = { prefix, hear };
  keepers.add(own);

  void find<Entry>(prefix)
    .catch((): Entries<Entry> => ({}))
    .then((found) => {
      if (hasStopped) return;
      kept = asTexts(found);
      restore(found);
      writeSoon();
    });
  const hearWindows = (name: string, item: string) =>
    hear(name, JSON.stringify(parseJsonObject(item)?.['value']));
  const stops = [
    subscribe(writeSoon),
    () => keepers.delete(own),
    onReturn(() => void (underWay = underWay.then(renew).catch(() => undefined)), DAY_MS),
    ...(finished ? [onDraftRemoved(() => prefix, hearWindows)] : []),
  ];
  const end = () => {
    for (const stop of stops) stop();
    write();
    hasStopped = true;
  };
  return () => {
    write();
    if (!isSending()) return end();
    const stopWaiting = subscribe(() => {
      if (isSending()) return;
      stopWaiting();
      end();
    });
  };
}
