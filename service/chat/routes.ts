import { agents } from '../agents/seed';
import { visibleAgents } from '../agents/visible';
import { findOr404, resource, routes, type World } from '../core';
import { files } from '../files/seed';
import { canAccessChat } from './chat-of';
import { newChat, type ChatRecord } from './records';
import { chats } from './seed';

/** Pinned chats first, then by latest message. */
const order = (a: ChatRecord, b: ChatRecord) =>
  Number(b.is_pinned) - Number(a.is_pinned) ||
  b.last_message_created_at.localeCompare(a.last_message_created_at);

/** Adds the agent's current name and picture. */
function toChatBody(world: World, chat: ChatRecord) {
  const agent = world.byId(agents, chat.agent_id);
  return {
    ...chat,
    ...(agent && { agent_name: agent.name, agent_avatar_url: agent.avatar_url }),
    file_count: world.get(files).filter(({ chat_id }) => chat_id === chat.id).length,
  };
}

export default routes((on) => {
  resource(on, '/chats', {
    records: chats,
    isVisible: (chat, call) => canAccessChat(call, chat),
    order,
    listed: ({ revises }) => revises === undefined,
    toBody: (chat, { world }) => toChatBody(world, chat),
    pageSize: 50,
    notFoundText: '会话不存在',
    changes: ['name'],
    create(call) {
      const chat = newChat(call.world.nextId('chat'), call.me, call.text('name'), call.world.time());
      // Administrators can also create chats for the agents of colleagues.
      const agent = visibleAgents(call).find(({ id }) => id === call.number('agent_id', 0));
      if (!agent) return chat;
      // The agent's runs now appear in this chat.
      if (agent.agent_type === 'acquisition' && agent.user_id === call.me) agent.schedule_chat_id = chat.id;
      const { id, name, agent_type, avatar_url } = agent;
      return { ...chat, agent_id: id, agent_name: name, agent_type, agent_avatar_url: avatar_url };
    },
  });
  on.put('/chats/:id/pin', (call) => {
    const mine = call.world.ownedBy(chats, call.me);
    const chat = findOr404(mine, call.params['id'], '会话不存在');
    chat.is_pinned = call.flag('is_pinned');
    return { data: toChatBody(call.world, chat) };
  });
});
