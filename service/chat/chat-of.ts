import { mayManage } from '../account/seed';
import { findOr404, type Call } from '../core';
import type { ChatRecord } from './records';
import { chats } from './seed';

/** Whether the caller may access a chat. Administrators can also read the chats of their members. */
export const canAccessChat = ({ world, me, request }: Call, { user_id }: ChatRecord): boolean =>
  user_id === me || (request.method === 'GET' && mayManage(world, me, user_id));

/** The chat with the id in the path. */
export function chatOf(call: Call): ChatRecord {
  const accessible = call.world.get(chats).filter((chat) => canAccessChat(call, chat));
  return findOr404(accessible, call.params['id'], '会话不存在');
}
