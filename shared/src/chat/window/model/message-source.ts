import { useCallback, useEffect, useMemo } from 'react';
import { ChatContext } from '@/conversation/chat-context';
import type { ChatMessage } from '@/conversation/types';
import { loadedData, useReading } from '@/core/reading';
import { useNavigationContext } from '@/navigation/navigation-context';
import { useStableRecord } from '@/platform/stable';
import { useSharingContext } from '@/team/sharing/store';
import { EMPTY_FEED, fixedFeed, useFeed, type MessageFeed } from './message-feed';

/** The messages of a window: a live chat, a favourites group or a shared chat. */
export interface MessageSource {
  /** Identifies the source; the list is remounted when it changes. */
  key: string;
  phase: 'loading' | 'empty' | 'ready' | 'failed';
  /** The chat does not exist (404). */
  isDeleted: boolean;
  feed: MessageFeed;
  /** Undefined if the messages are read-only. */
  update?: (change: (messages: ChatMessage[]) => ChatMessage[]) => void;
  retry: () => void;
}

interface SourceInput {
  mode: 'normal' | 'sharing';
  isAuthed: boolean;
  chatId: number;
  /** The first message of a new chat is being sent, so its list must not be cleared. */
  creatingNewChat: boolean;
}

/** A constant, so that loading a live chat again does not render the window. */
const NO_MESSAGES: ChatMessage[] = [];

const isNew = (chatId: number): boolean => !(chatId > 0);
const hasMessages = (messages: readonly ChatMessage[]): boolean => messages.length > 0;

/**
 * Loads the messages of a window and returns their source. Messages of a live chat are read from the chat store,
 * because a copy could become stale; those of a favourites group are loaded without changing that store.
 */
export function useChatMessageList(input: SourceInput): MessageSource {
  const { mode, isAuthed, chatId, creatingNewChat } = input;
  const groupId = useNavigationContext((state) => state.selectedGroupId);
  const sharedMessages = useSharingContext((state) => state.groupMessages);
  const chat = ChatContext.useStoreApi();
  const kind = mode === 'sharing' ? 'shared' : groupId ? 'group' : 'live';
  const canLoad = kind !== 'shared' && isAuthed && !isNew(chatId);
  const key = kind === 'group' ? `group-${chatId}-${groupId}` : kind === 'live' ? `chat-${chatId}` : 'shared';

  const reading = useReading(
    canLoad ? ['messages', key] : null,
    async () => {
      const messages = await chat.getState().getMessages(chatId, undefined, groupId);
      // For a live chat this has filled the chat store, which `feed` reads.
      return { data: kind === 'group' ? messages : NO_MESSAGES, status: 200 };
    },
    { discardOnClose: true },
  );
  const { isLoading, failure, retry } = reading;
  const data = loadedData(reading);

  useEffect(() => {
    if (kind !== 'live' || creatingNewChat || !isNew(chatId)) return;
    const { getMessagesFromMemory, setMessages } = chat.getState();
    if (getMessagesFromMemory(chatId).length) setMessages(chatId, []);
    // oxlint-disable-next-line react/exhaustive-deps -- only when the chat is opened: messages sent in it must stay
  }, [chat, kind, chatId]);

  useEffect(() => {
    if (kind !== 'live' || isNew(chatId)) return;
    const { setWatchedChatForStreamRecovery: watch } = chat.getState();
    watch(chatId);
    return () => watch(null);
  }, [chat, kind, chatId]);

  const favouriteMessages = kind === 'group' ? data : undefined;
  const feed = useMemo((): MessageFeed => {
    if (kind === 'shared') return fixedFeed(sharedMessages);
    if (kind === 'group') return favouriteMessages ? fixedFeed(favouriteMessages) : EMPTY_FEED;
    const { getMessagesFromMemory, subscribe } = chat.getState();
    return {
      read: () => getMessagesFromMemory(chatId),
      subscribe: (listener) => subscribe(chatId, listener),
    };
  }, [chat, kind, chatId, favouriteMessages, sharedMessages]);

  const isReady = useFeed(feed, hasMessages);
  const phase = isReady ? 'ready' : failure ? 'failed' : isLoading ? 'loading' : 'empty';
  const isDeleted = phase === 'failed' && failure?.status === 404;
  const update = useCallback(
    (change: (messages: ChatMessage[]) => ChatMessage[]) => chat.getState().setMessages(chatId, change),
    [chat, chatId],
  );
  return useStableRecord({ key, phase, isDeleted, feed, retry, ...(kind === 'live' && { update }) });
}
