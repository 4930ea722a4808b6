import type { StoreApi } from 'zustand/vanilla';
import { sendChange } from '@/core/http';
import { readChat } from '@/navigation/api';
import type { NavigationContextValue } from '@/navigation/navigation-context';
import type { ChatConversation } from '@/navigation/types';
import { isPolicyActive, type Policy, type PolicyKind, type PolicyTimes } from './policy';

const path = (chatId: number, kind: PolicyKind): string =>
  `/chats/${chatId}/${kind.replace('_', '-')}-auto-policy`;

/** The new expiry times; the response may lack them. */
type PolicyResponse = { data?: PolicyTimes } | undefined;
/**
 * Checks the chat after a lost response: if a stored approval were reported as failed, points would be spent
 * without a question.
 */
export const storePolicy = (chatId: number, kind: PolicyKind, choice: Policy['choice']) =>
  sendChange<PolicyResponse, ChatConversation>(
    'PUT',
    path(chatId, kind),
    { policy: choice },
    {
      isCostly: false,
      read: () => readChat(chatId),
      find: (chat) => (isPolicyActive(chat, { kind, choice }) ? { data: chat } : undefined),
    },
  );
export const resetPolicy = (chatId: number, kind: PolicyKind) =>
  sendChange<PolicyResponse>('DELETE', path(chatId, kind), null, 'repeatable');

/** Copies the expiry times from the response into the chat's local record. */
export function updateLocalPolicy(
  navigation: StoreApi<NavigationContextValue>,
  chatId: number,
  kind: PolicyKind,
  times: PolicyTimes,
): void {
  const names = [`${kind}_auto_approve_before`, `${kind}_auto_reject_before`] as const;
  const fields = Object.fromEntries(names.map((name) => [name, times[name] ?? null])) as PolicyTimes;
  const withTimes = (chat: ChatConversation) =>
    String(chat.id) === String(chatId) ? { ...chat, ...fields } : chat;
  // The open chat may be missing from the list, so its record is updated too.
  const { selectedConversation, setSelectedConversation, setConversations } = navigation.getState();
  if (selectedConversation && String(selectedConversation.id) === String(chatId))
    setSelectedConversation(withTimes(selectedConversation));
  setConversations((chats) => chats.map(withTimes));
}
