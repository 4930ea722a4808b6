import { useCallback } from 'react';
import { useComposerRequest, type ChatComposerRequest } from '@/conversation/composer-request';
import { navigation } from '@/routing/navigation';
import { NAVIGATION_ROUTES } from '@/routing/paths';

/**
 * Hands companies to the chat from a page of their own. Always leads there: words that are sent at once would otherwise be
 * sent, and paid for, at the chat's next opening.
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
