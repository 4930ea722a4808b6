import { useCallback, useEffect, useRef, useState } from 'react';
import { ChatContext } from '@/conversation/chat-context';
import { useStreamState } from '@/conversation/use-chat-messages';
import { showGlobalErrorNotice } from '@/design/theme';
import { useStillOpen } from '@/platform/use-still-open';
import { navigationContext, useNavigationContext } from '@/navigation/navigation-context';
import { NEW_CHAT_ID } from '@/navigation/new-chat';
import type { OutreachAssistant } from '../../model/assistant';
import { findAssistantChat, openAssistantChat } from '../chat/open-assistant-chat';
import { ownTalkWith } from '../chat/resolve-assistant-chat';
import { chatTab } from './tab-of';
import type { SidePanels } from './use-panels';

/** A search for customers that has not begun by then will not: another one may be started. */
const STARTS_WITHIN_MS = 15_000;

/** Talks with assistants beside the workbench, and searches for new customers, which are talks too. */
export function useTalks(agent: OutreachAssistant | undefined, panels: SidePanels) {
  const { showTab, unlessUnsaved, open } = panels;
  const chats = ChatContext.useStoreApi();
  const shell = navigationContext.useStoreApi();
  const [isStarting, setStarting] = useState(false);
  /** Whether the assistant has a chat is being found out before a search is started. */
  const [isFinding, setFinding] = useState(false);
  const isOpen = useStillOpen();
  /** Assistants whose tab was last opened to look for customers. */
  const [acquiring, setAcquiring] = useState<readonly number[]>([]);

  const openTalk = useCallback(
    (whose: OutreachAssistant | undefined, mode: 'assistant' | 'acquire', { isNew = false } = {}) => {
      const id = whose?.id ?? 0;
      setAcquiring((now) => [...now.filter((other) => other !== id), ...(mode === 'acquire' ? [id] : [])]);
      void openAssistantChat(shell, whose, { isNew });
      showTab(chatTab(whose, mode), { anew: true });
    },
    [shell, showTab],
  );
  /** Puts a text into the composer of that chat, and of no other. */
  const write = useCallback(
    (chatId: number, presetChatInput: string, autoSend = false) =>
      chats.getState().enqueueComposerIntent({
        presetChatInput,
        autoSend,
        reuseCurrentConversation: true,
        targetConversationId: chatId,
      }),
    [chats],
  );

  /** The chat of the assistant in scope, as the list has it. */
  const chatId = useNavigationContext((state) => {
    const choice = ownTalkWith(agent, state);
    return choice.kind === 'select' ? choice.chatId : 0;
  });
  const isAnswering = useStreamState(chatId, (state) => state.isGenerating);
  const isAcquire = acquiring.includes(agent?.id ?? 0);
  useEffect(() => {
    if (!isStarting) return;
    if (chatId && isAcquire) return setStarting(false);
    const timer = setTimeout(() => setStarting(false), STARTS_WITHIN_MS);
    return () => clearTimeout(timer);
  }, [isStarting, chatId, isAcquire]);

  // A search that somebody else has started shows itself, once. A talk that the user closes stays closed.
  const [hasShown, setShown] = useState(false);
  const wasAnswering = useRef(false);
  useEffect(() => {
    const begins = isAnswering && !wasAnswering.current;
    wasAnswering.current = isAnswering;
    if (!begins || hasShown || open) return;
    setShown(true);
    openTalk(agent, 'acquire');
  }, [isAnswering, hasShown, open, openTalk, agent]);

  /** False also when that cannot be read: a prompt that is sent twice costs twice. */
  const isEmptyChat = (id: number) =>
    chats
      .getState()
      .getMessages(id)
      .then(
        ({ length }) => !length,
        () => false,
      );
  const acquire = async (prompt: string, autoSend: boolean): Promise<void> => {
    if (isFinding) return;
    if (isStarting) return openTalk(agent, 'acquire');
    setFinding(true);
    const chat = await findAssistantChat(shell, agent);
    const knownId = chat.error === undefined && chat.data.kind === 'select' ? chat.data.chatId : null;
    // Before the talk opens: if the user closed it meanwhile, the prompt would be sent at the next opening of the chat page.
    const hasBegun = autoSend && knownId !== null && !(await isEmptyChat(knownId));
    setFinding(false);
    if (!isOpen()) return;
    if (chat.error !== undefined)
      return showGlobalErrorNotice(chat, { onRetry: () => acquire(prompt, autoSend) });
    openTalk(agent, 'acquire');
    if (knownId === null) setStarting(true);
    if (!hasBegun) write(knownId ?? NEW_CHAT_ID, prompt, autoSend);
  };
  const startAcquire = (prompt: string, { autoSend = false } = {}) =>
    unlessUnsaved(() => void acquire(prompt, autoSend));
  return {
    openTalk,
    write,
    startAcquire,
    acquireBusy: isFinding || isStarting || (isAnswering && isAcquire),
  };
}
