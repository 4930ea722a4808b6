import { useCallback } from 'react';
import { ChatContext } from '@/conversation/chat-context';
import { navigation } from '@/routing/navigation';
import { NAVIGATION_ROUTES } from '@/routing/paths';
import type { ChatComposerRequest } from './props';

/**
 * Hands companies to the chat from a page of their own. Always leads there: words that are sent at once would otherwise be
 * sent, and paid for, at the chat's next opening.
 */
export function useChatComposer(): (request: ChatComposerRequest) => void {
  const chat = ChatContext.useStoreApi();
  return useCallback(
    ({ presetMessage, ...request }) => {
      chat
        .getState()
        .enqueueComposerIntent({ ...request, ...(presetMessage && { presetChatInput: presetMessage }) });
      navigation.navigate(NAVIGATION_ROUTES.CHAT);
    },
    [chat],
  );
}
