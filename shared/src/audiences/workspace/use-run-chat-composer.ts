import { useCallback } from 'react';
import { useComposerRequest, type ChatComposerRequest } from '@/conversation/composer-request';
import { useChatComposer } from '@/prospects/profile/use-chat-composer';
import type { Run } from './use-run';

/** Questions about companies go to the chat of the runs; to a new one if that was deleted. */
export function useRunChatComposer({ state, dispatch, runChatId }: Run) {
  const isChatDeleted = runChatId === null && state.deletedChatId !== null;
  const askNewChat = useChatComposer();
  const askOpenChat = useComposerRequest();
  const openRunChatComposer = useCallback(
    (request: ChatComposerRequest) => {
      if (!request.quotes.length) return;
      if (isChatDeleted) return askNewChat({ ...request, forceNewChat: true });
      // Unknown until the audience's runs have loaded.
      if (runChatId === null) return;
      dispatch({ type: 'openChat', chatId: runChatId });
      askOpenChat({
        ...request,
        targetConversationId: runChatId,
        forceNewChat: false,
        // The list of chats may not contain the chat of a new run yet.
        reuseCurrentConversation: true,
      });
    },
    [dispatch, runChatId, isChatDeleted, askNewChat, askOpenChat],
  );
  return {
    isChatDeleted,
    /** Opens the chat with companies attached to the next message. */
    openRunChatComposer,
    followUpLabel: isChatDeleted ? '在新对话追问' : '在当前对话进行追问',
  };
}
