import type { ChatMessage, ChatMessageType, MessageId } from '@/conversation/types';

const isQuestion = ({ type }: { type: ChatMessageType }): boolean => type === 'USER';

/**
 * The message that belongs to this one: a question's answer stands behind it, an answer's question before it. Two
 * questions or two answers beside each other are no pair.
 */
export function findPartnerMessage(
  messages: readonly ChatMessage[],
  id: MessageId,
  type: ChatMessageType,
): ChatMessage | null {
  const at = messages.findLastIndex((message) => String(message.id) === String(id));
  if (at < 0) return null;
  const neighbour = messages[isQuestion({ type }) ? at + 1 : at - 1];
  return neighbour && isQuestion(neighbour) !== isQuestion({ type }) ? neighbour : null;
}
