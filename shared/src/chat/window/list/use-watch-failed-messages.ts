import { useEffect } from 'react';
import { onceFor } from '@/platform/once-for';
import { composerOf, type ComposerStore } from '../../composer/composer-store';
import { watchFailedMessages } from '../../composer/failed-messages';
import { useOptionalComposerStores } from '../../composer/use-composer-store';
import { useChatView } from '../chat-view';

const startWatching = onceFor((composer: ComposerStore) => {
  const stop = watchFailedMessages(composer);
  composer.ended.addEventListener('abort', stop);
  return stop;
});

/**
 * Watches failed messages until the user signs out. Started by the list, because there they can be resent as soon as they are
 * visible.
 */
export function useWatchFailedMessages(): void {
  const stores = useOptionalComposerStores();
  const isShared = useChatView().mode === 'sharing';
  useEffect(() => {
    if (stores && !isShared) startWatching(composerOf(stores));
  }, [stores, isShared]);
}
