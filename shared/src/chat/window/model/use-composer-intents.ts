import { useCallback, useEffect, useRef, useState } from 'react';
import type { StoreApi } from 'zustand';
import { useAuthContext, useAuthStore } from '@/core/auth';
import { useToast } from '@/design/theme';
import { useCrossPlatformEvent } from '@/platform/events';
import {
  navigationContext,
  useNavigationContext,
  type NavigationContextValue,
} from '@/navigation/navigation-context';
import { CHAT_COMPOSER_ADD_QUOTES_EVENT } from '@/conversation/events';
import {
  ChatContext,
  useChatContext,
  type ChatContextValue,
  type ComposerIntent,
} from '@/conversation/chat-context';
import { setReferencedFiles } from '@/conversation/library/file-reference-draft';
import { getLastPrompt, setLastPrompt } from '@/conversation/last-prompt';
import { mergeComposerQuotes } from '@/conversation/merge-composer-quotes';
import {
  chooseChat,
  extrasOf,
  heldInNewChat,
  isForEmbedded,
  keepToOwnChats,
  namesUnlistedChat,
  withPreset,
  type ChatChoice,
} from './intents';

const KEEP_TABS_MS = 600;

type Shell = StoreApi<NavigationContextValue>;

function openChat(navigation: Shell, choice: ChatChoice): void {
  const { addNewChat, handleNewChat, handlerSelectConversationById } = navigation.getState();
  if (choice.kind === 'agent') addNewChat(choice.name, choice.agentId);
  if (choice.kind === 'new') handleNewChat();
  if (choice.kind === 'select') handlerSelectConversationById(choice.chatId);
}

/** Puts what a request brings into the text box of the chat that is open by now, for the user to send. */
function fillComposer(chat: StoreApi<ChatContextValue>, navigation: Shell, intent: ComposerIntent): void {
  const { quotes = [], presetChatInput: preset, presetFileReferences: files, autoSend } = intent;
  if (files) setReferencedFiles(files);
  if (autoSend) return;
  const { setComposerQuotes, setInputFocused } = chat.getState();
  if (quotes.length) setComposerQuotes((current) => mergeComposerQuotes(current, quotes));
  if (preset !== undefined) {
    const { selectedConversation, setChatInput } = navigation.getState();
    const former = getLastPrompt(selectedConversation).text;
    // Files come with a question of the user's own.
    setLastPrompt(selectedConversation, { text: preset, isQuestion: files !== undefined });
    setChatInput((typed) => withPreset(preset, typed, former));
  }
  if (preset !== undefined || quotes.length) setInputFocused(true);
}

/**
 * Carries out what other screens ask of the composer. Only the window of the live chat takes such requests; embedded in
 * another screen it is given its chat's id, and takes those for that chat.
 */
export function useComposerIntents(
  isActive: boolean,
  embeddedChatId: number | null,
  { isShown, endPicking }: { isShown: boolean; endPicking: () => void },
) {
  const skipChatCardCloseUntilMsRef = useRef(0);
  /** The request for which the list of chats was read again. */
  const lookedUpRef = useRef<ComposerIntent | null>(null);
  const chat = ChatContext.useStoreApi();
  const navigation = navigationContext.useStoreApi();
  const auth = useAuthStore();
  const toast = useToast();
  const version = useChatContext((state) => state.composerIntentVersion);
  const [versionBefore] = useState(version);
  const isSignedIn = useAuthContext((state) => state.isAuthenticated);
  // Whether a chat exists can only be said once the list is there.
  const knowsChats = useNavigationContext(
    (state) => !state.chatListLoading && (state.chatListLoaded || state.chatListFailed || !isSignedIn),
  );

  /** Favourites and messages being picked take the text box's place: who has something to ask is done with them. */
  const makeRoom = useCallback(() => {
    navigation.getState().setIsFavoriteMode(false);
    endPicking();
  }, [navigation, endPicking]);

  useEffect(() => {
    if (!isActive || !knowsChats) return;
    const { peekPendingComposerIntent, consumePendingComposerIntent } = chat.getState();
    const request = peekPendingComposerIntent();
    if (!request || (embeddedChatId !== null && !isForEmbedded(request, embeddedChatId))) return;
    const { conversations, chatListFailed, refreshConversations } = navigation.getState();
    const isUnlisted = embeddedChatId === null && isSignedIn && namesUnlistedChat(request, conversations);
    if (isUnlisted && lookedUpRef.current !== request) {
      lookedUpRef.current = request;
      // This runs again when the list is there.
      void refreshConversations(false);
      return;
    }
    consumePendingComposerIntent();
    makeRoom();
    const userId = auth.getState().authData?.userId ?? null;
    const isUnknown = isUnlisted && chatListFailed;
    if (isUnknown) toast.warning('对话列表加载失败，内容已放入新对话，未发送');
    const allowed = isUnknown ? heldInNewChat(request) : request;
    const intent = embeddedChatId === null ? keepToOwnChats(allowed, navigation.getState(), userId) : request;
    // Whoever asks from another page has nothing open here: these would be the tabs of the chat that was left last.
    if (version !== versionBefore) skipChatCardCloseUntilMsRef.current = Date.now() + KEEP_TABS_MS;
    const choice: ChatChoice = embeddedChatId === null ? chooseChat(intent, conversations) : { kind: 'stay' };
    openChat(navigation, choice);
    if (choice.kind === 'new' && choice.isFallback) toast.warning('未找到对应会话，已打开新对话');
    fillComposer(chat, navigation, intent);
    const extras = extrasOf(intent, choice);
    if (extras) chat.getState().applyComposerExtras(extras);
  }, [
    chat,
    navigation,
    auth,
    toast,
    isActive,
    isSignedIn,
    embeddedChatId,
    knowsChats,
    version,
    versionBefore,
    makeRoom,
  ]);

  useCrossPlatformEvent(CHAT_COMPOSER_ADD_QUOTES_EVENT, (payload) => {
    const quotes = payload?.quotes ?? [];
    if (!isActive || !quotes.length) return;
    makeRoom();
    const { setComposerQuotes, setInputFocused } = chat.getState();
    setComposerQuotes((current) => mergeComposerQuotes(current, quotes));
    setInputFocused(true);
  });
  // Where there is a text box, it hears this itself.
  useCrossPlatformEvent('sendPrebuildPrompt', (payload) => {
    if (!isActive || isShown || !payload) return;
    const { enqueueComposerIntent } = chat.getState();
    enqueueComposerIntent({
      reuseCurrentConversation: true,
      presetChatInput: payload.prompt,
      autoSend: true,
    });
  });
  return skipChatCardCloseUntilMsRef;
}
