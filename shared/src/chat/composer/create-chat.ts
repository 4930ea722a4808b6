import type { StoreApi } from 'zustand/vanilla';
import { isResponseLost } from '@/core/http/lost-response';
import { createChat, withCreatedChat } from '@/navigation/create-chat';
import { draftKey } from '@/navigation/drafts';
import type { NavigationContextValue } from '@/navigation/navigation-context';
import { isNewChat, NEW_CHAT_ID } from '@/navigation/new-chat';
import type { ChatConversation } from '@/navigation/types';
import type { ChatMessage } from '@/conversation/types';
import type { ChatContextValue } from '@/conversation/chat-context';

/** The chats that were known when the answer to a creation was lost. */
const knownBefore = new WeakMap<StoreApi<NavigationContextValue>, ReadonlySet<number>>();

/** The chat of a first message, as the service has made it; nothing when it refused, which the user has been told. */
export async function createFirstChat(
  navigation: StoreApi<NavigationContextValue>,
): Promise<ChatConversation | null> {
  const { conversations, chatListLoaded, refreshConversations } = navigation.getState();
  const unsaved = conversations.find(({ id }) => isNewChat(id));
  const { name = '', agent_id } = unsaved ?? {};
  // The last attempt may have made a chat of which nobody heard: it would stay empty beside this one.
  const known = knownBefore.get(navigation);
  knownBefore.delete(navigation);
  const made =
    known &&
    (await refreshConversations(false)).find(
      (chat) =>
        !known.has(chat.id) &&
        !chat.latest_message &&
        chat.name === name &&
        (chat.agent_id ?? null) === (agent_id ?? null),
    );
  if (made) return made;
  const answer = await createChat(name, agent_id);
  if (answer.error === undefined) return answer.data;
  if (chatListLoaded && isResponseLost(answer))
    knownBefore.set(navigation, known ?? new Set(conversations.map(({ id }) => id)));
  return null;
}

/** Whether this chat is still in view. All new chats share one id: that with another agent is another chat. */
export const isInView = (
  { getState }: StoreApi<NavigationContextValue>,
  chat: ChatConversation | null,
): boolean => draftKey(getState().selectedConversation) === draftKey(chat);

/**
 * The message is in its new chat before that is shown, so the list never looks empty in between. With `staysBehind` what
 * waits in the box is for another chat.
 */
export function moveToChat(
  { chat, navigation }: { chat: StoreApi<ChatContextValue>; navigation: StoreApi<NavigationContextValue> },
  created: ChatConversation,
  from: ChatConversation | null,
  message: ChatMessage,
  staysBehind = false,
): void {
  const { setMessages } = chat.getState();
  const { chatInput, setChatInput, onConversationSelect, ...shell } = navigation.getState();
  setMessages(created.id, [message]);
  if (isInView(navigation, from)) {
    // What has been typed meanwhile goes on in the same box.
    if (!staysBehind) setChatInput('');
    onConversationSelect(created);
    if (!staysBehind) setChatInput(chatInput);
    // It is the user's own: among the chats of a colleague whom an administrator looks at, it would be missing.
    shell.setSelectedOrgMemberUserId(null);
  }
  setMessages(from?.id ?? NEW_CHAT_ID, (messages) => messages.filter(({ id }) => id !== message.id));
  // In the list at once: reading it anew may fail.
  shell.setConversations((chats) => withCreatedChat(chats, created));
  void shell.refreshConversations(false);
}
