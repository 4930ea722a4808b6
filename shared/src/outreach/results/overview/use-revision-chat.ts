import { useEffect, useEffectEvent, useState } from 'react';
import { useStreamState } from '@/conversation/use-chat-messages';
import { emitCrossPlatformEvent } from '@/platform/events';
import { OUTREACH_POOL_REFRESH_EVENT } from '../../events';

/**
 * Reports a possible change of the plan after each answer in the company's revision chat, also after the user has
 * left the chat. Returns the setter for the chat's id.
 */
export function useRevisionChat(onChanged: () => void): (chatId: number) => void {
  const [chatId, setChatId] = useState(0);
  const isAnswering = useStreamState(chatId, (state) => state.isGenerating);
  const [wasAnswering, setWasAnswering] = useState(false);
  const detectAnswerEnd = useEffectEvent(() => {
    if (wasAnswering && !isAnswering) {
      onChanged();
      emitCrossPlatformEvent(OUTREACH_POOL_REFRESH_EVENT, {});
    }
    setWasAnswering(isAnswering);
  });
  useEffect(() => detectAnswerEnd(), [isAnswering]);
  return setChatId;
}
