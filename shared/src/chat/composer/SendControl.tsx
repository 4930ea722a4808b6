import { useEffect, useRef, useState, type ReactNode } from 'react';
import { useStore } from 'zustand';
import { showGlobalToast } from '@/design/theme';
import { useNavigationContext } from '@/navigation/navigation-context';
import { isNewChat } from '@/navigation/new-chat';
import { useChatContext } from '@/conversation/chat-context';
import type { ComposerStore } from './composer-store';
import { forgetSends } from './recent-sends';
import { SendButton } from './SendButton';

/** A press that was meant for the other button, which stood here a moment ago. */
const LATE_PRESS_MS = 500;

interface Props {
  chatId: number;
  composer: ComposerStore;
  isBusy: boolean;
  onSend: () => void;
  /** Stands in its place while there is nothing to send. */
  whileEmpty: ReactNode;
}

/** Sends, waits or stops. It redraws when that changes, not with every character. */
export function SendControl({ chatId, composer, isBusy, onSend, whileEmpty }: Props) {
  const hasOpenWord = useStore(composer, (state) => state.hasOpenWord);
  const hasText = useNavigationContext((state) => state.chatInput.trim() !== '') || hasOpenWord;
  const isCreating = useStore(composer, (state) => state.isCreating) && isNewChat(chatId);
  const isUploading = useStore(composer.attachments, (state) =>
    state.attachments.some(({ uploadStatus }) => uploadStatus === 'uploading'),
  );
  const stopAnswer = useChatContext((state) => state.stopChatGeneration);
  const answerOf = useChatContext((state) => state.getSSEStreamState);
  const setInputFocused = useChatContext((state) => state.setInputFocused);
  const [stopping, setStopping] = useState<number | null>(null);
  async function stop(): Promise<void> {
    if (!(chatId > 0)) return;
    setStopping(chatId);
    forgetSends();
    const { currentMid } = answerOf(chatId);
    const isStopped = await stopAnswer(chatId);
    // The pressed button has nothing more to do; the next question is written beside it.
    if (document.activeElement?.matches('[aria-label="停止"]')) setInputFocused(true);
    setStopping(null);
    // It may have ended by itself, and the next question be on its way.
    const isSame = answerOf(chatId).currentMid === currentMid;
    if (!isStopped && isSame && composer.isBusy(chatId)) showGlobalToast('停止失败，请重试', 'error');
  }
  // The answer may end under the pointer, or a stop be pressed twice: that must not send what is being written.
  const endedAt = useRef(-Infinity);
  useEffect(() => {
    if (!isBusy) return;
    return () => void (endedAt.current = performance.now());
  }, [isBusy]);
  const send = () => {
    if (performance.now() - endedAt.current > LATE_PRESS_MS) onSend();
  };
  const state = isBusy
    ? stopping === chatId
      ? 'stopping'
      : 'busy'
    : isCreating
      ? 'waiting'
      : hasText && !isUploading
        ? 'ready'
        : 'idle';
  if (whileEmpty && !hasText && !isBusy && !isCreating) return whileEmpty;
  return <SendButton state={state} onSend={send} onStop={() => void stop()} />;
}
