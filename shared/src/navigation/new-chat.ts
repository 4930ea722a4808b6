import type { ChatConversation } from './types';

/** Stands for the chat that the service does not know yet. */
export const NEW_CHAT_ID = -1;
const NEW_CHAT_NAME = '新对话';
/** Later than every real time, so that it stays on top of any order. */
const ALWAYS_LATEST = '2999-01-01T00:00:00.000000';

export const createTempChatConversation = (more: Partial<ChatConversation> = {}): ChatConversation => ({
  id: NEW_CHAT_ID,
  name: NEW_CHAT_NAME,
  last_message_created_at: ALWAYS_LATEST,
  created_at: ALWAYS_LATEST,
  ...more,
});

export const isNewChat = (id: number): boolean => id === NEW_CHAT_ID || id === 0;
