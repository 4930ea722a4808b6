import { useCallback, useEffect, useRef, useState } from 'react';
import { ChatContext } from '@/conversation/chat-context';
import { useStreamState } from '@/conversation/use-chat-messages';
import { showGlobalErrorNotice } from '@/design/theme';
import { useIsMounted } from '@/platform/use-is-mounted';
import { navigationContext, useNavigationContext } from '@/navigation/navigation-context';
import { NEW_CHAT_ID } from '@/navigation/new-chat';
import type { OutreachAssistant } from '../../model/assistant';
import { findAssistantChat, openAssistantChat } from '../chat/open-assistant-chat';
import { findOwnChat } from '../chat/resolve-assistant-chat';
import { chatTab } from './create-side-tab';
import type { SidePanels } from './use-panels';

/** If the new chat of a search has not appeared after this time, another search may be started. */
const NEW_CHAT_TIMEOUT_MS = 15_000;

/** Chats with assistants in the side panel, including searches for new customers. */
export function useAssistantChats(agent: OutreachAssistant | undefined, panels: SidePanels) {
  const { showTab, confirmUnsaved, open } = panels;
  const chats = ChatContext.useStoreApi();
  const navigationStore = navigationContext.useStoreApi();
  const isStillOpen = useIsMounted();
  /** Assistants whose chat was last opened for a customer search. */
  const [acquiring, setAcquiring] = useState<readonly number[]>([]);

  const openChat = useCallback(
    (target: OutreachAssistant | undefined, mode: 'assistant' | 'acquire', { isNew = false } = {}) => {
      const id = target?.id ?? 0;
      setAcquiring((current) => [
        ...current.filter((other) => other !== id),
        ...(mode === 'acquire' ? [id] : []),
      ]);
      void openAssistantChat(navigationStore, target, { isNew });
      showTab(chatTab(target, mode), { replace: true });
    },
    [navigationStore, showTab],
  );
  /** The last prompt that a chat was asked to send. */
  const sentPrompt = useRef('');
  /** Fills the composer of the given chat. */
  const fillComposer = useCallback(
    (chatId: number, presetChatInput: string, autoSend = false) => {
      if (autoSend) sentPrompt.current = presetChatInput;
      chats.getState().enqueueComposerIntent({
        presetChatInput,
        autoSend,
        reuseCurrentConversation: true,
        targetConversationId: chatId,
      });
    },
    [chats],
  );
  // If the user closes the panel before the chat has loaded, the chat that he opens next would send the prompt.
  useEffect(() => {
    if (open !== 'side') return undefined;
    return () => {
      const { peekPendingComposerIntent, consumePendingComposerIntent } = chats.getState();
      const pending = peekPendingComposerIntent();
      if (pending?.autoSend && pending.presetChatInput === sentPrompt.current) consumePendingComposerIntent();
    };
  }, [chats, open]);

  /** The selected assistant's chat in the loaded list; 0 if there is none. */
  const chatId = useNavigationContext((state) => {
    const choice = findOwnChat(agent, state);
    return choice.kind === 'select' ? choice.chatId : 0;
  });
  const isAnswering = useStreamState(chatId, (state) => state.isGenerating);
  const isSearchChat = acquiring.includes(agent?.id ?? 0);

  /** Finding out whether the assistant has a chat for the search, and whether it is empty. */
  const [isCheckingChat, setCheckingChat] = useState(false);
  /** The search was entered in a new chat, which is not in the list until its first message is sent. */
  const [awaitsNewChat, setAwaitsNewChat] = useState(false);
  useEffect(() => {
    if (!awaitsNewChat) return;
    if (chatId && isSearchChat) return setAwaitsNewChat(false);
    const timer = setTimeout(() => setAwaitsNewChat(false), NEW_CHAT_TIMEOUT_MS);
    return () => clearTimeout(timer);
  }, [awaitsNewChat, chatId, isSearchChat]);

  /** Also true if the messages cannot be read: a prompt sent twice costs twice. */
  const hasMessages = (id: number) =>
    chats
      .getState()
      .getMessages(id)
      .then(
        ({ length }) => length > 0,
        () => true,
      );
  const acquire = async (prompt: string, autoSend: boolean): Promise<void> => {
    if (isCheckingChat) return;
    if (awaitsNewChat) return openChat(agent, 'acquire');
    setCheckingChat(true);
    const chat = await findAssistantChat(navigationStore, agent);
    const knownId = chat.error === undefined && chat.data.kind === 'select' ? chat.data.chatId : null;
    // Checked before the chat opens: if the user closed it during the check, the next chat would send the prompt.
    const isAlreadyStarted = autoSend && knownId !== null && (await hasMessages(knownId));
    setCheckingChat(false);
    if (!isStillOpen()) return;
    if (chat.error !== undefined)
      return showGlobalErrorNotice(chat, { onRetry: () => acquire(prompt, autoSend) });
    openChat(agent, 'acquire');
    if (knownId === null) setAwaitsNewChat(true);
    if (!isAlreadyStarted) fillComposer(knownId ?? NEW_CHAT_ID, prompt, autoSend);
  };
  /** Opens the assistant's chat with a prompt that searches for customers. */
  const startAcquire = (prompt: string, { autoSend = false } = {}) =>
    confirmUnsaved(() => void acquire(prompt, autoSend));

  // Shows an answer that was requested elsewhere, once. A chat that the user closes stays closed.
  const [hasAutoOpened, setAutoOpened] = useState(false);
  const wasAnswering = useRef(false);
  useEffect(() => {
    const hasStarted = isAnswering && !wasAnswering.current;
    wasAnswering.current = isAnswering;
    if (!hasStarted || hasAutoOpened || open) return;
    setAutoOpened(true);
    openChat(agent, 'acquire');
  }, [isAnswering, hasAutoOpened, open, openChat, agent]);

  return {
    openChat,
    fillComposer,
    startAcquire,
    acquireBusy: isCheckingChat || awaitsNewChat || (isAnswering && isSearchChat),
  };
}
export type AssistantChats = ReturnType<typeof useAssistantChats>;
