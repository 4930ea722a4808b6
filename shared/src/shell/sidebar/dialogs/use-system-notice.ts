import { useEffect } from 'react';
import { useAuthContext } from '@/core/auth';
import { useAutoPopupSlot, useNavigationUIContext } from '@/routing/navigation-ui';
import { useAutoOpen } from '@/design/overlay';
import { useNavigationContext } from '@/navigation/navigation-context';

/**
 * Opens an unread notice of the service automatically, once, and marks it as read. Returns whether it is
 * visible.
 */
export function useSystemNotice(fetchDialog: () => Promise<unknown>): boolean {
  const isSignedIn = useAuthContext((state) => state.isAuthenticated);
  const isLoaded = useNavigationContext((state) => state.notificationLoaded);
  const isUnread = useNavigationContext(
    ({ notification }) => Number(notification?.status) === 1 && notification?.is_read === false,
  );
  const markRead = useNavigationContext((state) => state.readCurrentNotification);
  const isOpen = useNavigationUIContext((state) => state.notificationModalOpen);
  const setOpen = useNavigationUIContext((state) => state.setNotificationModalOpen);

  const isPending = isSignedIn && isLoaded && isUnread;
  // Keeps less important automatic dialogs closed while the notice loads.
  const mayShow = useAutoPopupSlot('system_notice', isSignedIn && (isOpen || !isLoaded || isPending));
  const opens = useAutoOpen(mayShow && isPending && !isOpen, fetchDialog);
  useEffect(() => {
    if (!opens) return;
    setOpen(true);
    void markRead();
  }, [opens, setOpen, markRead]);
  return isOpen && mayShow;
}
