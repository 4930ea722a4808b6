import { isHandoffSessionActive } from '@/core/session';
import { getGlobalStorageManager } from '@/core/storage';
import type { ChatId, ChatMessage } from '../types';
import { readMessages } from './read-message';
import { isUnsent } from './unsent-messages';

const STORAGE_KEY_PREFIX = 'chat_messages_';
const MAX_STORED_MESSAGES_PER_CHAT = 120;
/** The storage drops longer values unread; with few, very long messages the oldest ones give way. */
const MAX_STORED_LENGTH = 900_000;
const OWNER_KEY = 'messages_owner';
const IN_CHAT = { namespace: 'chat', type: 'local' } as const;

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
      await remove(await listKeys());
      await storage.set(OWNER_KEY, userId, IN_CHAT);
    });
    return this.#owned;
  }

  async getMessagesFromStorageAsync(chatId: ChatId): Promise<ChatMessage[] | null> {
    await this.#owned;
    return attempt('Failed to read messages from storage:', async () => {
      if (!(await this.#isOwn())) return null;
      const stored = await getGlobalStorageManager().get<unknown[]>(keyOf(chatId), IN_CHAT);
      return Array.isArray(stored) ? readMessages(stored) : null;
    });
  }

  async saveMessagesToStorage(chatId: ChatId, messages: ChatMessage[]): Promise<void> {
    await this.#owned;
    await attempt('Failed to save messages to storage:', async () => {
      if (await this.#isOwn())
        await getGlobalStorageManager().set(keyOf(chatId), trimMessagesForStorage(messages), IN_CHAT);
    });
  }

  async removeMessagesFromStorage(chatId: ChatId): Promise<void> {
    await this.#owned;
    await attempt('Failed to remove messages from storage:', () =>
      getGlobalStorageManager().remove(keyOf(chatId), IN_CHAT),
    );
  }

  /** Removes the copies of all chats but those that hold an unsent message. Rejects when removing fails. */
  async removeSent(): Promise<void> {
    await this.#owned;
    const keys = await listKeys();
    const lists = await Promise.all(
      keys.map((key) =>
        getGlobalStorageManager()
          .get(key, IN_CHAT)
          .catch(() => null),
      ),
    );
    await remove(keys.filter((_, at) => !holdsUnsent(lists[at])));
  }

  /** Rejects when something has stayed: whoever asks for it is told. */
  async removeAll(): Promise<void> {
    await this.#owned;
    await remove(await listKeys());
  }

  /** Number of stored lists and their size at two bytes a character. */
  async measure(): Promise<{ count: number; bytes: number }> {
    const keys = (await attempt('Failed to get cache stats from storage:', listKeys)) ?? [];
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

const holdsUnsent = (list: unknown): boolean => Array.isArray(list) && readMessages(list).some(isUnsent);

async function remove(keys: readonly string[]): Promise<void> {
  if (keys.length)
    await getGlobalStorageManager().batch(
      keys.map((key) => ({ type: 'remove' as const, key, options: IN_CHAT })),
    );
}

const listKeys = async (): Promise<string[]> =>
  (await getGlobalStorageManager().getAllKeys()).filter((key) => key.startsWith(STORAGE_KEY_PREFIX));
