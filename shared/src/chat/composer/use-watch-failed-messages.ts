import { useEffect } from 'react';
import { onceFor } from '@/platform/once-for';
import { composerOf, type ComposerStore } from './composer-store';
import { watchFailedMessages } from './failed-messages';
import { useOptionalComposerStores } from './use-composer-store';

const startWatching = onceFor((composer: ComposerStore) => {
  const stop = watchFailedMessages(composer);
  composer.ended.addEventListener('abort', stop);
  return stop;
});

/**
 * Starts watching failed messages for the user's composer. Called by the list of messages, so that it is done before one can be
 * resent there.
 */
export function useWatchFailedMessages(): void {
  const stores = useOptionalComposerStores();
  useEffect(() => {
    if (stores) startWatching(composerOf(stores));
  }, [stores]);
}
