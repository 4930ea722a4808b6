import { HttpError, newestBy, pageOf, remove, routes } from '../core';
import { favorites } from './seed';

/** Favourite messages of chats. */
export default routes((on) => {
  on.get('/favorite/group', (call) => {
    const mine = call.world.ownedBy(favorites, call.me);
    const { items, ...figures } = pageOf(call, mine.toSorted(newestBy('created_at')), 20);
    return { groups: items, ...figures };
  });
  on.delete('/favorite/group', (call) => {
    const id = call.text('id');
    const all = call.world.get(favorites);
    if (!remove(all, (group) => group.user_id === call.me && String(group.id) === id))
      throw new HttpError(404, '收藏不存在');
    return { success: true };
  });
  on.post('/favorite/messages', (call) => {
    const group = {
      id: call.world.nextId('favorite'),
      user_id: call.me,
      name: call.text('name'),
      meta: {
        chat_id: call.number('chat_id', 0),
        type: 'chat' as const,
        message_ids: call.list('message_ids'),
      },
      created_at: call.world.time(),
    };
    call.world.get(favorites).push(group);
    return group;
  });
});
