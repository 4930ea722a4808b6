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

/** After this time a search that has not started counts as failed, and another one may be started. */
const START_TIMEOUT_MS = 15_000;

/** Chats with assistants in the side panel, including searches for new customers. */
export function useAssistantChats(agent: OutreachAssistant | undefined, panels: SidePanels) {
  const { showTab, confirmUnsaved, open } = panels;
  const chats = ChatContext.useStoreApi();
  const navigationStore = navigationContext.useStoreApi();
  const [isStarting, setStarting] = useState(false);
  /** Checking whether the assistant has a chat before a search is started. */
  const [isCheckingChat, setCheckingChat] = useState(false);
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
  /** Fills the composer of the given chat. */
  const fillComposer = useCallback(
    (chatId: number, presetChatInput: string, autoSend = false) =>
      chats.getState().enqueueComposerIntent({
        presetChatInput,
        autoSend,
        reuseCurrentConversation: true,
        targetConversationId: chatId,
      }),
    [chats],
  );

  /** The selected assistant's chat in the loaded list; 0 if there is none. */
  const chatId = useNavigationContext((state) => {
    const choice = findOwnChat(agent, state);
    return choice.kind === 'select' ? choice.chatId : 0;
  });
  const isAnswering = useStreamState(chatId, (state) => state.isGenerating);
  const isAcquire = acquiring.includes(agent?.id ?? 0);
  useEffect(() => {
    if (!isStarting) return;
    if (chatId && isAcquire) return setStarting(false);
    const timer = setTimeout(() => setStarting(false), START_TIMEOUT_MS);
    return () => clearTimeout(timer);
  }, [isStarting, chatId, isAcquire]);

  // Opens a search that was started elsewhere, once. A chat that the user closes stays closed.
  const [hasAutoOpened, setAutoOpened] = useState(false);
  const wasAnswering = useRef(false);
  useEffect(() => {
    const hasStarted = isAnswering && !wasAnswering.current;
    wasAnswering.current = isAnswering;
    if (!hasStarted || hasAutoOpened || open) return;
    setAutoOpened(true);
    openChat(agent, 'acquire');
  }, [isAnswering, hasAutoOpened, open, openChat, agent]);

  /** Also false if the messages cannot be read: a prompt sent twice costs twice. */
  const isEmptyChat = (id: number) =>
    chats
      .getState()
      .getMessages(id)
      .then(
        ({ length }) => !length,
        () => false,
      );
  const acquire = async (prompt: string, autoSend: boolean): Promise<void> => {
    if (isCheckingChat) return;
    if (isStarting) return openChat(agent, 'acquire');
    setCheckingChat(true);
    const chat = await findAssistantChat(navigationStore, agent);
    const knownId = chat.error === undefined && chat.data.kind === 'select' ? chat.data.chatId : null;
    // Checked before the chat opens: if the user closed it during the check, the next chat would send the prompt.
    const isAlreadyStarted = autoSend && knownId !== null && !(await isEmptyChat(knownId));
    setCheckingChat(false);
    if (!isStillOpen()) return;
    if (chat.error !== undefined)
      return showGlobalErrorNotice(chat, { onRetry: () => acquire(prompt, autoSend) });
    openChat(agent, 'acquire');
    if (knownId === null) setStarting(true);
    if (!isAlreadyStarted) fillComposer(knownId ?? NEW_CHAT_ID, prompt, autoSend);
  };
  const startAcquire = (prompt: string, { autoSend = false } = {}) =>
    confirmUnsaved(() => void acquire(prompt, autoSend));
  return {
    openChat,
    fillComposer,
    startAcquire,
    acquireBusy: isCheckingChat || isStarting || (isAnswering && isAcquire),
  };
}
export type AssistantChats = ReturnType<typeof useAssistantChats>;
