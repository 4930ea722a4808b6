import type { ChatId } from '@/routing/chat-link';
import { NEW_CHAT_NAME } from './new-chat';
import type { ChatConversation } from './types';

/** The last known chat titles, for notifications about answers that bring no title. */
const titles = new Map<string, string>();

export function rememberChatTitle(chatId: ChatId, title: string): void {
  if (title.trim()) titles.set(String(chatId), title.trim());
}

export function syncChatTitlesFromConversations(
  conversations: readonly Pick<ChatConversation, 'id' | 'name'>[],
): void {
  for (const { id, name } of conversations) {
    if (name && name.trim() !== NEW_CHAT_NAME) rememberChatTitle(id, name);
  }
}

export const resolveChatNotificationTitle = (chatId: ChatId, title: string | null): string =>
  title?.trim() || titles.get(String(chatId)) || '对话';

export const forgetChatTitles = (): void => titles.clear();
