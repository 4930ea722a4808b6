import type { ChatContextValue } from './chat-context';
import type { ChatId, ChatMessage } from './types';

const LONGEST_WAIT_MS = 60_000;

type Messages = Pick<ChatContextValue, 'getMessagesFromMemory' | 'subscribe'>;

/** Calls back once the service has taken a question with this text that is sent from now on; never if it refuses. */
export function whenAccepted(chat: Messages, chatId: ChatId, text: string, accepted: () => void): void {
  const before = new Set(chat.getMessagesFromMemory(chatId).map(({ id }) => String(id)));
  const isNewQuestion = ({ id, type, message }: ChatMessage) =>
    type === 'USER' && message === text && !before.has(String(id));
  const check = (messages: readonly ChatMessage[]) => {
    const question = messages.findLast(isNewQuestion);
    if (!question || question.waiting) return;
    stop();
    if (!question.failed) accepted();
  };
  const remove = chat.subscribe(chatId, check);
  const timer = setTimeout(() => remove(), LONGEST_WAIT_MS);
  function stop() {
    clearTimeout(timer);
    remove();
  }
}
