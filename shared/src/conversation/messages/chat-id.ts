import type { ChatId, ChatMessage } from '../types';

/** Chats and messages are told apart by the text form of their ids. */
export const sameId = (one: unknown, other: unknown): boolean => String(one) === String(other);

/** Whether the service knows the chat; -1 and 0 stand for the new one. */
export const isSavedChat = (chatId: ChatId | null | undefined): chatId is ChatId => {
  const number = Number(chatId ?? 0);
  return Number.isFinite(number) && number > 0;
};

/** Each message says which chat it belongs to; messages that do already stay the same records. */
export function stampMessagesWithChatId(messages: ChatMessage[], chatId: ChatId): ChatMessage[] {
  if (!isSavedChat(chatId)) return messages;
  const chat_id = Number(chatId);
  return messages.map((message) => (message.chat_id === chat_id ? message : { ...message, chat_id }));
}
