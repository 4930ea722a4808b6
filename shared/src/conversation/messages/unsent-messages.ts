import { CLOCK_TOLERANCE_MS, readUtc } from '@/platform/time';
import { composerQuoteKey } from '../merge-composer-quotes';
import type { ChatId, ChatMessage, MessageId, SearchOptions } from '../types';
import { findLastMessageIndex, replaceAt } from './find-message';
import type { ChatMessageCache } from './message-cache';

/** Whether a user's message is not confirmed by the service: it is being sent or has failed. */
export const isUnsent = (message: ChatMessage): boolean =>
  message.type === 'USER' && Boolean(message.waiting || message.failed);

/** Returns a message that is sent now. One that is sent again keeps its id, by which the service recognizes it. */
export const asBeingSent = (message: ChatMessage): ChatMessage => ({
  ...message,
  created_at: new Date().toISOString(),
  waiting: true,
  failed: false,
  refusal: undefined,
});

/** Stores that nothing precedes the messages of a chat, which is known to be empty at the service. */
export const markFirst = (messages: ChatMessageCache, chatId: ChatId): void =>
  messages.change(chatId, (list) => list.map((message) => ({ ...message, after: null })));
/** Stores which message precedes one that is about to be sent, unless an earlier attempt has stored it. */
export const markPlace = (messages: ChatMessageCache, chatId: ChatId, id: MessageId): void =>
  messages.change(chatId, (list) => {
    const last = list.findLast((message) => !isUnsent(message));
    return replaceAt(list, findLastMessageIndex(list, id), (message) =>
      last && message.after === undefined ? { ...message, after: last.id } : message,
    );
  });
/** Stores how a message is sent. */
export const markOptions = (
  messages: ChatMessageCache,
  chatId: ChatId,
  id: MessageId,
  { is_tendata_enabled, is_hunter_enabled, contacts_choice, execution_source }: SearchOptions,
): void =>
  messages.change(chatId, (list) =>
    replaceAt(list, findLastMessageIndex(list, id), (message) => ({
      ...message,
      sentWith: { is_tendata_enabled, is_hunter_enabled, contacts_choice, execution_source },
    })),
  );
export const wasSentBefore = (
  messages: ChatMessageCache,
  chatId: ChatId,
  id: MessageId | null | undefined,
): boolean => messages.find(chatId, id ?? '')?.after !== undefined;

/** Messages without text are sent as "empty". */
const normalizedText = ({ message }: ChatMessage): string => {
  const text = (message ?? '').trim();
  return text === 'empty' ? '' : text;
};
/** A message without companies may be a copy of one with companies. */
function referToDifferentCompanies({ quotes: one }: ChatMessage, { quotes: other }: ChatMessage): boolean {
  const keys = new Set(one?.map(composerQuoteKey));
  return keys.size > 0 && !!other?.length && !other.some((quote) => keys.has(composerQuoteKey(quote)));
}
/** Whether two messages have the same text and companies. */
export const isSameQuestion = (one: ChatMessage, other: ChatMessage): boolean =>
  normalizedText(one) === normalizedText(other) && !referToDifferentCompanies(one, other);
const companiesOf = ({ quotes }: ChatMessage): string =>
  (quotes ?? []).map(composerQuoteKey).toSorted().join();
const time = (message: ChatMessage): number => readUtc(message.created_at)?.getTime() ?? Number.NaN;
const isOlder = (one: ChatMessage, other: ChatMessage): boolean =>
  time(one) < time(other) - CLOCK_TOLERANCE_MS;

/**
 * Maps unsent messages to their copies if the service has stored them after all. A copy is a new message with the same content at
 * the same position.
 */
export function findStoredCopies(local: ChatMessage[], stored: ChatMessage[]): Map<ChatMessage, ChatMessage> {
  const copies = new Map<ChatMessage, ChatMessage>();
  if (!local.some(isUnsent)) return copies;
  const storedIndexes = new Map(stored.map(({ id }, index) => [String(id), index]));
  const storedIndexOf = (id: MessageId | null | undefined) => storedIndexes.get(String(id)) ?? -1;
  const localIds = new Set(local.map(({ id }) => String(id)));
  /** Questions that only the service has. Each is the copy of one unsent message at most. */
  const candidates = new Set(stored.filter(({ id, type }) => type === 'USER' && !localIds.has(String(id))));
  /** Whether another unsent message equals the candidate more: the same question, to which the user has added companies. */
  const isRatherOther = (candidate: ChatMessage, message: ChatMessage) =>
    companiesOf(candidate) !== companiesOf(message) &&
    local.some(
      (other) =>
        isUnsent(other) &&
        !copies.has(other) &&
        isSameQuestion(candidate, other) &&
        companiesOf(candidate) === companiesOf(other),
    );
  /** The stored index of the last message above the current one that the service has too. */
  let precedingIndex = -1;
  for (const message of local) {
    precedingIndex = Math.max(precedingIndex, storedIndexOf(message.id));
    if (!isUnsent(message)) continue;
    const afterIndex = storedIndexOf(message.after);
    const isPlaceKnown = precedingIndex >= 0 || afterIndex >= 0 || message.after === null;
    // The preceding message may be the answer to this one. The copy then stands directly above it.
    const firstIndex = Math.max(afterIndex + 1, precedingIndex - 1);
    const copy = [...candidates].find(
      (candidate) =>
        isSameQuestion(candidate, message) &&
        !isRatherOther(candidate, message) &&
        // Without a place, only the time tells a copy from an older question with the same content.
        (isPlaceKnown ? storedIndexOf(candidate.id) >= firstIndex : !isOlder(candidate, message)),
    );
    if (!copy) continue;
    copies.set(message, copy);
    candidates.delete(copy);
  }
  return copies;
}
