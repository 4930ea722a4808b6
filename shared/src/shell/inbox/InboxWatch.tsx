import { useEffect } from 'react';
import { useInboxCenter } from './use-inbox-center';

/**
 * Polls the messages while the sidebar is mounted, raises their system notifications and reports the unread
 * count. Renders nothing.
 */
export function InboxWatch({ onUnreadCountChange }: { onUnreadCountChange: (count: number) => void }) {
  const { unreadCount } = useInboxCenter();
  useEffect(() => onUnreadCountChange(unreadCount), [onUnreadCountChange, unreadCount]);
  return null;
}
