import { useMemo } from 'react';
import { useOptionalAuthStore } from '@/core/auth';
import { useOptionalCreditStore } from '@/credit/store';
import { navigationContext } from '@/navigation/navigation-context';
import { ChatContext } from '@/conversation/chat-context';
import { composerOf, type ComposerStore, type ComposerStores } from './composer-store';

/**
 * Returns the stores needed for sending, or null where messages are rendered without these stores: in the gallery and in
 * tests.
 */
export function useOptionalComposerStores(): ComposerStores | null {
  const chat = ChatContext.useOptionalStoreApi();
  const navigation = navigationContext.useOptionalStoreApi();
  const auth = useOptionalAuthStore();
  const credit = useOptionalCreditStore();
  return useMemo(
    () => (chat && navigation && auth && credit ? { chat, navigation, auth, credit } : null),
    [chat, navigation, auth, credit],
  );
}

export function useComposerStore(): ComposerStore {
  const stores = useOptionalComposerStores();
  if (!stores) throw new Error('The composer must be used within the stores of an account');
  return composerOf(stores);
}
