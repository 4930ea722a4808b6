import type { ChatInterrupt, ChatMessage, ComposerInterrupt, MessageId } from './types';

/** Whether the user has answered the question. */
export const hasInterruptResumeValue = (interrupt: ChatInterrupt | null | undefined): boolean =>
  interrupt?.resume_value?.type !== undefined && interrupt.resume_value.type !== null;

const findLastSystemMessage = (messages: readonly ChatMessage[]): ChatMessage | null =>
  messages.findLast((message) => message.type === 'SYSTEM') ?? null;

/** Returns the last open question of the last answer that was neither stopped nor has failed. Older answers do not ask again. */
export function findComposerInterrupt(messages: readonly ChatMessage[]): ComposerInterrupt | null {
  const message = findLastSystemMessage(messages);
  const interrupts = message?.interrupts ?? [];
  const interruptIndex = interrupts.findLastIndex((entry) => entry && !hasInterruptResumeValue(entry));
  const payload = interrupts[interruptIndex];
  if (!message || !payload) return null;
  return { messageId: message.id, chatId: message.chat_id ?? 0, interruptIndex, payload };
}

/** Whether the open question, which the composer shows, belongs to this message. */
export const isComposerInterruptHostMessage = (
  interrupt: ComposerInterrupt | null | undefined,
  messageId: MessageId,
): boolean => !!interrupt && String(interrupt.messageId) === String(messageId);
