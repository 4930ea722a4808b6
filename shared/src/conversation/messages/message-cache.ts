import type { ChatId, ChatMessage, MessageId } from '../types';
import { findLastMessageIndex } from './find-message';
import { stampMessagesWithChatId } from './chat-id';
import { Listeners } from './listeners';

const LISTENER_ERROR = '[ChatContext] Error in listener callback:';
const EMPTY: ChatMessage[] = [];

/**
 * The messages of all chats in memory. Listeners of a chat receive its new list; listeners of a message are
 * called only when that message has changed, so a growing answer re-renders one row.
 */
export class ChatMessageCache {
  readonly #memoryCache = new Map<string, ChatMessage[]>();
  readonly #chatListeners = new Listeners<ChatMessage[]>(LISTENER_ERROR);
  readonly #messageListeners = new Map<string, Listeners<undefined>>();

  /** Returns the same empty list while there are no messages. */
  read = (chatId: ChatId): ChatMessage[] => this.#memoryCache.get(String(chatId)) ?? EMPTY;
  has = (chatId: ChatId): boolean => this.#memoryCache.has(String(chatId));
  chats = (): [string, ChatMessage[]][] => [...this.#memoryCache];

  write(chatId: ChatId, messages: ChatMessage[]): ChatMessage[] {
    const stamped = stampMessagesWithChatId(messages, chatId);
    this.#publish(chatId, stamped);
    return stamped;
  }

  /** Changes the list without adding chat ids; used by the stream, which adds them to its own messages. */
  change(chatId: ChatId, change: (messages: ChatMessage[]) => ChatMessage[]): void {
    const before = this.read(chatId);
    const after = change(before);
    if (after !== before) this.#publish(chatId, after);
  }

  /** Removes a chat without notifying listeners. A screen that shows it is empty as soon as it renders again. */
  drop(chatId: ChatId): void {
    this.#memoryCache.delete(String(chatId));
  }

  subscribeToChat(chatId: ChatId, listener: (messages: ChatMessage[]) => void): () => void {
    return this.#chatListeners.add(String(chatId), listener);
  }

  subscribeToMessage(chatId: ChatId, id: MessageId, listener: () => void): () => void {
    const key = String(chatId);
    const listeners = this.#messageListeners.get(key) ?? new Listeners<undefined>(LISTENER_ERROR);
    this.#messageListeners.set(key, listeners);
    return listeners.add(String(id), listener);
  }

  find(chatId: ChatId, id: MessageId): ChatMessage | undefined {
    const messages = this.read(chatId);
    return messages[findLastMessageIndex(messages, id)];
  }

  #publish(chatId: ChatId, messages: ChatMessage[]): void {
    const key = String(chatId);
    const before = this.read(chatId);
    this.#memoryCache.set(key, messages);
    const listeners = this.#messageListeners.get(key);
    if (listeners) for (const id of changedIds(before, messages)) listeners.notify(id, undefined);
    this.#chatListeners.notify(key, messages);
  }
}

/** Returns the ids of changed and removed messages, compared by identity. */
function changedIds(before: ChatMessage[], after: ChatMessage[]): Set<string> {
  const ids = new Set<string>();
  for (let index = 0; index < Math.max(before.length, after.length); index++) {
    const [oldMessage, newMessage] = [before[index], after[index]];
    if (oldMessage === newMessage) continue;
    if (oldMessage) ids.add(String(oldMessage.id));
    if (newMessage) ids.add(String(newMessage.id));
  }
  return ids;
}
