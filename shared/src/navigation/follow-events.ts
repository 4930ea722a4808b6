import type { StoreApi } from 'zustand';
import { rememberChatTitle, syncChatTitlesFromConversations } from '@/navigation/chat-titles';
import { subscribeCrossPlatformEvents } from '@/platform/events';
import { buildChatRoute } from '@/routing/chat-link';
import { navigation } from '@/routing/navigation';
import { readChat } from './api';
import type { NavigationContextValue } from './navigation-state';
import { isOrganizationAdmin } from './organization-role';
import { PHONE_CHAT } from './slices/phone-state';

/** Updates the result counts in the chat's row after an answer. */
async function readCounts({ getState }: StoreApi<NavigationContextValue>, chatId: number): Promise<void> {
  const isSameChat = ({ id }: { id: number }) => id === chatId;
  if (!getState().conversations.some(isSameChat)) return;
  const response = await readChat(chatId);
  if (response.error !== undefined) return;
  // This response may lack the counts.
  const { prospect_company_count: companies, report_count: reports } = response.data;
  const counts = {
    ...(typeof companies === 'number' && { prospect_company_count: companies }),
    ...(typeof reports === 'number' && { report_count: reports }),
  };
  getState().setConversations((chats) =>
    chats.map((chat) => (isSameChat(chat) ? { ...chat, ...counts } : chat)),
  );
}

/** Updates the navigation store on events of other parts; returns a function to stop. */
export function followEvents(store: StoreApi<NavigationContextValue>): () => void {
  const { getState } = store;
  /** Leaves the favourites, and the list of chats on phones. */
  const showChat = () => {
    getState().setIsFavoriteMode(false);
    getState().setMobileNavState(PHONE_CHAT);
  };
  const stopEvents = subscribeCrossPlatformEvents({
    'chat:titleUpdated'({ chatId, title: name }) {
      rememberChatTitle(chatId, name);
      const isSameChat = ({ id }: { id: number }) => id === chatId;
      const listedName = () => getState().conversations.find(isSameChat)?.name;
      const oldName = listedName();
      const rename = () => {
        const { selectedConversation, setSelectedConversation, setConversations } = getState();
        setConversations((chats) => chats.map((chat) => (isSameChat(chat) ? { ...chat, name } : chat)));
        if (selectedConversation && isSameChat(selectedConversation))
          setSelectedConversation({ ...selectedConversation, name });
      };
      rename();
      // The service may send a name before it has stored it, and the list would restore the old one. Another name is the user's.
      void getState()
        .refreshConversations(false, chatId)
        .then(() => listedName() === oldName && rename());
    },
    // Emitted after files were selected for a new chat. Text that the user has already typed there stays.
    'chat:startNewConversation'() {
      showChat();
      getState().addNewChat();
    },
    'chat:openConversation'({ chatId }) {
      showChat();
      getState().handlerSelectConversationById(chatId);
      navigation.navigate(buildChatRoute(chatId));
    },
    'chat:streamDone': ({ chatId }) => void readCounts(store, chatId),
    'login:bindPhone': () => void getState().refreshUserInfo(),
  });
  const stopTitles = store.subscribe(({ conversations }, before) => {
    if (conversations !== before.conversations) syncChatTitlesFromConversations(conversations);
  });
  // Administrators see the chats and files of all members, and must no longer see them after losing the role.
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
