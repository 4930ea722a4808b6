import { isHandoffSessionActive } from '@/core/session';
import { WriteQueue } from '@/core/session/write-queue';
import { getGlobalStorageManager, type StorageOptions } from '@/core/storage';
import { STORAGE_NAMESPACES } from '@/platform/storage-keys';
import type { ChatId, ChatMessage } from '../types';
import { findLastMessageIndex } from './find-message';
import { readMessages } from './read-message';
import { isUnsent } from './unsent-messages';

export const STORAGE_KEY_PREFIX = 'chat_messages_';
/** The tabs of a chat's panel, with the names of searches and companies (`chat/cards/panel/panel-cache.ts`). */
export const PANEL_KEY_PREFIX = 'chat_card_sidebar_v2_';
/** Whatever the device stores of chats, and must not outlast them or the session. */
const COPY_PREFIXES = [STORAGE_KEY_PREFIX, PANEL_KEY_PREFIX];
const MAX_STORED_MESSAGES_PER_CHAT = 120;
/** The storage does not read longer values, so the oldest messages are removed if they are very long. */
const MAX_STORED_LENGTH = 900_000;
const OWNER_KEY = 'messages_owner';
export const CHAT_OPTIONS = { namespace: 'chat', type: 'local' } as const;
const DRAFT_OPTIONS = { namespace: STORAGE_NAMESPACES.DRAFT, type: 'local' } as const;

const keyOf = (chatId: ChatId): string => `${STORAGE_KEY_PREFIX}${chatId}`;

function trimMessagesForStorage(messages: ChatMessage[]): ChatMessage[] {
  const newest = messages.slice(-MAX_STORED_MESSAGES_PER_CHAT);
  /** Added up from the newest message to the oldest. */
  let length = 0;
  const tooOld = newest.findLastIndex(
    (message) => (length += JSON.stringify(message).length) > MAX_STORED_LENGTH,
  );
  return tooOld < 0 ? newest : newest.slice(tooOld + 1);
}

/**
 * Stores a copy of each chat's latest messages on the device, for one user. Unsent messages exist only here, so they are also
 * stored as drafts: when the storage is full, it deletes copies of chats, but no drafts.
 */
export class StoredMessages {
  /** One at a time: a save must see which unsent messages the one before has stored. */
  readonly #queue = new WriteQueue();
  #owner: string | undefined;
  /** False after the user has signed out: chats that finish loading later leave no copies. */
  keepsCopies = true;
  /** Ids of the unsent messages that this window has stored. */
  readonly #ownUnsent = new Set<string>();
  /** Ids of those that it has read and shown. All others belong to other windows. */
  #shownUnsent: readonly string[] = [];

  /**
   * Sets the user, and removes another user's messages before anything else is read or written. A session that only
   * views another user's account (a "handoff") stores nothing and removes nothing.
   */
  async claim(userId: string): Promise<void> {
    this.#owner = userId;
    if (isHandoffSessionActive()) return;
    await this.#runLogged('Failed to check whose messages are stored:', async () => {
      const storage = getGlobalStorageManager();
      if ((await storage.get(OWNER_KEY, CHAT_OPTIONS)) === userId) return;
      await removeCopies();
      await storage.set(OWNER_KEY, userId, CHAT_OPTIONS);
    });
  }

  getMessagesFromStorageAsync(chatId: ChatId): Promise<ChatMessage[] | null> {
    return this.#runLogged('Failed to read messages from storage:', async () => {
      if (!(await this.#isOwn())) return null;
      const copy = await readStored(keyOf(chatId), CHAT_OPTIONS);
      const unsent = await readStored(this.#unsentKey(chatId), DRAFT_OPTIONS);
      // The copy is one window's. It may lack unsent messages of others, or have some that others have sent or deleted since.
      const current = copy.filter((message) => !isUnsent(message) || contains(unsent, message));
      return [...current, ...unsent.filter((message) => !contains(current, message))];
    });
  }

  async saveMessagesToStorage(chatId: ChatId, messages: ChatMessage[]): Promise<void> {
    // A message that is shown while this save waits is missing in its list, but was not deleted.
    const shown = this.#shownUnsent;
    await this.#runLogged('Failed to save messages to storage:', async () => {
      if (!(await this.#isOwn())) return;
      const storage = getGlobalStorageManager();
      const own = messages.filter(isUnsent);
      const onDevice = await readStored(this.#unsentKey(chatId), DRAFT_OPTIONS);
      const unsent = mergeUnsent(own, onDevice, new Set([...shown, ...this.#ownUnsent]));
      // First, because storing the copy may fail.
      if (unsent.length) await storage.set(this.#unsentKey(chatId), unsent, DRAFT_OPTIONS);
      else await storage.remove(this.#unsentKey(chatId), DRAFT_OPTIONS);
      for (const { id } of own) this.#ownUnsent.add(String(id));
      if (this.keepsCopies) await storage.set(keyOf(chatId), trimMessagesForStorage(messages), CHAT_OPTIONS);
    });
  }

  async removeMessagesFromStorage(chatId: ChatId): Promise<void> {
    await this.#runLogged('Failed to remove messages from storage:', async () => {
      await getGlobalStorageManager().remove(this.#unsentKey(chatId), DRAFT_OPTIONS);
      for (const prefix of COPY_PREFIXES)
        await getGlobalStorageManager().remove(`${prefix}${chatId}`, CHAT_OPTIONS);
    });
  }

  /** Removes all copies of chats, but not unsent messages. Rejects on errors. */
  removeSent(): Promise<void> {
    return this.#queue.run(removeCopies);
  }

  /** After signing out, whoever uses the device next must not read the chats. Unsent messages are kept. */
  async endCopies(): Promise<void> {
    if (isHandoffSessionActive()) return;
    this.keepsCopies = false;
    await this.#runLogged('Failed to remove the copies of chats:', removeCopies);
  }

  /** Removes everything. Rejects on errors, so that the caller can report them. */
  removeAll(): Promise<void> {
    return this.#queue.run(async () => {
      await removeCopies();
      await removeWithPrefix(this.#unsentKey(), DRAFT_OPTIONS);
    });
  }

  /** Call when messages that were read are shown. Those missing in later saves were sent or deleted here. */
  noteShown(messages: readonly ChatMessage[]): void {
    const ids = messages.filter(isUnsent).map(({ id }) => String(id));
    if (ids.length) this.#shownUnsent = [...new Set([...this.#shownUnsent, ...ids])];
  }

  /** Logs errors and returns null; the messages in memory are not affected. */
  #runLogged<Result>(failed: string, work: () => Promise<Result>): Promise<Result | null> {
    return this.#queue.run(work).catch((error: unknown) => {
      console.error(failed, error);
      return null;
    });
  }

  /**
   * Returns the key for a chat's unsent messages, or the prefix of all these keys. Includes the user, like
   * all drafts.
   */
  #unsentKey(chatId: ChatId = ''): string {
    return `unsent-messages_${this.#owner ?? ''}_${chatId}`;
  }

  /** Whether the device's copies still belong to this user. Another window may have signed in another one. */
  async #isOwn(): Promise<boolean> {
    if (this.#owner === undefined) return true;
    const owner = await getGlobalStorageManager().get(OWNER_KEY, CHAT_OPTIONS);
    if (owner !== null || isHandoffSessionActive()) return owner === this.#owner;
    // A full storage may also have removed the owner's entry.
    await getGlobalStorageManager().set(OWNER_KEY, this.#owner, CHAT_OPTIONS);
    return true;
  }
}

const contains = (messages: readonly ChatMessage[], { id }: ChatMessage): boolean =>
  findLastMessageIndex(messages, id) >= 0;
/** Merges a window's unsent messages with those on the device. */
function mergeUnsent(
  own: readonly ChatMessage[],
  onDevice: readonly ChatMessage[],
  known: ReadonlySet<string>,
): ChatMessage[] {
  const isKnown = ({ id }: ChatMessage) => known.has(String(id));
  const ofOtherWindows = onDevice.filter((message) => !isKnown(message) && !contains(own, message));
  // One that is known but no longer on the device was sent or deleted by another window.
  const stillUnsent = own.filter((message) => !isKnown(message) || contains(onDevice, message));
  return [...ofOtherWindows, ...stillUnsent];
}
async function readStored(key: string, options: StorageOptions): Promise<ChatMessage[]> {
  const stored = await getGlobalStorageManager().get(key, options);
  return Array.isArray(stored) ? readMessages(stored) : [];
}

export const keysWith = async (prefix: string): Promise<string[]> =>
  (await getGlobalStorageManager().getAllKeys()).filter((key) => key.startsWith(prefix));

async function removeWithPrefix(prefix: string, options: StorageOptions): Promise<void> {
  const keys = await keysWith(prefix);
  if (keys.length)
    await getGlobalStorageManager().batch(keys.map((key) => ({ type: 'remove' as const, key, options })));
}
async function removeCopies(): Promise<void> {
  for (const prefix of COPY_PREFIXES) await removeWithPrefix(prefix, CHAT_OPTIONS);
}
