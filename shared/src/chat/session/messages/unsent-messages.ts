import type { ChatMessage } from '../../types';

/** A message of the user that the service has not confirmed: on its way, or failed. */
export const isUnsent = (message: ChatMessage): boolean =>
  message.type === 'USER' && Boolean(message.waiting || message.failed);

/** How far the clocks of this device and the service may lie apart. */
const CLOCK_TOLERANCE = 5 * 60_000;

/** A send without text travels as "empty". */
const wording = ({ message }: ChatMessage): string => {
  const text = (message ?? '').trim();
  return text === 'empty' ? '' : text;
};
const time = (message: ChatMessage): number => Date.parse(message.created_at ?? '');

/**
 * Which unsent messages the service has stored after all, as when the connection broke just after a send. An unsent
 * message matches one message of the user that is new here and says the same. Without a message known to both
 * sides the whole past is new, so there only one sent no earlier can be meant.
 */
export function findStoredCopies(held: ChatMessage[], sent: ChatMessage[]): Map<ChatMessage, ChatMessage> {
  const copies = new Map<ChatMessage, ChatMessage>();
  const unsent = held.filter(isUnsent);
  if (!unsent.length) return copies;
  const known = new Set(held.map((message) => String(message.id)));
  const lastKnown = sent.findLastIndex((message) => known.has(String(message.id)));
  const fresh = sent
    .slice(lastKnown + 1)
    .filter((message) => message.type === 'USER' && !known.has(String(message.id)));
  for (const message of unsent) {
    const at = fresh.findIndex(
      (copy) =>
        wording(copy) === wording(message) &&
        (lastKnown >= 0 || !(time(copy) < time(message) - CLOCK_TOLERANCE)),
    );
    if (at >= 0) copies.set(message, ...(fresh.splice(at, 1) as [ChatMessage]));
  }
  return copies;
}
