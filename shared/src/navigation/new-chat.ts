import type { ChatConversation } from './types';

/** The id of the new chat, which the service does not know yet. */
export const NEW_CHAT_ID = -1;
export const NEW_CHAT_NAME = '新对话';
/** A date after all others, so that the new chat is always first. */
const ALWAYS_LATEST = '2999-01-01T00:00:00.000000';

export const createTempChatConversation = (more: Partial<ChatConversation> = {}): ChatConversation => ({
  id: NEW_CHAT_ID,
  name: NEW_CHAT_NAME,
  last_message_created_at: ALWAYS_LATEST,
  created_at: ALWAYS_LATEST,
  ...more,
});

export const isNewChat = (id: number): boolean => id === NEW_CHAT_ID || id === 0;
