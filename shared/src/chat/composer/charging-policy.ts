import type { StoreApi } from 'zustand/vanilla';
import { apiCall, jsonRequest } from '@/core/http';
import { resolveOutcome } from '@/core/http/lost-response';
import { readChat } from '@/navigation/api';
import type { NavigationContextValue } from '@/navigation/navigation-context';
import type { ChatConversation } from '@/navigation/types';
import { holds } from './use-policies';

/** What the assistant may charge for in a chat, once allowed or refused, without asking again that day. */
export type PolicyKind = 'contacts' | 'background_check';
type Times = Partial<Record<`${PolicyKind}_auto_${'approve' | 'reject'}_before`, string | null>>;

const path = (chatId: number, kind: PolicyKind): string =>
  `/chats/${chatId}/${kind.replace('_', '-')}-auto-policy`;

/** The times that hold from now on; an answer may come without them. */
type Answer = { data?: Times } | undefined;
/** Told as not remembered, a choice that holds would spend points without a question. */
export const storePolicy = async (chatId: number, kind: PolicyKind, policy: 'approve' | 'reject') =>
  resolveOutcome<Answer, ChatConversation>(
    await apiCall<Answer>(path(chatId, kind), jsonRequest('PUT', { policy })),
    () => readChat(chatId),
    (chat) => (holds(chat[`${kind}_auto_${policy}_before`]) ? { data: chat } : undefined),
  );
export const resetPolicy = (chatId: number, kind: PolicyKind) =>
  apiCall<Answer>(path(chatId, kind), { method: 'DELETE' });

/** Writes the times that the service has told into the chat's record, wherever that is shown. */
export function mirrorPolicy(
  navigation: StoreApi<NavigationContextValue>,
  chatId: number,
  kind: PolicyKind,
  times: Times,
): void {
  const names = [`${kind}_auto_approve_before`, `${kind}_auto_reject_before`] as const;
  const fields = Object.fromEntries(names.map((name) => [name, times[name] ?? null])) as Times;
  const put = (chat: ChatConversation) =>
    String(chat.id) === String(chatId) ? { ...chat, ...fields } : chat;
  // The open chat takes its record from the list; one that the list does not hold yet has its own.
  const { selectedConversation, setSelectedConversation, setConversations } = navigation.getState();
  if (selectedConversation && String(selectedConversation.id) === String(chatId))
    setSelectedConversation(put(selectedConversation));
  setConversations((chats) => chats.map(put));
}
