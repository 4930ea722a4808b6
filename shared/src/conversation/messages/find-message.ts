import type { ChatMessage, MessageId } from '../types';
import { sameId } from './chat-id';

/** Position of a message, searched from the end, where the running answer stands; -1 when it is not there. */
export const findLastMessage = (messages: readonly ChatMessage[], id: unknown): number =>
  messages.findLastIndex((message) => sameId(message.id, id));

/** Searches from the start. */
export const findMessageIndexByMid = (messages: readonly ChatMessage[], id: MessageId): number =>
  messages.findIndex((message) => sameId(message.id, id));

/** The list with one message changed, or the list itself when the change gives the same record. */
export function replaceAt(
  messages: ChatMessage[],
  index: number,
  change: (message: ChatMessage) => ChatMessage,
): ChatMessage[] {
  const message = messages[index];
  const next = message && change(message);
  return next && next !== message ? messages.with(index, next) : messages;
}
