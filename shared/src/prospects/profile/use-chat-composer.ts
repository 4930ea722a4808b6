import { useCallback } from 'react';
import { useComposerRequest, type ChatComposerRequest } from '@/conversation/composer-request';
import { navigation } from '@/routing/navigation';
import { NAVIGATION_ROUTES } from '@/routing/paths';

/**
 * Opens the chat with quoted companies from another page. It always navigates there: a message with `autoSend` would
 * otherwise be sent, and charged, when the chat is next opened.
 */
export function useChatComposer(): (request: ChatComposerRequest) => void {
  const ask = useComposerRequest();
  return useCallback(
    (request) => {
      ask(request);
      navigation.navigate(NAVIGATION_ROUTES.CHAT);
    },
    [ask],
  );
}
