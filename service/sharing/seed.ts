import { readMessages } from '../chat/message-store';
import type { ChatRecord } from '../chat/records';
import { chats, SHOWCASE } from '../chat/seed';
import { defineData, type World } from '../core';

export interface ShareRecord {
  id: number;
  user_id: string;
  name: string;
  created_at: string;
  meta: { hash: string; chat_id: number };
  message_ids: string[];
}

/** Shares a whole chat. The hash is fixed and contains characters that a link must encode. */
const shareChat = (world: World, chat: ChatRecord, id: number, hash: string): ShareRecord => ({
  id,
  user_id: chat.user_id,
  name: chat.name,
  created_at: chat.updated_at,
  meta: { hash, chat_id: chat.id },
  message_ids: readMessages(world, chat).map((message) => String(message.id)),
});

/** Chats that the account `complete` has shared. */
const SHARED_CHATS = [101, 102, 106];

/** The landing page's example chats, and the shares of `complete`; the last one has no name. */
export const shares = defineData('message-shares', ({ world }): ShareRecord[] => {
  const all = world.get(chats);
  const examples = all.filter(({ user_id }) => user_id === SHOWCASE);
  const own = all.filter(({ id }) => SHARED_CHATS.includes(id));
  return [
    ...examples.map((chat, index) => shareChat(world, chat, index + 1, `case+${index + 1}/lance`)),
    ...own.map((chat, index) => ({
      ...shareChat(world, chat, index + 51, `own+${index + 1}/lance`),
      ...(index === 2 && { name: '' }),
    })),
  ];
});
