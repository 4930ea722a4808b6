import { remove, routes } from '../core';
import { favorites, feedbacks } from '../shell/seed';
import { chatOf } from './chat-of';
import { messagesOf } from './message-store';

const PAGE_SIZE = 100;

export default routes((on) => {
  /** Oldest first; `last_message_id` is the cursor for the next page. */
  on.get('/chats/:id/messages', (call) => {
    let all = messagesOf(call.world, chatOf(call).id);
    const group = call.query.get('group_id');
    if (group) {
      const selectedIds = call.world
        .get(favorites)
        .find(({ id, user_id }) => String(id) === group && user_id === call.me)?.meta.message_ids;
      // A favourite without selected messages contains the whole chat.
      if (selectedIds?.length) all = all.filter(({ id }) => selectedIds.includes(String(id)));
    }
    const after = call.number('last_message_id', 0);
    const rest = after ? all.filter(({ id }) => id > after) : all;
    const rated = new Map(
      call.world
        .ownedBy(feedbacks, call.me)
        .filter(({ kind }) => kind === 'message')
        .map(({ subject_id, body }) => [subject_id, body['type']]),
    );
    const data = rest.slice(0, PAGE_SIZE).map((message) => {
      const feedback_type = rated.get(String(message.id));
      return feedback_type ? { ...message, feedback_type } : message;
    });
    return { data, has_more: rest.length > PAGE_SIZE, last_message_id: data.at(-1)?.id ?? null };
  });
  on.delete('/chats/:id/messages', (call) => {
    const ids = call.list('message_ids');
    const all = messagesOf(call.world, chatOf(call).id);
    return { data: { deleted: remove(all, ({ id }) => ids.includes(String(id))) } };
  });
});
