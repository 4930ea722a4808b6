import { useCallback } from 'react';
import { ChatContext } from './chat-context';
import type { ChatId, ComposerQuote } from './types';

/**
 * A request that puts companies into a chat's composer. Lists and profiles of companies pass it to the screen that
 * contains them, which opens the chat.
 */
export interface ChatComposerRequest {
  quotes: ComposerQuote[];
  presetMessage?: string;
  /** Sends the message immediately, which may cost points. */
  autoSend?: true;
  targetConversationId?: ChatId;
  forceNewChat: boolean;
  /** Uses the chat on the screen, even if the list of chats does not contain it yet. */
  reuseCurrentConversation?: true;
}

/**
 * Returns a function that stores a request for the chat window. The caller must make sure that this window
 * opens.
 */
export function useComposerRequest() {
  const chat = ChatContext.useStoreApi();
  return useCallback(
    ({ presetMessage, ...request }: ChatComposerRequest) =>
      chat.getState().enqueueComposerIntent({
        ...request,
        ...(presetMessage && { presetChatInput: presetMessage }),
      }),
    [chat],
  );
}
