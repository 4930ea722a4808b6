import type { StoreApi } from 'zustand';
import type { NavigationContextValue } from '@/navigation/navigation-context';
import { NEW_CHAT_ID } from '@/navigation/new-chat';
import type { OutreachAssistant } from '../../model/assistant';
import { ownTalkWith } from './resolve-assistant-chat';

const NOBODY = '触达小助手';

/** Selects the chat in which one talks with an assistant; begins one where there is none, or where a new one is wanted. */
export function openAssistantChat(
  shell: StoreApi<NavigationContextValue>,
  whose: OutreachAssistant | undefined,
  { isNew = false } = {},
): void {
  const { addNewChat, handlerSelectConversationById } = shell.getState();
  const choice = ownTalkWith(whose, shell.getState());
  if (isNew || choice.kind === 'create_temp') addNewChat(whose?.name.trim() || NOBODY, whose?.id);
  else handlerSelectConversationById(choice.kind === 'select' ? choice.chatId : NEW_CHAT_ID);
}
