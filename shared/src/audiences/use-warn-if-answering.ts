import { isBusyState } from '@/conversation/stream-state';
import { useCallback } from 'react';
import type { AcquisitionAgent } from '@/agents/model/record';
import { chatOfAgent, notStartedText } from '@/agents/model/run-chat';
import { ChatContext } from '@/conversation/chat-context';
import { showGlobalToast } from '@/design/theme';

/**
 * Returns a function that checks whether the audience's chat is still answering, and shows a notice if so. A run is an
 * answer in that chat, so it cannot start then.
 */
export function useWarnIfAnswering(): (agent: AcquisitionAgent) => boolean {
  const chat = ChatContext.useStoreApi();
  return useCallback(
    (agent) => {
      const chatId = chatOfAgent(agent);
      const isBusy = chatId !== null && isBusyState(chat.getState().getSSEStreamState(chatId));
      if (isBusy) showGlobalToast(notStartedText(agent.audience_card?.is_running), 'error');
      return isBusy;
    },
    [chat],
  );
}
