import type { ChatId } from '@/routing/chat-link';

const UNNAMED_CHAT = '新对话';

/** The last known chat titles, for notifications about chats that are not open. */
class ChatTitles {
  readonly #chatTitleById = new Map<string, string>();

  save(chatId: ChatId, title: string): void {
    if (title.trim()) this.#chatTitleById.set(String(chatId), title.trim());
  }

  resolveChatNotificationTitle = (chatId: ChatId, title?: string | null): string =>
    title?.trim() || this.#chatTitleById.get(String(chatId)) || '对话';

  clear(): void {
    this.#chatTitleById.clear();
  }
}

/** The shared instance: written by the chat list, read by the streams. */
export const chatTitles = new ChatTitles();

export const rememberChatTitle = (chatId: ChatId, title: string): void => chatTitles.save(chatId, title);

export function syncChatTitlesFromConversations(
  conversations: readonly { id?: ChatId | null; name?: string | null }[],
): void {
  for (const { id, name } of conversations) {
    if (id && name && name.trim() !== UNNAMED_CHAT) chatTitles.save(id, name);
  }
}
