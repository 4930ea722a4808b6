import type { Call } from '../core/call';
import { found } from '../core/resource';
import type { ChatRecord } from './records';
import { chats } from './seed';

/** The caller's own chat that the address names. */
export function chatOf(call: Call): ChatRecord {
  const mine = call.world.get(chats).filter((chat) => chat.user_id === call.me);
  return found(mine, call.params['id'], '会话不存在');
}
