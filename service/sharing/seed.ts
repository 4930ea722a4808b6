import { readMessages } from '../chat/message-store';
import { chats, SHOWCASE } from '../chat/seed';
import { part } from '../core/world';

export interface ShareRecord {
  id: number;
  user_id: string;
  name: string;
  created_at: string;
  meta: { hash: string; chat_id: number };
  message_ids: string[];
}

/** The examples of the landing are shared whole. Their hashes never change and hold signs that a link must encode. */
export const shares = part('message-shares', ({ world }): ShareRecord[] =>
  world
    .get(chats)
    .filter(({ user_id }) => user_id === SHOWCASE)
    .map((chat, index) => ({
      id: index + 1,
      user_id: SHOWCASE,
      name: chat.name,
      created_at: chat.updated_at,
      meta: { hash: `case+${index + 1}/lance`, chat_id: chat.id },
      message_ids: readMessages(world, chat).map(({ id }) => String(id)),
    })),
);
