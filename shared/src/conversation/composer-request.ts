import { useCallback } from 'react';
import { ChatContext } from './chat-context';
import type { ChatId, ComposerQuote } from './types';

/** Hands companies to a chat's composer. Prospect page, chat panel, profile pages and audiences answer it. */
export interface ChatComposerRequest {
  quotes: ComposerQuote[];
  presetMessage?: string;
  /** Sent at once; it may cost points. */
  autoSend?: true;
  targetConversationId?: ChatId;
  forceNewChat: boolean;
}

/** Leaves a request for the window that shows its chat; whoever leaves one sees to it that this window is there. */
export function useComposerRequest() {
  const chat = ChatContext.useStoreApi();
  return useCallback(
    /** @param isKnown the chat is the one to ask, also before the list of chats holds it */
    ({ presetMessage, ...request }: ChatComposerRequest, isKnown = false) =>
      chat.getState().enqueueComposerIntent({
        ...request,
        ...(presetMessage && { presetChatInput: presetMessage }),
        ...(isKnown && { reuseCurrentConversation: true }),
      }),
    [chat],
  );
}
