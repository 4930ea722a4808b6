import type { StoreApi } from 'zustand';
import type { ApiResult } from '@/core/http';
import { readBefore } from '@/core/http/read-before';
import { showGlobalErrorNotice } from '@/design/theme';
import type { NavigationContextValue } from '@/navigation/navigation-context';
import { NEW_CHAT_ID } from '@/navigation/new-chat';
import { readChatList } from '@/navigation/read-chat-list';
import type { OutreachAssistant } from '../../model/assistant';
import { ownTalkWith, type AssistantChat } from './resolve-assistant-chat';

const NOBODY = '触达小助手';

type Shell = StoreApi<NavigationContextValue>;

/**
 * Selects the chat in which one talks with an assistant; begins one where there is none, or where a new one is wanted. Where the
 * list of chats is missing, it is waited for: the assistant may have a chat.
 */
export async function openAssistantChat(
  shell: Shell,
  whose: OutreachAssistant | undefined,
  { isNew = false } = {},
): Promise<void> {
  const { chatListLoaded, selectedConversationId: before } = shell.getState();
  if (!isNew && !chatListLoaded) {
    const list = await readBefore(() => readChatList(shell));
    if (list.error !== undefined)
      return showGlobalErrorNotice(list, { onRetry: () => openAssistantChat(shell, whose) });
    // The user has gone on to another chat.
    if (shell.getState().selectedConversationId !== before) return;
  }
  const { addNewChat, handlerSelectConversationById } = shell.getState();
  const choice = ownTalkWith(whose, shell.getState());
  if (isNew || choice.kind === 'create_temp') addNewChat(whose?.name.trim() || NOBODY, whose?.id);
  else handlerSelectConversationById(choice.kind === 'select' ? choice.chatId : NEW_CHAT_ID);
}

/** Before a search that costs points is started in it: an assistant without a known chat may have one that began elsewhere. */
export async function findAssistantChat(
  shell: Shell,
  whose: OutreachAssistant | undefined,
): Promise<ApiResult<AssistantChat>> {
  const known = ownTalkWith(whose, shell.getState());
  if (known.kind === 'select') return { data: known, status: 200 };
  const list = await readBefore(() => readChatList(shell));
  return list.error === undefined ? { ...list, data: ownTalkWith(whose, shell.getState()) } : list;
}
