import { useCallback, useEffect, useRef, useState } from 'react';
import { useAuthContext, useAuthStore } from '@/core/auth';
import { useToast } from '@/design/theme';
import { useCrossPlatformEvent } from '@/platform/events';
import { navigationContext, useNavigationContext } from '@/navigation/navigation-context';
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

/**
 * Handles requests of other screens for the composer. The main chat window handles all of them; an embedded
 * one only those for its own chat. Returns the time until which opening a chat keeps the side panel's tabs.
 */
export function useComposerIntents(
  isActive: boolean,
  embeddedChatId: number | null,
  { isComposerVisible, endSelection }: { isComposerVisible: boolean; endSelection: () => void },
) {
  const skipChatCardCloseUntilMsRef = useRef(0);
  /** The request for which the chat list was reloaded. */
  const listReloadedForRef = useRef<ComposerIntent | null>(null);
  const chat = ChatContext.useStoreApi();
  const navigationStore = navigationContext.useStoreApi();
  const auth = useAuthStore();
  const toast = useToast();
  const version = useChatContext((state) => state.composerIntentVersion);
  const [initialVersion] = useState(version);
  const isSignedIn = useAuthContext((state) => state.isAuthenticated);
  // Whether a chat exists is known only after the list has loaded or failed. A refresh delays only requests for a chat that
  // is not listed yet.
  const isChatListSettled = useNavigationContext((state) => {
    if (!state.chatListLoading) return state.chatListLoaded || state.chatListFailed || !isSignedIn;
    const request = chat.getState().peekPendingComposerIntent();
    return state.chatListLoaded && !(request && targetsUnlistedChat(request, state.conversations));
  });

  /** Favourites and message selection replace the composer, so a request closes them. */
  const showComposer = useCallback(() => {
    navigationStore.getState().setIsFavoriteMode(false);
    endSelection();
  }, [navigationStore, endSelection]);

  useEffect(() => {
    if (!isActive || !isChatListSettled) return;
    const { peekPendingComposerIntent, consumePendingComposerIntent } = chat.getState();
    const request = peekPendingComposerIntent();
    if (!request || (embeddedChatId !== null && !isForEmbeddedChat(request, embeddedChatId))) return;
    const { conversations, chatListFailed, refreshConversations } = navigationStore.getState();
    const isMainWindow = embeddedChatId === null;
    const isUnlisted = isMainWindow && isSignedIn && targetsUnlistedChat(request, conversations);
    if (isUnlisted && listReloadedForRef.current !== request) {
      listReloadedForRef.current = request;
      // The effect runs again when the list has loaded.
      void refreshConversations(false);
      return;
    }
    consumePendingComposerIntent();
    showComposer();
    // Only for requests made in this window; otherwise the open tabs belong to the previously open chat.
    if (version !== initialVersion) skipChatCardCloseUntilMsRef.current = Date.now() + KEEP_TABS_MS;
    if (!isMainWindow) return applyIntent(chat, navigationStore, request, { kind: 'stay' });

    // Without the list it is unknown whether the target chat exists.
    const isTargetUnknown = isUnlisted && chatListFailed;
    const intent = avoidForeignChats(
      isTargetUnknown ? toDraftInNewChat(request) : request,
      navigationStore.getState(),
      auth.getState().authData?.userId ?? null,
    );
    const choice = chooseChat(intent, conversations);
    applyIntent(chat, navigationStore, intent, choice);
    if (isTargetUnknown) toast.warning('对话列表加载失败，内容已放入新对话，未发送');
    else if (choice.kind === 'new' && choice.isFallback) toast.warning('未找到对应会话，已打开新对话');
  }, [
    chat,
    navigationStore,
    auth,
    toast,
    isActive,
    isSignedIn,
    embeddedChatId,
    isChatListSettled,
    version,
    initialVersion,
    showComposer,
  ]);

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
