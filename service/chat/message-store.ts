import { defineData, type World } from '../core';
import { historyOf } from './history/build';
import type { ChatRecord, StoredMessage } from './records';
import { chats } from './seed';

/** Messages by chat, oldest first. */
const messages = defineData('chat-messages', (): Record<number, StoredMessage[]> => ({}));

/** Reads a chat's messages without storing those of a seeded chat. */
export const readMessages = (world: World, chat: ChatRecord): readonly StoredMessage[] =>
  world.get(messages)[chat.id] ?? (chat.id < 10_000 ? historyOf(chat).messages : []);

/** Returns a chat's stored messages; those of a seeded chat are generated and stored on first use. */
export function messagesOf(world: World, chat_id: number): StoredMessage[] {
  const all = world.get(messages);
  const stored = all[chat_id];
  if (stored) return stored;
  const chat = world.byId(chats, chat_id);
  world.changes += 1;
  return (all[chat_id] = chat ? historyOf(chat).messages : []);
}
