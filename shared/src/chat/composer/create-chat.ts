import type { StoreApi } from 'zustand/vanilla';
import { isResponseLost } from '@/core/http/lost-response';
import { createChat, withCreatedChat } from '@/navigation/create-chat';
import { draftKey } from '@/navigation/drafts';
import type { NavigationContextValue } from '@/navigation/navigation-context';
import { isNewChat, NEW_CHAT_ID } from '@/navigation/new-chat';
import type { ChatConversation } from '@/navigation/types';
import type { ChatMessage } from '@/conversation/types';
import type { ChatContextValue } from '@/conversation/chat-context';

/** The chats that existed when the response to a creation was lost. */
const chatsBeforeLostResponse = new WeakMap<StoreApi<NavigationContextValue>, ReadonlySet<number>>();

/** Until the chat exists, the first messages of other new chats must wait, so a request that hangs is replaced early. */
const HANGING_MS = 8000;

/** Creates the chat of a first message. Returns null on failure, after notifying the user. */
export const createFirstChat = (
  navigation: StoreApi<NavigationContextValue>,
): Promise<ChatConversation | null> =>
  findOrCreate(
    navigation,
    navigation.getState().conversations.find(({ id }) => isNewChat(id)),
    HANGING_MS,
  );

async function findOrCreate(
  navigation: StoreApi<NavigationContextValue>,
  unsaved: ChatConversation | undefined,
  hangingMs: number | null,
): Promise<ChatConversation | null> {
  const { conversations, chatListLoaded, refreshConversations } = navigation.getState();
  const { name = '', agent_id } = unsaved ?? {};
  // Reuses the chat of the last attempt, if the service created it although the response was lost.
  const previousChatIds = chatsBeforeLostResponse.get(navigation);
  chatsBeforeLostResponse.delete(navigation);
  const existing =
    previousChatIds &&
    (await refreshConversations(false)).find(
      (chat) =>
        !previousChatIds.has(chat.id) &&
        !chat.latest_message &&
        chat.name === name &&
        (chat.agent_id ?? null) === (agent_id ?? null),
    );
  if (existing) return existing;
  const hanging = new AbortController();
  // Without the list, a chat that the hanging request has created would not be found.
  const timer = chatListLoaded && hangingMs ? setTimeout(() => hanging.abort(), hangingMs) : undefined;
  const response = await createChat(name, agent_id, 'followed', hanging.signal);
  clearTimeout(timer);
  if (response.error === undefined) return response.data;
  const isHanging = hanging.signal.aborted;
  if (chatListLoaded && (isHanging || isResponseLost(response)))
    chatsBeforeLostResponse.set(navigation, previousChatIds ?? new Set(conversations.map(({ id }) => id)));
  return isHanging ? findOrCreate(navigation, unsaved, null) : null;
}

/**
 * Moves the first message to its new chat, which opens if the user is still in the old one, whose `newChatNumber` is given.
 * Returns whether it did. The message is added first, so that the list never looks empty.
 */
export function moveToChat(
  { chat, navigation }: { chat: StoreApi<ChatContextValue>; navigation: StoreApi<NavigationContextValue> },
  created: ChatConversation,
  from: ChatConversation | null,
  message: ChatMessage,
  newChatNumber: number,
): boolean {
  const { setMessages } = chat.getState();
  const actions = navigation.getState();
  const opens =
    actions.newChatNumber === newChatNumber && draftKey(actions.selectedConversation) === draftKey(from);
  // If its creation took long, the user may have found the new chat in the list, and asked something there.
  setMessages(created.id, (messages) => [...messages, message]);
  if (opens) {
    actions.onConversationSelect(created);
    // The new chat belongs to the user, not to the colleague whose chats may be listed.
    actions.setSelectedOrgMemberUserId(null);
  }
  setMessages(from?.id ?? NEW_CHAT_ID, (messages) => messages.filter(({ id }) => id !== message.id));
  // Added to the list directly, because reloading it may fail.
  actions.setConversations((chats) => withCreatedChat(chats, created));
  void actions.refreshConversations(false, created.id);
  return opens;
}
