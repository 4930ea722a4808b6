import type { ChatContextValue } from './chat-context';
import type { ChatId, ChatMessage } from './types';

/** A later acceptance is ignored. */
const TIMEOUT_MS = 60_000;

type Messages = Pick<ChatContextValue, 'getMessagesFromMemory' | 'subscribe'>;

/**
 * Calls `onAccepted` once the service has accepted a message with this text that is sent from now on. Never
 * calls it after a rejection.
 */
export function whenAccepted(chat: Messages, chatId: ChatId, text: string, onAccepted: () => void): void {
  const before = new Set(chat.getMessagesFromMemory(chatId).map(({ id }) => String(id)));
  const isNewQuestion = ({ id, type, message }: ChatMessage) =>
    type === 'USER' && message === text && !before.has(String(id));
  const check = (messages: readonly ChatMessage[]) => {
    const question = messages.findLast(isNewQuestion);
    if (!question || question.waiting) return;
    stop();
    clearTimeout(timer);
    if (!question.failed) onAccepted();
  };
  const stop = chat.subscribe(chatId, check);
  const timer = setTimeout(stop, TIMEOUT_MS);
}
