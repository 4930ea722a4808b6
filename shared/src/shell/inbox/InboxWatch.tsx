import { useEffect } from 'react';
import { useInboxCenter } from './use-inbox-center';

/**
 * Watches the user's messages for as long as the sidebar is there, raises their notifications and tells how many are
 * unread. Draws nothing.
 */
export function InboxWatch({ onUnreadCountChange }: { onUnreadCountChange: (count: number) => void }) {
  const { unreadCount } = useInboxCenter();
  useEffect(() => onUnreadCountChange(unreadCount), [onUnreadCountChange, unreadCount]);
  return null;
}
