import { useMemo } from 'react';
import { useAuthStore } from '@/core/auth';
import { useCreditStore } from '@/credit/store';
import { navigationContext } from '@/shell/navigation/navigation-context';
import { chatContext } from '../chat-context';
import { composerOf, type ComposerStore, type ComposerStores } from './composer-store';

export function useComposerStore(): { stores: ComposerStores; composer: ComposerStore } {
  const chat = chatContext.useStoreApi();
  const navigation = navigationContext.useStoreApi();
  const auth = useAuthStore();
  const credit = useCreditStore();
  return useMemo(() => {
    const stores = { chat, navigation, auth, credit };
    return { stores, composer: composerOf(stores) };
  }, [chat, navigation, auth, credit]);
}
