import { useIsGuest } from '@/core/auth';
import { GuestNotice } from '@/design/screen';
import { MessageCenterPanel } from './panel/MessageCenterPanel';
import { useInboxCenter } from './use-inbox-center';

/** The message centre as a screen. Raises no notifications, as the sidebar beside it does. */
export default function MessageCenterPage() {
  const inbox = useInboxCenter({ surfaceNotifications: false });
  if (useIsGuest()) return <GuestNotice text="登录后查看你的消息" />;
  return (
    <MessageCenterPanel
      unreadCount={inbox.unreadCount}
      readCount={inbox.readCount}
      unreadItems={inbox.unreadItems}
      readItems={inbox.readItems}
      loading={inbox.loading}
      failed={inbox.failed}
      onRetry={inbox.retry}
      onMarkRead={inbox.markRead}
      onMarkAllRead={inbox.markAllRead}
      onOpenDetail={inbox.openDetail}
    />
  );
}
