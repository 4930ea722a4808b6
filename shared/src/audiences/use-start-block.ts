import { isBusyState } from '@/conversation/stream-state';
import { useCallback } from 'react';
import type { AcquisitionAgent } from '@/agents/model/record';
import { chatOfAgent } from '@/agents/model/run-chat';
import { chatContext } from '@/conversation/chat-context';
import { showGlobalToast } from '@/design/theme';

/** A run is an answer in the audience's chat: while another one is being given there, none begins, and the user is told. */
export function useStartBlock(): (agent: AcquisitionAgent) => boolean {
  const chat = chatContext.useStoreApi();
  return useCallback(
    (agent) => {
      const chatId = chatOfAgent(agent);
      const isBusy = chatId !== null && isBusyState(chat.getState().getSSEStreamState(chatId));
      if (isBusy) showGlobalToast('当前对话还在回复，请稍后再开始找客', 'error');
      return isBusy;
    },
    [chat],
  );
}
