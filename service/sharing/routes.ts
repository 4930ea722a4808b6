import { messagesOf } from '../chat/message-store';
import { chats } from '../chat/seed';
import { created, Refusal } from '../core/answers';
import { found } from '../core/resource';
import { routes } from '../core/router';
import { part } from '../core/world';

interface ShareRecord {
  id: number;
  user_id: string;
  name: string;
  created_at: string;
  meta: { hash: string; chat_id: number };
  message_ids: string[];
}
const shares = part('message-shares', (): ShareRecord[] => []);
const PAGE = 20;

export default routes((on) => {
  on.post('/sharing/messages', (call) => {
    const mine = call.world.get(chats).filter((chat) => chat.user_id === call.me);
    const chat = found(mine, String(call.number('chat_id', 0)), '会话不存在');
    const message_ids = ((call.body['message_ids'] ?? []) as unknown[]).map(String);
    if (!message_ids.length) throw new Refusal(400, '请选择要分享的消息');
    const id = call.world.nextId('message-share');
    const group: ShareRecord = {
      id,
      user_id: call.me,
      name: call.text('name'),
      created_at: call.world.time(),
      // With signs that a link must encode.
      meta: { hash: `share+${id}/${chat.id}`, chat_id: chat.id },
      message_ids,
    };
    call.world.get(shares).push(group);
    return created({ group });
  });
  on.open.get('/sharing', (call) => {
    const group = call.world.get(shares).find(({ meta }) => meta.hash === call.query.get('hash'));
    if (!group) throw new Refusal(404, '分享不存在');
    const all = messagesOf(call.world, group.meta.chat_id).filter(({ id }) =>
      group.message_ids.includes(String(id)),
    );
    const from = (call.number('page', 1) - 1) * PAGE;
    return { group, messages: { data: all.slice(from, from + PAGE), has_more: all.length > from + PAGE } };
  });
});
