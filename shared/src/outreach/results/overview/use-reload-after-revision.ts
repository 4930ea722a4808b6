import { useEffect, useEffectEvent, useState } from 'react';
import { useStreamState } from '@/conversation/use-chat-messages';
import { emitCrossPlatformEvent } from '@/platform/events';
import { OUTREACH_POOL_REFRESH_EVENT } from '../../events';

/**
 * Calls `reload` after each answer in the chat that revises the company's plan, also when its tab is no longer open.
 * Pass the chat's id to the returned function once it is known.
 */
export function useReloadAfterRevision(reload: () => void): (chatId: number) => void {
  const [chatId, setChatId] = useState(0);
  const isAnswering = useStreamState(chatId, (state) => state.isGenerating);
  const [wasAnswering, setWasAnswering] = useState(false);
  const detectAnswerEnd = useEffectEvent(() => {
    if (wasAnswering && !isAnswering) {
      reload();
      emitCrossPlatformEvent(OUTREACH_POOL_REFRESH_EVENT, {});
    }
    setWasAnswering(isAnswering);
  });
  useEffect(() => detectAnswerEnd(), [isAnswering]);
  return setChatId;
}
