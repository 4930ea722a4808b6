import { onEarlierNotificationClick } from '@/platform/notifications';
import { navigation } from '@/routing/navigation';
import { buildChatRoute } from '@/routing/chat-link';
import { NAVIGATION_ROUTES } from '@/routing/paths';

/** Handles clicks on notifications from before a reload: opens the chat or the message centre. */
export function openEarlierNotifications(): void {
  onEarlierNotificationClick((id) => {
    const chat = /^chat-(\d+)$/.exec(id)?.[1];
    if (chat) navigation.navigate(buildChatRoute(Number(chat)));
    else if (id.startsWith('inbox-')) navigation.navigate(NAVIGATION_ROUTES.INBOX);
  });
}
