import type { StoreApi } from 'zustand';
import type { AuthContextValue } from '@/core/auth';
import { apiCall, jsonRequest } from '@/core/http';
import { showGlobalErrorNotice } from '@/design/theme';
import type { NavigationContextValue } from '@/shell/navigation/navigation-context';
import type { ChatConversation } from '@/shell/navigation/types';
import type { ChatMessage } from '../../types';
import type { ChatContextValue } from '../chat-context';

export interface SendStores {
  chat: StoreApi<ChatContextValue>;
  navigation: StoreApi<NavigationContextValue>;
  auth: StoreApi<AuthContextValue>;
}

const isNew = (chatId: number): boolean => !(chatId > 0);

/**
 * Shows the message at once, creates the chat where the service knows none yet, and starts the answer. It runs
 * outside every component: the first message moves the composer. False when the text must be kept.
 */
export async function sendMessage({ chat, navigation, auth }: SendStores, text: string): Promise<boolean> {
  const { setMessages, startSSEStream, composerQuotes, setComposerQuotes } = chat.getState();
  const { selectedConversationId, conversations, setCreatingNewChat } = navigation.getState();
  const message: ChatMessage = {
    id: String(Date.now()),
    type: 'USER',
    message: text,
    created_at: new Date().toISOString(),
    waiting: true,
    ...(composerQuotes.length ? { quotes: composerQuotes } : {}),
  };
  const isOther = ({ id }: ChatMessage) => id !== message.id;
  let chatId = selectedConversationId;
  setMessages(chatId, (messages) => [...messages, message]);

  if (isNew(chatId)) {
    const unsaved = conversations.find(({ id }) => isNew(id));
    setCreatingNewChat(true);
    try {
      const { name = '', agent_id } = unsaved ?? {};
      const answer = await apiCall<{ data?: ChatConversation }>(
        '/chats',
        jsonRequest('POST', { name, ...(agent_id ? { agent_id } : {}) }),
      );
      const created = answer.status === 201 ? answer.data?.data : undefined;
      if (!created) {
        showGlobalErrorNotice(answer, { fallback: '创建会话失败，请重试' });
        setMessages(chatId, (messages) => messages.filter(isOther));
        return false;
      }
      // The message is there before its chat is shown, so the list never looks empty in between.
      setMessages(created.id, [message]);
      const { onConversationSelect, selectedConversationId: openNow } = navigation.getState();
      if (openNow === chatId) onConversationSelect(created);
      setMessages(chatId, (messages) => messages.filter(isOther));
      void navigation.getState().refreshConversations(false);
      chatId = created.id;
    } finally {
      setCreatingNewChat(false);
    }
  }

  const { accessToken = '', userId } = auth.getState().authData ?? {};
  startSSEStream({
    chatId,
    message: text,
    accessToken,
    userId,
    isResume: false,
    waitingMessageId: String(message.id),
    is_tendata_enabled: true,
    is_hunter_enabled: true,
    ...(message.quotes ? { quotes: message.quotes } : {}),
  });
  navigation.getState().onRefreshConversationLastMessage(chatId, text);
  if (message.quotes) setComposerQuotes([]);
  return true;
}
