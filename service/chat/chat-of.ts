import { mayManage } from '../account/seed';
import type { Call } from '../core/call';
import { findOr404 } from '../core/resource';
import type { ChatRecord } from './records';
import { chats } from './seed';

/** Whether a request may have a chat: everybody their own; administrators also read those of their members. */
export const isOpenTo = ({ world, me, request }: Call, { user_id }: ChatRecord): boolean =>
  user_id === me || (request.method === 'GET' && mayManage(world, me, user_id));

/** The chat that the address names. */
export function chatOf(call: Call): ChatRecord {
  const open = call.world.get(chats).filter((chat) => isOpenTo(call, chat));
  return findOr404(open, call.params['id'], '会话不存在');
}
