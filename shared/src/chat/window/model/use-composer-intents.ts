import { useCallback, useEffect, useRef } from 'react';
import { useAuthContext, useAuthStore } from '@/core/auth';
import { useToast } from '@/design/theme';
import { useCrossPlatformEvent } from '@/platform/events';
import { navigationContext, useNavigationContext } from '@/navigation/navigation-context';
import { CHAT_COMPOSER_ADD_QUOTES_EVENT } from '@/conversation/events';
import { ChatContext, useChatContext } from '@/conversation/chat-context';
import { getReferencedFiles, setReferencedFiles } from '@/conversation/library/file-reference-draft';
import { lastPrompt } from '@/conversation/last-prompt';
import { mergeComposerQuotes } from '@/conversation/merge-composer-quotes';
import { merge, without } from '../../composer/enclosures';
import type { ComposerRequest } from '../slots';
import {
  chooseChat,
  extrasOf,
  isForEmbedded,
  isUntouched,
  keepToOwnChats,
  withPreset,
  type ChatChoice,
} from './intents';

const KEEP_TABS_MS = 600;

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
  const chat = ChatContext.useStoreApi();
  const navigation = navigationContext.useStoreApi();
  const auth = useAuthStore();
  const toast = useToast();
  const version = useChatContext((state) => state.composerIntentVersion);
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
    consumePendingComposerIntent();
    makeRoom();
    const userId = auth.getState().authData?.userId ?? null;
    const intent = embeddedChatId === null ? keepToOwnChats(request, navigation.getState(), userId) : request;
    skipChatCardCloseUntilMsRef.current = Date.now() + KEEP_TABS_MS;
    const { conversations, addNewChat, handleNewChat, handlerSelectConversationById, setChatInput } =
      navigation.getState();
    const choice: ChatChoice = embeddedChatId === null ? chooseChat(intent, conversations) : { kind: 'stay' };
    if (choice.kind === 'agent') addNewChat(choice.name, choice.agentId);
    if (choice.kind === 'new') handleNewChat();
    if (choice.kind === 'select') handlerSelectConversationById(choice.chatId);
    if (choice.kind === 'new' && choice.isFallback) toast.warning('未找到对应会话，已打开新对话');

    const { quotes = [], presetChatInput, presetFileReferences: files, autoSend } = intent;
    const { setComposerQuotes, applyComposerExtras, setInputFocused } = chat.getState();
    if (files) {
      // A question that gives way to another takes along what it brought; what the user has chosen stays.
      const now = { quotes: chat.getState().composerQuotes, references: getReferencedFiles() };
      const isFormerGone =
        lastPrompt.isQuestion && isUntouched(navigation.getState().chatInput, lastPrompt.text);
      const brought = { quotes, references: files };
      const next = merge(brought, isFormerGone ? without(now, lastPrompt) : now);
      setComposerQuotes(next.quotes);
      setReferencedFiles(next.references);
      Object.assign(lastPrompt, brought);
    } else if (quotes.length && !autoSend)
      setComposerQuotes((current) => mergeComposerQuotes(current, quotes));
    if (presetChatInput !== undefined && !autoSend) {
      const former = lastPrompt.text;
      // Files come with a question of the user's own.
      Object.assign(lastPrompt, { text: presetChatInput, isQuestion: files !== undefined });
      setChatInput((typed) => withPreset(presetChatInput, typed, former));
    }
    if ((presetChatInput !== undefined || quotes.length) && !autoSend) setInputFocused(true);
    const extras = extrasOf(intent, choice);
    if (extras) applyComposerExtras(extras);
  }, [chat, navigation, auth, toast, isActive, embeddedChatId, knowsChats, version, makeRoom]);

  useCrossPlatformEvent(
    CHAT_COMPOSER_ADD_QUOTES_EVENT,
    (payload) => {
      const quotes = payload?.quotes ?? [];
      if (!isActive || !quotes.length) return;
      makeRoom();
      const { setComposerQuotes, setInputFocused } = chat.getState();
      setComposerQuotes((current) => mergeComposerQuotes(current, quotes));
      setInputFocused(true);
    },
    [chat, isActive, makeRoom],
  );
  // Where there is a text box, it hears this itself.
  useCrossPlatformEvent(
    'sendPrebuildPrompt',
    (payload) => {
      if (!isActive || isShown || !payload) return;
      const { enqueueComposerIntent } = chat.getState();
      enqueueComposerIntent({
        reuseCurrentConversation: true,
        presetChatInput: payload.prompt,
        autoSend: true,
      });
    },
    [chat, isActive, isShown],
  );

  const handleOpenChatComposer = useCallback(
    (request: ComposerRequest) => {
      const { quotes = [], targetConversationId, forceNewChat, presetMessage, autoSend } = request;
      chat.getState().enqueueComposerIntent({
        quotes,
        ...(targetConversationId === undefined ? {} : { targetConversationId }),
        ...(forceNewChat === undefined ? {} : { forceNewChat }),
        ...(presetMessage ? { presetChatInput: presetMessage } : {}),
        autoSend: autoSend === true,
      });
    },
    [chat],
  );
  return { handleOpenChatComposer, skipChatCardCloseUntilMsRef };
}
