import { onEarlierNotificationClick } from '@/platform/notifications';
import { navigation } from '@/routing/navigation';
import { buildChatRoute } from '@/routing/chat-link';
import { NAVIGATION_ROUTES } from '@/routing/paths';

/** A click on what was raised before the page was loaded anew leads to its chat, or to the messages. */
export function openEarlierNotifications(): void {
  onEarlierNotificationClick((id) => {
    const chat = /^chat-(\d+)$/.exec(id)?.[1];
    if (chat) navigation.navigate(buildChatRoute(Number(chat)));
    else if (id.startsWith('inbox-')) navigation.navigate(NAVIGATION_ROUTES.INBOX);
  });
}
