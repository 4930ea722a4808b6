import type { World } from '../core';
import { readMessages } from './message-store';
import { chats } from './seed';

/** Finds the user's chat in which one of these company lists was created. */
export const chatOfList = (world: World, user_id: string, lists: readonly number[]): number | undefined =>
  world.ownedBy(chats, user_id).find((chat) =>
    readMessages(world, chat).some(({ actions = [] }) =>
      actions.some((action) => {
        const { card } = JSON.parse(action) as { card?: { id: number } };
        return card && lists.includes(card.id);
      }),
    ),
  )?.id;
