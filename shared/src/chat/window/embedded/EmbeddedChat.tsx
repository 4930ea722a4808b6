/*
 * Draws a chat window inside another page, for a given conversation or for the one already
 * selected. The window gets no conversation id from here, so a given conversation is first written
 * to the navigation store and the window is drawn only while the store's selected id matches. If
 * another conversation is selected meanwhile, a notice with a button stands in its place until the
 * given one is selected again.
 */
import { useEffect, useEffectEvent, useState } from 'react';
import { useBlockedSidebarActionToast } from '@/conversation/blocked-actions';
import type { EmbeddedChatProps } from '@/conversation/slots';
import { useAuthContext } from '@/core/auth';
import { optionalData, useReading } from '@/core/reading';
import { Button } from '@/design/controls/button';
import { Spinner } from '@/design/controls/loading';
import { useIsPhone } from '@/design/theme';
import { readChat } from '@/navigation/api';
import { navigationContext, useNavigationContext } from '@/navigation/navigation-context';
import type { ChatConversation } from '@/navigation/types';
import { ChatWindow } from '../ChatWindow';
import styles from './embedded.module.css';

export function EmbeddedChat({ chat, openingText = '正在打开对话…', ...rest }: EmbeddedChatProps) {
  // The key remounts the component for another id, so that `wasOpen` and `attempt` start afresh;
  // otherwise 102 would count as opened because 101 was.
  return chat ? (
    <OpeningChat key={chat.id} chat={chat} openingText={openingText} {...rest} />
  ) : (
    <SelectedChat {...rest} />
  );
}

type Opening = Omit<EmbeddedChatProps, 'chat'> & { chat: ChatConversation; openingText: string };

function OpeningChat({ chat, openingText, ...rest }: Opening) {
  const { id } = chat;
  const navigationStore = navigationContext.useStoreApi();
  const isSignedIn = useAuthContext((state) => state.isAuthenticated);
  const listedChat = useNavigationContext((state) => state.conversations.find((one) => one.id === id));
  const reading = useReading(['chat', id], () => readChat(id), { discardOnClose: true });
  const { isLoading } = reading;
  const data = optionalData(reading);
  // A listed chat opens at once with its list entry, and a signed-out user does not wait either.
  // An unlisted chat waits for its record; if loading ends without one, the prop is used.
  const isReadyToOpen = !isLoading || !isSignedIn || listedChat !== undefined;
  // Compared as strings, so 101 and "101" are the same chat.
  const isSelected = useNavigationContext((state) => String(state.selectedConversationId) === String(id));
  const [wasOpen, setWasOpen] = useState(false);

  // An effect event sees the latest record and list entry without making them dependencies. As
  // dependencies, each change to them would select this chat again and take the selection back
  // from a chat opened elsewhere.
  const select = useEffectEvent(() => {
    const { setIsFavoriteMode, setSelectedConversation, chatListLoaded, refreshConversations } =
      navigationStore.getState();
    setIsFavoriteMode(false);
    // Unlike `onConversationSelect`, keeps `besideChatId` if the chat is already selected.
    setSelectedConversation(data ?? listedChat ?? chat);
    setWasOpen(true);
    // The chat may be newer than the list.
    if (chatListLoaded && !listedChat) void refreshConversations(false);
  });
  // Only the change of this number matters: raising it from 0 to 1 runs the effect again while
  // `isReadyToOpen` stays true.
  const [attempt, setAttempt] = useState(0);
  useEffect(() => {
    if (isReadyToOpen) select();
  }, [isReadyToOpen, attempt]);

  // A record that could not be read is read again while the chat is open.
  if (!isReadyToOpen && !wasOpen)
    return (
      <div className={styles.waiting} role="status" aria-label="加载中...">
        <Spinner size={28} />
      </div>
    );
  if (isSelected) return <SelectedChat {...rest} />;
  // Reached in two cases. Before the effect has selected the chat, `wasOpen` is false and the text
  // stands alone; after another chat has replaced it, the button is added.
  return (
    <div className={styles.waiting} role="status">
      {openingText}
      {/* Another chat has been opened elsewhere meanwhile. */}
      {wasOpen ? (
        <Button size="small" onClick={() => setAttempt(attempt + 1)}>
          重新打开
        </Button>
      ) : null}
    </div>
  );
}

function SelectedChat({
  blockedActionCopy,
  ...windowProps
}: Omit<EmbeddedChatProps, 'chat' | 'openingText'>) {
  const navigationStore = navigationContext.useStoreApi();
  // Null while nothing is selected. The effect below has no cleanup, so the last id stays in
  // `besideChatId` after the window is closed.
  const id = useNavigationContext((state) => state.selectedConversation?.id ?? null);
  // The chat page must not open this chat instead of the one last open there.
  useEffect(() => navigationStore.setState({ besideChatId: id }), [navigationStore, id]);
  const isPhone = useIsPhone();
  const onBlocked = useBlockedSidebarActionToast(blockedActionCopy);
  return (
    <div className={styles.chat}>
      <ChatWindow {...windowProps} isPhone={isPhone} embeddedInSidebar onBlockedSidebarAction={onBlocked} />
    </div>
  );
}
