import { isHandoffSessionActive } from '@/core/session';
import { getGlobalStorageManager, type StorageOptions } from '@/core/storage';
import { STORAGE_NAMESPACES } from '@/platform/storage-keys';
import type { ChatId, ChatMessage } from '../types';
import { readMessages } from './read-message';
import { isUnsent } from './unsent-messages';

const STORAGE_KEY_PREFIX = 'chat_messages_';
const MAX_STORED_MESSAGES_PER_CHAT = 120;
/** The storage drops longer values unread; with few, very long messages the oldest ones give way. */
const MAX_STORED_LENGTH = 900_000;
const OWNER_KEY = 'messages_owner';
const IN_CHAT = { namespace: 'chat', type: 'local' } as const;
/** A full store gives up copies of chats. Unsent messages exist nowhere else, so they stand among the drafts as well. */
const IN_DRAFTS = { namespace: STORAGE_NAMESPACES.DRAFT, type: 'local' } as const;

const keyOf = (chatId: ChatId): string => `${STORAGE_KEY_PREFIX}${chatId}`;

export function trimMessagesForStorage(messages: ChatMessage[]): ChatMessage[] {
  const newest =
    messages.length > MAX_STORED_MESSAGES_PER_CHAT ? messages.slice(-MAX_STORED_MESSAGES_PER_CHAT) : messages;
  let length = 0;
  const tooOld = newest.findLastIndex(
    (message) => (length += JSON.stringify(message).length) > MAX_STORED_LENGTH,
  );
  return tooOld < 0 ? newest : newest.slice(tooOld + 1);
}

/** Failures are logged and leave the messages in memory alone. */
async function attempt<Result>(failed: string, work: () => Promise<Result>): Promise<Result | null> {
  try {
    return await work();
  } catch (error) {
    console.error(failed, error);
    return null;
  }
}

/** The newest messages of each chat, kept on the device across restarts for the one user they belong to. */
export class StoredMessages {
  #owned: Promise<unknown> = Promise.resolve();
  #owner: string | undefined;

  /**
   * Copies of another user are removed before anything else is read or written. Who only looks at an account leaves none
   * of it here, and keeps those of their own.
   */
  claim(userId: string): Promise<unknown> {
    const before = this.#owned;
    this.#owner = userId;
    if (isHandoffSessionActive()) return before;
    this.#owned = attempt('Failed to check whose messages are stored:', async () => {
      await before;
      const storage = getGlobalStorageManager();
      if ((await storage.get(OWNER_KEY, IN_CHAT)) === userId) return;
      await removeCopies();
      await storage.set(OWNER_KEY, userId, IN_CHAT);
    });
    return this.#owned;
  }

  async getMessagesFromStorageAsync(chatId: ChatId): Promise<ChatMessage[] | null> {
    await this.#owned;
    return attempt('Failed to read messages from storage:', async () => {
      if (!(await this.#isOwn())) return null;
      const storage = getGlobalStorageManager();
      const stored =
        (await storage.get(keyOf(chatId), IN_CHAT)) ??
        (await storage.get(this.#unsentKey(chatId), IN_DRAFTS));
      return Array.isArray(stored) ? readMessages(stored) : null;
    });
  }

  async saveMessagesToStorage(chatId: ChatId, messages: ChatMessage[]): Promise<void> {
    await this.#owned;
    await attempt('Failed to save messages to storage:', async () => {
      if (!(await this.#isOwn())) return;
      const storage = getGlobalStorageManager();
      const unsent = messages.filter(isUnsent);
      try {
        await storage.set(keyOf(chatId), trimMessagesForStorage(messages), IN_CHAT);
      } finally {
        if (unsent.length) await storage.set(this.#unsentKey(chatId), unsent, IN_DRAFTS);
        else await storage.remove(this.#unsentKey(chatId), IN_DRAFTS);
      }
    });
  }

  async removeMessagesFromStorage(chatId: ChatId): Promise<void> {
    await this.#owned;
    await attempt('Failed to remove messages from storage:', async () => {
      await getGlobalStorageManager().remove(this.#unsentKey(chatId), IN_DRAFTS);
      await getGlobalStorageManager().remove(keyOf(chatId), IN_CHAT);
    });
  }

  /** Removes the copies of all chats and leaves unsent messages. Rejects when removing fails. */
  async removeSent(): Promise<void> {
    await this.#owned;
    await removeCopies();
  }

  /** Rejects when something has stayed: whoever asks for it is told. */
  async removeAll(): Promise<void> {
    await this.#owned;
    await removeCopies();
    await remove(this.#unsentKey(), IN_DRAFTS);
  }

  /** Number of stored lists and their size at two bytes a character. */
  async measure(): Promise<{ count: number; bytes: number }> {
    const keys =
      (await attempt('Failed to get cache stats from storage:', () => keysWith(STORAGE_KEY_PREFIX))) ?? [];
    const sizes = await Promise.all(
      keys.map((key) =>
        getGlobalStorageManager()
          .get(key, IN_CHAT)
          .then((value) => 2 * JSON.stringify(value).length)
          .catch(() => 0),
      ),
    );
    return { count: keys.length, bytes: sizes.reduce((sum, size) => sum + size, 0) };
  }

  /** Of one chat, or how the keys of all begin. They are kept for each user apart, as other drafts are. */
  #unsentKey(chatId: ChatId = ''): string {
    return `unsent-messages_${this.#owner ?? ''}_${chatId}`;
  }

  /** Another window may have claimed the device's copies for its user meanwhile. */
  async #isOwn(): Promise<boolean> {
    if (this.#owner === undefined) return true;
    const owner = await getGlobalStorageManager().get(OWNER_KEY, IN_CHAT);
    if (owner !== null || isHandoffSessionActive()) return owner === this.#owner;
    // A full store gives up whatever the service could send again, this note as well.
    await getGlobalStorageManager().set(OWNER_KEY, this.#owner, IN_CHAT);
    return true;
  }
}

const keysWith = async (prefix: string): Promise<string[]> =>
  (await getGlobalStorageManager().getAllKeys()).filter((key) => key.startsWith(prefix));

async function remove(prefix: string, options: StorageOptions): Promise<void> {
  const keys = await keysWith(prefix);
  if (keys.length)
    await getGlobalStorageManager().batch(keys.map((key) => ({ type: 'remove' as const, key, options })));
}
const removeCopies = (): Promise<void> => remove(STORAGE_KEY_PREFIX, IN_CHAT);
