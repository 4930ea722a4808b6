import type { ChatId } from '@/routing/chat-link';

const UNNAMED_CHAT = '新对话';

/** The last known chat titles, for notifications about chats that are not open. */
const titles = new Map<string, string>();

export function rememberChatTitle(chatId: ChatId, title: string): void {
  if (title.trim()) titles.set(String(chatId), title.trim());
}

export function syncChatTitlesFromConversations(
  conversations: readonly { id?: ChatId | null; name?: string | null }[],
): void {
  for (const { id, name } of conversations) {
    if (id && name && name.trim() !== UNNAMED_CHAT) rememberChatTitle(id, name);
  }
}

export const resolveChatNotificationTitle = (chatId: ChatId, title?: string | null): string =>
  title?.trim() || titles.get(String(chatId)) || '对话';

export const forgetChatTitles = (): void => titles.clear();
