import type { ChatId, MessageId } from '../types';

/** Ids of stream frames are two numbers, "17-12", and rise: 17-12 is newer than 17-3. */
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

export const buildEventIdCacheKey = (chatId: ChatId, messageId?: MessageId | null): string =>
  messageId === undefined || messageId === null || messageId === ''
    ? String(chatId)
    : `${chatId}:${messageId}`;

/** Up to which frame the chats' messages are complete. Entries never move back; a restart forgets them. */
export class StreamEventIdStore {
  readonly #eventIdCache = new Map<string, string>();

  /** Where a stream of this chat goes on. */
  resolveStoredEventId(chatId: ChatId, messageId?: MessageId | null): EventId {
    return newerEventId(
      this.#eventIdCache.get(buildEventIdCacheKey(chatId, messageId)),
      this.#eventIdCache.get(buildEventIdCacheKey(chatId)),
    );
  }

  /** Up to which frame this one answer is complete here; nothing when its text came from elsewhere. */
  ofMessage = (chatId: ChatId, messageId: MessageId): EventId =>
    this.#eventIdCache.get(buildEventIdCacheKey(chatId, messageId));

  storeEventId(chatId: ChatId, eventId: EventId, messageId?: MessageId | null): void {
    const newest = newerEventId(this.resolveStoredEventId(chatId, messageId), eventId);
    if (!newest) return;
    this.#eventIdCache.set(buildEventIdCacheKey(chatId, messageId), newest);
    this.#eventIdCache.set(buildEventIdCacheKey(chatId), newest);
  }

  clear(): void {
    this.#eventIdCache.clear();
  }
}
