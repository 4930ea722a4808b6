import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { useStreamState } from '@/conversation/use-chat-messages';
import { emitCrossPlatformEvent } from '@/platform/events';
import { OUTREACH_POOL_REFRESH_EVENT } from '../../events';

/**
 * Calls `reload` after each answer in the chat that revises the company's plan, even if the user has left the chat's tab.
 * Returns a function that sets the chat's id, which is unknown until the chat opens.
 */
export function useReloadAfterRevision(reload: () => void): (chatId: number) => void {
  const [chatId, setChatId] = useState(0);
  const isAnswering = useStreamState(chatId, (state) => state.isGenerating);
  const wasAnswering = useRef(false);
  const onAnswerEnd = useEffectEvent(() => {
    reload();
    emitCrossPlatformEvent(OUTREACH_POOL_REFRESH_EVENT, {});
  });
  useEffect(() => {
    const hasEnded = wasAnswering.current && !isAnswering;
    wasAnswering.current = isAnswering;
    if (hasEnded) onAnswerEnd();
  }, [isAnswering]);
  return setChatId;
}
