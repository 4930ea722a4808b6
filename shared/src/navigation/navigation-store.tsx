import { useCallback, useEffect, useRef, useState, useSyncExternalStore, type ReactNode } from 'react';
import { useAccountLoad, useAuthStore } from '@/core/auth';
import { provideStoredFiles } from '@/design/markdown/stored-files';
import { subscribeRoute } from '@/routing/navigation';
import { isStandaloneSharingRoute } from '@/routing/web-path';
import { createNavigationStore } from './create-navigation-store';
import { followAddress } from './follow-address';
import { followEvents } from './follow-events';
import { loadForUser } from './load-for-user';
import { mendChatList } from './mend-chat-list';
import { navigationContext } from './navigation-context';

/** Lives as long as the business screens of one user. */
export function NavigationProvider({ children }: { children?: ReactNode }) {
  const auth = useAuthStore();
  const [store] = useState(() => createNavigationStore(auth));
  const isSharing = useSyncExternalStore(subscribeRoute, isStandaloneSharingRoute);
  const hasBegun = useRef(false);

  useEffect(() => {
    const stops = [followEvents(store), followAddress(store), provideStoredFiles(store), mendChatList(store)];
    return () => {
      for (const stop of stops) stop();
      store.getState().clearAvatarBlobUrl();
    };
  }, [store]);
  useAccountLoad(
    useCallback(async () => {
      // A shared page is nobody's own.
      if (isSharing) return true;
      const comesBack = hasBegun.current;
      hasBegun.current = true;
      return loadForUser(store, comesBack);
    }, [store, isSharing]),
  );

  return <navigationContext.Provider store={store}>{children}</navigationContext.Provider>;
}
