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
 * Raises a system notification for each message that had none. It may be offered the same message many times: until
 * the service has heard of it, or while a browser still asks for permission. One that was refused is tried again.
 */
export function createInboxNotifier() {
  const settled = new Set<InboxMessageId>();
  let isBusy = false;
  return async function surfaceUnnotified(messages: readonly InboxMessage[], open: Open): Promise<void> {
    if (isBusy || !messages.length || isHandoffSessionActive()) return;
    isBusy = true;
    const isWanted = await isMessageNotificationEnabled();
    for (const message of messages) {
      if (!settled.has(message.id) && (!isWanted || (await raise(message, open)))) settled.add(message.id);
    }
    const ids = messages.map(({ id }) => id).filter((id) => settled.has(id));
    if (ids.length) await markInboxMessagesNotified(ids);
    isBusy = false;
  };
}
