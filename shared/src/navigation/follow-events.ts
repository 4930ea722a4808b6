import type { StoreApi } from 'zustand';
import { rememberChatTitle, syncChatTitlesFromConversations } from '@/navigation/chat-titles';
import { followCrossPlatformEvents } from '@/platform/events';
import { buildChatRoute } from '@/routing/chat-link';
import { navigation } from '@/routing/navigation';
import type { NavigationContextValue } from './navigation-context';

/** What other parts of the client tell the navigation store; gives the way to stop listening. */
export function followEvents(store: StoreApi<NavigationContextValue>): () => void {
  const { getState } = store;
  const stopEvents = followCrossPlatformEvents({
    'chat:titleUpdated'(payload) {
      if (!payload?.chatId || !payload.title) return;
      const { chatId, title: name } = payload;
      rememberChatTitle(chatId, name);
      const { selectedConversation, setSelectedConversation, setConversations, refreshConversations } =
        getState();
      const isThis = ({ id }: { id: number }) => String(id) === String(chatId);
      setConversations((chats) => chats.map((chat) => (isThis(chat) ? { ...chat, name } : chat)));
      if (selectedConversation && isThis(selectedConversation))
        setSelectedConversation({ ...selectedConversation, name });
      void refreshConversations(false);
    },
    'chat:startNewConversation'() {
      getState().addNewChat();
      getState().setChatInput('');
    },
    'chat:openConversation'(payload) {
      if (!payload?.chatId) return;
      getState().handlerSelectConversationById(payload.chatId);
      navigation.navigate(buildChatRoute(payload.chatId));
    },
    'login:bindPhone': () => void getState().refreshUserInfo(),
  });
  const stopTitles = store.subscribe(({ conversations }, before) => {
    if (conversations !== before.conversations) syncChatTitlesFromConversations(conversations);
  });
  return () => {
    stopEvents();
    stopTitles();
  };
}
