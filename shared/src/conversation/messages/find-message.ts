import type { ChatMessage, MessageId } from '../types';
import { sameId } from './chat-id';

/** Returns the position of the last message with this id, or -1. Fast for the current answer, which is at the end. */
export const findLastMessageIndex = (messages: readonly ChatMessage[], id: unknown): number =>
  messages.findLastIndex((message) => sameId(message.id, id));

/** Returns the position of the first message with this id, which frames of the stream call `mid`, or -1. */
export const findMessageIndexByMid = (messages: readonly ChatMessage[], id: MessageId): number =>
  messages.findIndex((message) => sameId(message.id, id));

/** Whether the answer is not complete yet. */
export const isRunning = ({ thinking, isGenerating }: ChatMessage): boolean => !!(thinking || isGenerating);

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
