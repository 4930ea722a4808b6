import type { ChatMessage, ChatMessageType, MessageId } from '@/conversation/types';

const isQuestion = ({ type }: { type: ChatMessageType }): boolean => type === 'USER';

/**
 * Returns the answer after a question, or the question before an answer. Two messages of the same kind are
 * not partners.
 */
export function findPartnerMessage(
  messages: readonly ChatMessage[],
  id: MessageId,
  type: ChatMessageType,
): ChatMessage | null {
  const index = messages.findLastIndex((message) => String(message.id) === String(id));
  if (index < 0) return null;
  const neighbour = messages[isQuestion({ type }) ? index + 1 : index - 1];
  return neighbour && isQuestion(neighbour) !== isQuestion({ type }) ? neighbour : null;
}
