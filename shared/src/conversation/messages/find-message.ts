import type { ChatMessage } from '../types';
import { sameId } from './chat-id';

/** Returns the position of the message with this id, or -1. Searches from the end, where the current answer is. */
export const findMessageIndexByMid = (messages: readonly ChatMessage[], id: unknown): number =>
  messages.findLastIndex((message) => sameId(message.id, id));

/** Changes one message. Returns the same list if `change` returns the same message. */
export function replaceAt(
  messages: ChatMessage[],
  index: number,
  change: (message: ChatMessage) => ChatMessage,
): ChatMessage[] {
  const message = messages[index];
  const next = message && change(message);
  return next && next !== message ? messages.with(index, next) : messages;
}
