import type { World } from '../../core';
import { LAMPS, tradeOf } from '../../trade/trade';

/** The Chinese names of the goods in a user's mails, by their English ones. */
export const namesFor = (world: World, user_id: string): ReadonlyMap<string, string> =>
  new Map([...LAMPS.goods, ...tradeOf(world, user_id).goods].map(({ name, english }) => [english, name]));
