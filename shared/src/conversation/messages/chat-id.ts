import type { ChatId, ChatMessage } from '../types';

/** Compares the ids of chats or messages as text. */
export const sameId = (one: unknown, other: unknown): boolean => String(one) === String(other);

/** Whether the chat is saved; -1 and 0 are the new chat. */
export const isSavedChat = (chatId: ChatId | null | undefined): chatId is ChatId => {
  const number = Number(chatId ?? 0);
  return Number.isFinite(number) && number > 0;
};

/** Adds the chat id to all messages. Messages that have it keep their identity. */
export function stampMessagesWithChatId(messages: ChatMessage[], chatId: ChatId): ChatMessage[] {
  if (!isSavedChat(chatId)) return messages;
  const chat_id = Number(chatId);
  return messages.map((message) => (message.chat_id === chat_id ? message : { ...message, chat_id }));
}
