import { useEffect, useRef, useState, type ReactNode } from 'react';
import { useStore } from 'zustand';
import { showGlobalToast } from '@/design/theme';
import { useNavigationContext } from '@/navigation/navigation-context';
import { isNewChat } from '@/navigation/new-chat';
import { useChatContext } from '@/conversation/chat-context';
import { isUploading } from '../attachments/attachment-store';
import type { ComposerStore } from './composer-store';
import { forgetSends } from './recent-sends';
import { SendButton } from './SendButton';

/** Ignores clicks on the send button this soon after an answer has ended: they were aimed at the stop button. */
const GUARD_MS = 500;

interface Props {
  chatId: number;
  composer: ComposerStore;
  isBusy: boolean;
  onSend: () => void;
  /** Rendered instead while there is nothing to send. */
  emptyReplacement: ReactNode;
}

/** Send or stop button. A separate component, because it renders again with the first character of a text. */
export function SendControl({ chatId, composer, isBusy, onSend, emptyReplacement }: Props) {
  const isComposingWord = useStore(composer, (state) => state.isComposingWord);
  const hasText = useNavigationContext((state) => state.chatInput.trim() !== '') || isComposingWord;
  const isCreating = useStore(composer, (state) => state.isCreating) && isNewChat(chatId);
  const waitsForUpload = useStore(composer.attachments, isUploading);
  const stopAnswer = useChatContext((state) => state.stopChatGeneration);
  const getStreamState = useChatContext((state) => state.getSSEStreamState);
  const setInputFocused = useChatContext((state) => state.setInputFocused);
  const [stopping, setStopping] = useState<number | null>(null);
  async function stop(): Promise<void> {
    setStopping(chatId);
    forgetSends();
    const { currentMid } = getStreamState(chatId);
    const isStopped = await stopAnswer(chatId);
    // The stop button disappears; the next question is typed in the text box.
    if (document.activeElement?.matches('[aria-label="停止"]')) setInputFocused(true);
    setStopping(null);
    // The answer may have ended by itself, and the next one may already be running.
    const isSameAnswer = getStreamState(chatId).currentMid === currentMid;
    if (!isStopped && isSameAnswer && composer.isBusy(chatId)) showGlobalToast('停止失败，请重试', 'error');
  }
  const endedAt = useRef(-Infinity);
  useEffect(() => {
    if (!isBusy) return;
    return () => void (endedAt.current = performance.now());
  }, [isBusy]);
  const send = () => {
    if (performance.now() - endedAt.current > GUARD_MS) onSend();
  };
  const getState = () => {
    if (isBusy) return stopping === chatId ? 'stopping' : 'busy';
    if (isCreating) return 'waiting';
    return hasText && !waitsForUpload ? 'ready' : 'idle';
  };
  if (emptyReplacement && !hasText && !isBusy && !isCreating) return emptyReplacement;
  return <SendButton state={getState()} onSend={send} onStop={() => void stop()} />;
}
