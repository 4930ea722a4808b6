import { CLOCK_TOLERANCE_MS, readUtc } from '@/platform/time';
import { composerQuoteKey } from '../merge-composer-quotes';
import type { ChatMessage } from '../types';

/** A message of the user that the service has not confirmed: on its way, or failed. */
export const isUnsent = (message: ChatMessage): boolean =>
  message.type === 'USER' && Boolean(message.waiting || message.failed);

/** A send without text travels as "empty". */
const wording = ({ message }: ChatMessage): string => {
  const text = (message ?? '').trim();
  return text === 'empty' ? '' : text;
};
/** The same words about another company are another question. */
function areAboutOthers({ quotes: one }: ChatMessage, { quotes: other }: ChatMessage): boolean {
  const keys = new Set(one?.map(composerQuoteKey));
  return keys.size > 0 && !!other?.length && !other.some((quote) => keys.has(composerQuoteKey(quote)));
}
/** Whether both ask the same about the same companies. */
export const isSameQuestion = (one: ChatMessage, other: ChatMessage): boolean =>
  wording(one) === wording(other) && !areAboutOthers(one, other);
const time = (message: ChatMessage): number => readUtc(message.created_at)?.getTime() ?? Number.NaN;

/**
 * Which unsent messages the service has stored after all, as when the connection broke just after a send. The copy
 * is new here, says the same and stands behind the message that stood before it here, or in front of it where that is
 * its answer. Without such a neighbour the whole past is new, so there only one sent no earlier can be meant.
 */
export function findStoredCopies(held: ChatMessage[], sent: ChatMessage[]): Map<ChatMessage, ChatMessage> {
  const copies = new Map<ChatMessage, ChatMessage>();
  if (!held.some(isUnsent)) return copies;
  const places = new Map(sent.map((message, at) => [String(message.id), at]));
  const known = new Set(held.map((message) => String(message.id)));
  const taken = new Set<ChatMessage>();
  let behind = -1;
  for (const message of held) {
    behind = Math.max(behind, places.get(String(message.id)) ?? -1);
    if (!isUnsent(message)) continue;
    const isCopy = (copy: ChatMessage, at: number) =>
      at >= behind - 1 &&
      copy.type === 'USER' &&
      !known.has(String(copy.id)) &&
      !taken.has(copy) &&
      isSameQuestion(copy, message) &&
      (behind >= 0 || !(time(copy) < time(message) - CLOCK_TOLERANCE_MS));
    const copy = sent.find(isCopy);
    if (copy) copies.set(message, copy);
    if (copy) taken.add(copy);
  }
  return copies;
}
