import { newestBy, pageOf, routes, type Call } from '../core';
import { inbox } from './seed';

const messages = (call: Call) => call.world.ownedBy(inbox, call.me);

export default routes((on) => {
  on.get('/inbox/messages', (call) => {
    const all = messages(call).toSorted(newestBy('created_at'));
    const unread = all.filter((message) => !message.is_read);
    const filtered = { unread, read: all.filter((message) => message.is_read) }[
      call.query.get('status') ?? ''
    ];
    return {
      data: {
        ...pageOf(call, filtered ?? all),
        unread_count: unread.length,
        unnotified_items: unread.filter((message) => !message.notified),
      },
    };
  });
  on.post('/inbox/messages/mark-read', (call) => {
    const ids = call.list('ids');
    const selectedMessages = messages(call).filter(
      (message) => !message.is_read && (call.flag('all_unread') || ids.includes(String(message.id))),
    );
    for (const message of selectedMessages) message.is_read = true;
    return { data: { updated: selectedMessages.length } };
  });
  on.post('/inbox/messages/mark-notified', (call) => {
    const ids = call.list('ids');
    const selectedMessages = messages(call).filter((message) => ids.includes(String(message.id)));
    for (const message of selectedMessages) message.notified = true;
    return { data: { updated: selectedMessages.length } };
  });
});
