import type { ChatId } from '@/routing/chat-link';

const UNNAMED_CHAT = '新对话';

/** The last known titles, for notifications about chats that are not on screen. */
class ChatTitles {
  readonly #chatTitleById = new Map<string, string>();

  remember(chatId: ChatId, title: string): void {
    if (title.trim()) this.#chatTitleById.set(String(chatId), title.trim());
  }

  resolveChatNotificationTitle = (chatId: ChatId, title?: string | null): string =>
    title?.trim() || this.#chatTitleById.get(String(chatId)) || '对话';

  clear(): void {
    this.#chatTitleById.clear();
  }
}

/** One for the page: the chat list writes it, the streams read it. */
export const chatTitles = new ChatTitles();

export const rememberChatTitle = (chatId: ChatId, title: string): void => chatTitles.remember(chatId, title);

export function syncChatTitlesFromConversations(
  conversations: readonly { id?: ChatId | null; name?: string | null }[],
): void {
  for (const { id, name } of conversations) {
    if (id && name && name.trim() !== UNNAMED_CHAT) chatTitles.remember(id, name);
  }
}
