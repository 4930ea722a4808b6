import type { StoreApi } from 'zustand';
import type { ApiResult } from '@/core/http';
import { readBeforeAction } from '@/core/http/read-before-action';
import { showGlobalErrorNotice } from '@/design/theme';
import type { NavigationContextValue } from '@/navigation/navigation-context';
import { NEW_CHAT_ID } from '@/navigation/new-chat';
import { readChatList } from '@/navigation/read-chat-list';
import type { OutreachAssistant } from '../../model/assistant';
import { findOwnChat, type AssistantChat } from './resolve-assistant-chat';

const DEFAULT_CHAT_NAME = '触达小助手';

type NavigationStore = StoreApi<NavigationContextValue>;

/**
 * Selects the chat with an assistant. Creates one if there is none, or if `isNew` is set. Waits for a missing chat list
 * first, since the assistant may have a chat.
 */
export async function openAssistantChat(
  navigationStore: NavigationStore,
  agent: OutreachAssistant | undefined,
  { isNew = false } = {},
): Promise<void> {
  const { chatListLoaded, selectedConversationId: before } = navigationStore.getState();
  if (!isNew && !chatListLoaded) {
    const list = await readBeforeAction(() => readChatList(navigationStore));
    if (list.error !== undefined)
      return showGlobalErrorNotice(list, { onRetry: () => openAssistantChat(navigationStore, agent) });
    // The user has selected another chat meanwhile.
    if (navigationStore.getState().selectedConversationId !== before) return;
  }
  const { addNewChat, handlerSelectConversationById } = navigationStore.getState();
  const chat = findOwnChat(agent, navigationStore.getState());
  if (isNew || chat.kind === 'create_temp') addNewChat(agent?.name.trim() || DEFAULT_CHAT_NAME, agent?.id);
  else handlerSelectConversationById(chat.kind === 'reuse_temp' ? NEW_CHAT_ID : chat.chatId);
}

/**
 * Finds the chat for a paid search. Reloads the chat list if no chat is known, since one may have been created elsewhere.
 */
export async function findAssistantChat(
  navigationStore: NavigationStore,
  agent: OutreachAssistant | undefined,
): Promise<ApiResult<AssistantChat>> {
  const listedChat = findOwnChat(agent, navigationStore.getState());
  if (listedChat.kind === 'select') return { data: listedChat, status: 200 };
  const list = await readBeforeAction(() => readChatList(navigationStore));
  return list.error === undefined ? { ...list, data: findOwnChat(agent, navigationStore.getState()) } : list;
}
