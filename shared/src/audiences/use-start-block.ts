import { isBusyState } from '@/conversation/stream-state';
import { useCallback } from 'react';
import type { AcquisitionAgent } from '@/agents/model/record';
import { chatOfAgent, STILL_ANSWERING } from '@/agents/model/run-chat';
import { ChatContext } from '@/conversation/chat-context';
import { showGlobalToast } from '@/design/theme';

/** A run is an answer in the audience's chat: while another one is being given there, none begins, and the user is told. */
export function useStartBlock(): (agent: AcquisitionAgent) => boolean {
  const chat = ChatContext.useStoreApi();
  return useCallback(
    (agent) => {
      const chatId = chatOfAgent(agent);
      const isBusy = chatId !== null && isBusyState(chat.getState().getSSEStreamState(chatId));
      if (isBusy) showGlobalToast(STILL_ANSWERING, 'error');
      return isBusy;
    },
    [chat],
  );
}
