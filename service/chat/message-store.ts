import { part, type World } from '../core/world';
import { historyOf } from './history/build';
import type { ChatRecord, StoredMessage } from './records';
import { chats } from './seed';

/** Messages by chat, oldest first. */
const messages = part('chat-messages', (): Record<number, StoredMessage[]> => ({}));

/** What has been said in a chat. Reading a past conversation does not write it down. */
export const readMessages = (world: World, chat: ChatRecord): readonly StoredMessage[] =>
  world.get(messages)[chat.id] ?? (chat.id < 10_000 ? historyOf(chat).messages : []);

/** A chat's messages. Those of a seeded chat are written when somebody first asks for them. */
export function messagesOf(world: World, chat_id: number): StoredMessage[] {
  const all = world.get(messages);
  const known = all[chat_id];
  if (known) return known;
  const chat = world.get(chats).find(({ id }) => id === chat_id);
  world.changes += 1;
  return (all[chat_id] = chat ? historyOf(chat).messages : []);
}
