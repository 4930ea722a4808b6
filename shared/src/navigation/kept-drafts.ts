import type { StoreApi } from 'zustand';
import type { AuthContextValue } from '@/core/auth';
import { getGlobalStorageManager, type StorageOptions } from '@/core/storage';
import { onDraftRemoved } from '@/core/storage/draft-removed';
import { STORAGE_NAMESPACES } from '@/platform/storage-keys';
import { boxOf, draftKey, inFrontOf, withDraft, type Drafts } from './drafts';
import type { NavigationContextValue } from './navigation-state';

const WRITE_MS = 400;
const GUEST = 'guest';

/** A guest's texts last as long as the window: until the way through a sign-in page is over. */
const placeOf = (owner: string): StorageOptions => ({
  namespace: STORAGE_NAMESPACES.DRAFT,
  type: owner === GUEST ? 'session' : 'local',
});
const prefixOf = (owner: string): string => `${owner}_`;

async function readDrafts(owner: string): Promise<Drafts> {
  const storage = getGlobalStorageManager();
  const prefix = prefixOf(owner);
  // In this order a sent text comes after the box it left, and goes in front of it.
  const keys = (await storage.getAllKeys()).filter((key) => key.startsWith(prefix)).toSorted();
  const texts = await Promise.all(keys.map((key) => storage.get(key, placeOf(owner))));
  return Object.fromEntries(
    keys.flatMap((key, at) => {
      const text = texts[at];
      return typeof text === 'string' ? [[key.slice(prefix.length), text]] : [];
    }),
  );
}

/** Each chat has an entry of its own, so that two windows do not take each other's texts away. */
function writeChanges(owner: string, before: Drafts, after: Drafts): void {
  const storage = getGlobalStorageManager();
  for (const chat of new Set([...Object.keys(before), ...Object.keys(after)])) {
    if (before[chat] === after[chat]) continue;
    const key = prefixOf(owner) + chat;
    const done = after[chat]
      ? storage.set(key, after[chat], placeOf(owner))
      : storage.remove(key, placeOf(owner));
    // The storage has logged it; the text is still in its box.
    done.catch(() => undefined);
  }
}

/** Texts that this window has written and another one has since emptied or written over: at the next start both are there. */
async function bringTogether(owner: string, own: Drafts): Promise<void> {
  const storage = getGlobalStorageManager();
  const place = placeOf(owner);
  await Promise.all(
    Object.entries(own).map(async ([chat, text]) => {
      const key = prefixOf(owner) + chat;
      const other = (await storage.get<string>(key, place)) ?? '';
      if (!other.includes(text))
        await storage.set(key, text.includes(other) ? text : inFrontOf(other, text), place);
    }),
  );
}

/**
 * Keeps what is typed on the device, under the id of the user who wrote it, and brings it back after a restart; gives
 * the way to stop. A guest who signs in takes the texts along.
 */
export function keepDrafts(
  { getState, setState, subscribe }: StoreApi<NavigationContextValue>,
  auth: StoreApi<AuthContextValue>,
): () => void {
  let owner: string | null = null;
  /** What the device holds; nothing until that is known. */
  let kept: Drafts | null = null;
  /** What it held when this window was opened. */
  let found: Drafts = {};
  let timer: ReturnType<typeof setTimeout> | undefined;

  function write(): void {
    clearTimeout(timer);
    timer = undefined;
    const { drafts } = getState();
    if (owner === null || !kept || drafts === kept) return;
    writeChanges(owner, kept, drafts);
    kept = drafts;
  }
  async function begin(next: string): Promise<void> {
    if (owner !== null && kept) writeChanges(owner, kept, {});
    owner = next;
    kept = null;
    const read = await readDrafts(next).catch((): Drafts => ({}));
    if (owner !== next) return;
    found = read;
    kept = found;
    setState(({ drafts, selectedConversation }) => {
      let all = drafts;
      for (const [key, text] of Object.entries(found)) {
        const box = boxOf(key);
        all = withDraft(all, box, inFrontOf(text, all[box] ?? ''));
      }
      return { drafts: all, chatInput: all[draftKey(selectedConversation)] ?? '' };
    });
    write();
  }
  function leave(): void {
    const before = kept;
    write();
    if (owner === null || !before) return;
    const isOwn = ([chat, text]: [string, string]) => text === before[chat] && text !== found[chat];
    const own = Object.fromEntries(Object.entries(getState().drafts).filter(isOwn));
    bringTogether(owner, own).catch(() => undefined);
  }
  /** What another window has sent or emptied goes here too, or it would be asked twice. What was written on here stays. */
  function hear(chat: string, was: string): void {
    const { drafts, selectedConversation } = getState();
    if (!kept || drafts[chat] !== was) return;
    kept = withDraft(kept, chat, '');
    const isOpen = draftKey(selectedConversation) === chat;
    setState({ drafts: withDraft(drafts, chat, ''), ...(isOpen && { chatInput: '' }) });
  }
  function follow({ loading, authData }: AuthContextValue): void {
    const user = authData?.userId ?? GUEST;
    // Whoever comes after a user gets a store of their own.
    if (!loading && user !== owner && (owner === null || owner === GUEST)) void begin(user);
  }

  const stops = [
    auth.subscribe(follow),
    subscribe(({ drafts }, before) => {
      if (drafts !== before.drafts) timer ??= setTimeout(write, WRITE_MS);
    }),
    onDraftRemoved(() => prefixOf(owner ?? GUEST), hear),
  ];
  follow(auth.getState());
  window.addEventListener('pagehide', leave);
  return () => {
    for (const stop of stops) stop();
    window.removeEventListener('pagehide', leave);
    write();
    owner = null;
  };
}
