import { useEffect, useEffectEvent, useState } from 'react';
import { useStreamState } from '@/conversation/use-chat-messages';
import { emitCrossPlatformEvent } from '@/platform/events';
import { OUTREACH_POOL_REFRESH_EVENT } from '../../events';

/**
 * Follows the chat that changes a company's plan: each answer in it may have done so, also one that ends after the user
 * has left the chat. Gives the way to name the chat.
 */
export function usePlanTalk(onChanged: () => void): (chatId: number) => void {
  const [chatId, setChatId] = useState(0);
  const isAnswering = useStreamState(chatId, (state) => state.isGenerating);
  const [wasAnswering, setWasAnswering] = useState(false);
  const compare = useEffectEvent(() => {
    if (wasAnswering && !isAnswering) {
      onChanged();
      emitCrossPlatformEvent(OUTREACH_POOL_REFRESH_EVENT, {});
    }
    setWasAnswering(isAnswering);
  });
  useEffect(() => compare(), [isAnswering]);
  return setChatId;
}
