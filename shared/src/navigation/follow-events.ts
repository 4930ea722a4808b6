import type { StoreApi } from 'zustand';
import { rememberChatTitle, syncChatTitlesFromConversations } from '@/navigation/chat-titles';
import { followCrossPlatformEvents } from '@/platform/events';
import { buildChatRoute } from '@/routing/chat-link';
import { navigation } from '@/routing/navigation';
import { readChat } from './api';
import type { NavigationContextValue } from './navigation-state';
import { isOrganizationAdmin } from './organization-role';
import { PHONE_CHAT } from './slices/phone-state';

/** What an answer has found stands in the chat's row as soon as it is over. */
async function readCounts({ getState }: StoreApi<NavigationContextValue>, chatId: number): Promise<void> {
  const isThis = ({ id }: { id: number }) => id === chatId;
  if (!getState().conversations.some(isThis)) return;
  const answer = await readChat(chatId);
  if (answer.error !== undefined) return;
  // A chat by itself may come without them.
  const { prospect_company_count: companies, report_count: reports } = answer.data;
  const counts = {
    ...(typeof companies === 'number' && { prospect_company_count: companies }),
    ...(typeof reports === 'number' && { report_count: reports }),
  };
  getState().setConversations((chats) => chats.map((chat) => (isThis(chat) ? { ...chat, ...counts } : chat)));
}

/** What other parts of the client tell the navigation store; gives the way to stop listening. */
export function followEvents(store: StoreApi<NavigationContextValue>): () => void {
  const { getState } = store;
  /** The chat itself: no favourites of it, nor a phone's list of all chats. */
  const showChat = () => {
    getState().setIsFavoriteMode(false);
    getState().setMobileNavState(PHONE_CHAT);
  };
  const stopEvents = followCrossPlatformEvents({
    'chat:titleUpdated'(payload) {
      if (!payload?.chatId || !payload.title) return;
      const { chatId, title: name } = payload;
      rememberChatTitle(chatId, name);
      const isThis = ({ id }: { id: number }) => String(id) === String(chatId);
      const rename = () => {
        const { selectedConversation, setSelectedConversation, setConversations } = getState();
        setConversations((chats) => chats.map((chat) => (isThis(chat) ? { ...chat, name } : chat)));
        if (selectedConversation && isThis(selectedConversation))
          setSelectedConversation({ ...selectedConversation, name });
      };
      rename();
      // The service may tell a name before it has written it down: the list would bring the old one back.
      void getState().refreshConversations(false).then(rename);
    },
    // What has been written there waits for the files that are brought now.
    'chat:startNewConversation'() {
      showChat();
      getState().addNewChat();
    },
    'chat:openConversation'(payload) {
      if (!payload?.chatId) return;
      showChat();
      getState().handlerSelectConversationById(payload.chatId);
      navigation.navigate(buildChatRoute(payload.chatId));
    },
    'chat:streamDone': (payload) => void readCounts(store, payload?.chatId ?? 0),
    'login:bindPhone': () => void getState().refreshUserInfo(),
  });
  const stopTitles = store.subscribe(({ conversations }, before) => {
    if (conversations !== before.conversations) syncChatTitlesFromConversations(conversations);
  });
  // Administrators have the chats and files of all members; whoever hands that over keeps none of them.
  const stopRole = store.subscribe(({ userInfo }, before) => {
    if (
      !userInfo ||
      !before.userInfo ||
      isOrganizationAdmin(userInfo) === isOrganizationAdmin(before.userInfo)
    )
      return;
    const { setSelectedOrgMemberUserId, refreshConversations, refreshFiles } = getState();
    setSelectedOrgMemberUserId(null);
    void refreshConversations(false);
    void refreshFiles();
  });
  return () => {
    stopEvents();
    stopTitles();
    stopRole();
  };
}
