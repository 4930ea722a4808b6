/*
 * Connects a mounted screen to the shared inbox store. Mounting registers a watcher, which lets
 * the store poll, and each response may hand over unnotified messages to be raised as system
 * notifications. A click on a notification and openDetail both end in openTarget, which chooses
 * the destination.
 */
import { useCallback, useEffect } from 'react';
import { navigation, useCurrentRoutePath } from '@/routing/navigation';
import { NAVIGATION_ROUTES as ROUTES } from '@/routing/paths';
import { useOptionalProfileModal } from '@/navigation/profile-modal';
import { markInboxMessagesRead, type InboxMessage } from './api';
import { isInboxRoute, useInboxContext } from './store';
import { resolveInboxOpenTarget } from './open-target';

/**
 * The inbox for a screen, polled while the screen is mounted. The sidebar raises the system notifications; all
 * other screens must turn them off.
 */
export function useInboxCenter({ surfaceNotifications = true }: { surfaceNotifications?: boolean } = {}) {
  const inbox = useInboxContext();
  const { watch, refresh, unnotifiedItems, surfaceUnnotified } = inbox;
  const openProfileModal = useOptionalProfileModal()?.openProfileModal;

  const openTarget = useCallback(
    (message: InboxMessage) => {
      // Any other kind of target leads nowhere, and without a profile modal around the screen the
      // second case does nothing.
      const target = resolveInboxOpenTarget(message);
      if (target.kind === 'outreach') navigation.navigate(target.address);
      if (target.kind === 'profile_outreach_accounts') openProfileModal?.('outreachAccounts');
    },
    [openProfileModal],
  );
  const openDetail = useCallback(
    async (message: InboxMessage) => {
      // The request starts before the navigation but is awaited after it, so the target opens
      // without delay and the refresh runs once marking has ended.
      const marked = markInboxMessagesRead({ ids: [message.id] });
      openTarget(message);
      await marked;
      await refresh();
    },
    [openTarget, refresh],
  );

  // watch returns its own undo, which the effect uses as cleanup, so the watcher count falls again
  // on unmount.
  useEffect(watch, [watch]);
  useEffect(() => {
    if (surfaceNotifications) void surfaceUnnotified(unnotifiedItems, openTarget);
  }, [surfaceNotifications, surfaceUnnotified, unnotifiedItems, openTarget]);

  return {
    ...inbox,
    openDetail,
    openMessageCenter: () => navigation.navigate(ROUTES.INBOX),
    inboxPageOpen: isInboxRoute(useCurrentRoutePath()),
  };
}
