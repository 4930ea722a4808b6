import { newestBy, pageOf, routes, type Call } from '../core';
import { inbox } from './seed';

const messages = (call: Call) => call.world.ownedBy(inbox, call.me);

/** Sets a mark of the requested messages. */
const mark = (name: 'is_read' | 'notified') => (call: Call) => {
  const ids = call.list('ids');
  const isSelected = (id: number) => call.flag('all_unread') || ids.includes(String(id));
  const selected = messages(call).filter((message) => !message[name] && isSelected(message.id));
  for (const message of selected) message[name] = true;
  return { data: { updated: selected.length } };
};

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
  on.post('/inbox/messages/mark-read', mark('is_read'));
  on.post('/inbox/messages/mark-notified', mark('notified'));
});
