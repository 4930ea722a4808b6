import type { ChatId, MessageId } from '../types';

/** Compares ids of stream frames. They are two ascending numbers, "17-12": 17-12 is newer than 17-3. */
export function compareStreamEventIds(one: string, other: string): number {
  const [a = 0, b = 0] = one.split('-').map(Number);
  const [c = 0, d = 0] = other.split('-').map(Number);
  return a - c || b - d;
}

type EventId = string | undefined;
export function newerEventId(one: EventId, other: EventId): EventId {
  if (!one || !other) return one || other || undefined;
  return compareStreamEventIds(one, other) >= 0 ? one : other;
}

const messageKey = (chatId: ChatId, messageId: MessageId): string => `${chatId}:${messageId}`;

/** Stores the last frame that is included in the messages. Only moves forward; lost at a restart. */
export class StreamEventIdStore {
  readonly #byChat = new Map<string, string>();
  readonly #byMessage = new Map<string, string>();

  /** Returns the event id after which a stream of this chat continues. */
  resolveStoredEventId = (chatId: ChatId): EventId => this.#byChat.get(String(chatId));

  /** Returns the last frame included in this answer; undefined if its text did not come from a stream. */
  ofMessage = (chatId: ChatId, messageId: MessageId): EventId =>
    this.#byMessage.get(messageKey(chatId, messageId));

  storeEventId(chatId: ChatId, eventId: EventId, messageId?: MessageId | null): void {
    const newest = newerEventId(this.resolveStoredEventId(chatId), eventId);
    if (!newest) return;
    this.#byChat.set(String(chatId), newest);
    if (messageId) this.#byMessage.set(messageKey(chatId, messageId), newest);
  }

  clear(): void {
    this.#byChat.clear();
    this.#byMessage.clear();
  }
}
