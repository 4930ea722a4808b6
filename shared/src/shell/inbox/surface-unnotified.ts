import { isMessageNotificationEnabled } from '@/core/notifications/message-preference';
import { isHandoffSessionActive } from '@/core/session';
import { showBrowserNotification } from '@/platform/notifications';
import {
  markInboxMessagesNotified,
  markInboxMessagesRead,
  type InboxMessage,
  type InboxMessageId,
} from './api';

type Open = (message: InboxMessage) => void;

const raise = (message: InboxMessage, open: Open): Promise<boolean> => {
  const body = message.body || message.description;
  return showBrowserNotification({
    title: message.title ?? '',
    ...(body ? { body } : {}),
    tag: `inbox-${message.id}`,
    onlyWhenHidden: false,
    onClick: () => {
      void markInboxMessagesRead({ ids: [message.id] });
      open(message);
    },
  });
};

/**
 * Raises one system notification for each message. Accepts the same message repeatedly: it comes again until
 * the service has marked it, or while the browser asks for permission. Rejected notifications are retried.
 */
export function createInboxNotifier() {
  const handled = new Set<InboxMessageId>();
  let isBusy = false;
  return async function surfaceUnnotified(messages: readonly InboxMessage[], open: Open): Promise<void> {
    if (isBusy || !messages.length || isHandoffSessionActive()) return;
    isBusy = true;
    const isEnabled = await isMessageNotificationEnabled();
    for (const message of messages) {
      if (!handled.has(message.id) && (!isEnabled || (await raise(message, open)))) handled.add(message.id);
    }
    const ids = messages.map(({ id }) => id).filter((id) => handled.has(id));
    if (ids.length) await markInboxMessagesNotified(ids);
    isBusy = false;
  };
}
