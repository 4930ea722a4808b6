import { useEffect, useEffectEvent, useRef, useState, type RefObject } from 'react';
import type { StoreApi } from 'zustand';
import { useAuthContext, useAuthStore } from '@/core/auth';
import { useToast } from '@/design/theme';
import { useCrossPlatformEvent } from '@/platform/events';
import {
  navigationContext,
  useNavigationContext,
  type NavigationContextValue,
} from '@/navigation/navigation-context';
import { readChatList } from '@/navigation/read-chat-list';
import { CHAT_COMPOSER_ADD_QUOTES_EVENT } from '@/conversation/events';
import { ChatContext, useChatContext, type ComposerIntent } from '@/conversation/chat-context';
import { mergeComposerQuotes } from '@/conversation/merge-composer-quotes';
import { applyIntent } from './apply-intent';
import {
  avoidForeignChats,
  chooseChat,
  isForEmbeddedChat,
  targetsUnlistedChat,
  toDraftInNewChat,
} from './intents';

const KEEP_TABS_MS = 600;

/** Reads the chat list again, in which a chat created a moment ago or on another device is still missing. */
async function readUnlistedChat(
  navigation: StoreApi<NavigationContextValue>,
  request: ComposerIntent,
): Promise<void> {
  const { chatListLoading } = navigation.getState();
  await readChatList(navigation);
  // The reading that was running may have started before the chat was created.
  if (chatListLoading && targetsUnlistedChat(request, navigation.getState().conversations))
    await readChatList(navigation);
}

interface Options {
  isActive: boolean;
  /** Set for an embedded window, which handles only requests for its own chat. */
  embeddedChatId: number | null;
  isComposerVisible: boolean;
  endSelection: () => void;
}

/**
 * Handles requests of other screens for the composer. Returns the time until which opening a chat keeps the side panel's
 * tabs.
 */
export function useComposerIntents({
  isActive,
  embeddedChatId,
  isComposerVisible,
  endSelection,
}: Options): RefObject<number> {
  const skipChatCardCloseUntilMsRef = useRef(0);
  const chat = ChatContext.useStoreApi();
  const navigation = navigationContext.useStoreApi();
  const auth = useAuthStore();
  const toast = useToast();
  const isSignedIn = useAuthContext((state) => state.isAuthenticated);
  // The chat in the address opens after the first reading of the list; until then another chat is open.
  const isListRead = useNavigationContext((state) => state.chatListLoaded || state.chatListFailed);
  const version = useChatContext((state) => state.composerIntentVersion);
  const [initialVersion] = useState(version);

  /** Closes favourites and message selection, which replace the composer. */
  const showComposer = () => {
    navigation.getState().setIsFavoriteMode(false);
    endSelection();
  };

  const handleRequest = useEffectEvent(() => {
    const request = chat.getState().consumePendingComposerIntent();
    if (!request) return;
    showComposer();
    // Only for requests made while this window was open; otherwise the open tabs belong to the previously open chat.
    if (version !== initialVersion) skipChatCardCloseUntilMsRef.current = Date.now() + KEEP_TABS_MS;
    if (embeddedChatId !== null) return applyIntent(chat, navigation, request, { kind: 'stay' });

    const { conversations, chatListFailed } = navigation.getState();
    // Without the list it is unknown whether the target chat exists.
    const isTargetUnknown = isSignedIn && chatListFailed && targetsUnlistedChat(request, conversations);
    const intent = avoidForeignChats(
      isTargetUnknown ? toDraftInNewChat(request) : request,
      navigation.getState(),
      auth.getState().authData?.userId ?? null,
    );
    const choice = chooseChat(intent, conversations);
    applyIntent(chat, navigation, intent, choice);
    if (isTargetUnknown) toast.warning('对话列表加载失败，内容已放入新对话，未发送');
    else if (choice.kind === 'new' && choice.isFallback) toast.warning('未找到对应会话，已打开新对话');
  });

  useEffect(() => {
    const request = chat.getState().peekPendingComposerIntent();
    if (!isActive || !request || (isSignedIn && !isListRead)) return;
    if (embeddedChatId !== null) {
      if (isForEmbeddedChat(request, embeddedChatId)) handleRequest();
      return;
    }
    if (!isSignedIn || !targetsUnlistedChat(request, navigation.getState().conversations)) {
      handleRequest();
      return;
    }
    let isCurrent = true;
    void readUnlistedChat(navigation, request).then(() => {
      if (isCurrent) handleRequest();
    });
    return () => {
      isCurrent = false;
    };
  }, [chat, navigation, isActive, isSignedIn, isListRead, embeddedChatId, version]);

  useCrossPlatformEvent(CHAT_COMPOSER_ADD_QUOTES_EVENT, (payload) => {
    const quotes = payload?.quotes ?? [];
    if (!isActive || !quotes.length) return;
    showComposer();
    const { setComposerQuotes, setInputFocused } = chat.getState();
    setComposerQuotes((current) => mergeComposerQuotes(current, quotes));
    setInputFocused(true);
  });
  // If the composer is visible, it handles the event itself.
  useCrossPlatformEvent('sendPrebuildPrompt', (payload) => {
    if (!isActive || isComposerVisible || !payload) return;
    const { enqueueComposerIntent } = chat.getState();
    enqueueComposerIntent({
      reuseCurrentConversation: true,
      presetChatInput: payload.prompt,
      autoSend: true,
    });
  });
  return skipChatCardCloseUntilMsRef;
}
