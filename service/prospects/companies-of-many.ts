import { ACCOUNTS } from '../account/seed';
import { MINUTE, type World, type WorldData } from '../core';
import { distinctName, inventCompany } from './invent';
import { newGoods, type Goods } from '../trade/goods';
import { MARKETS, type Market } from './markets';
import type { ProspectCompany } from './records';

const SIZE = 10_000;
/** Far above the ids that a world assigns. */
const FIRST_ID = 1_000_000;
const GOODS = [
  newGoods('筒灯', 'downlights'),
  newGoods('露营灯', 'camping lanterns'),
  newGoods('五金', 'hardware'),
  newGoods('厨具', 'kitchenware'),
  newGoods('家具', 'furniture'),
  newGoods('花盆', 'flower pots'),
];
const TAGS = [[], [1], [], [2], [], [1, 3], [], []];
const GROUPS = [null, 11, 12, null, 13];

function inventMember(index: number, born: number): ProspectCompany {
  const market = MARKETS[index % MARKETS.length] as Market;
  const number = Math.floor(index / MARKETS.length);
  const company = inventCompany({
    id: FIRST_ID + index,
    user_id: ACCOUNTS.many.user_id,
    market,
    goods: GOODS[number % GOODS.length] as Goods,
    number,
    name: distinctName(market, number),
    // Two companies at a time, as a search finds them.
    time: new Date(born - Math.floor(index / 2) * 50 * MINUTE).toISOString(),
  });
  return {
    ...company,
    tag_ids: [...(TAGS[index % TAGS.length] ?? [])],
    sea_group_id: GROUPS[index % GROUPS.length] ?? null,
    has_background_check: index % 9 === 0,
    is_read: index % 3 > 0,
  };
}

/** A range of company ids, the most recently found first. */
export const idsOfMany = (from: number, count: number): number[] =>
  Array.from({ length: count }, (_, index) => FIRST_ID + from + count - 1 - index);

const generated = new WeakMap<WorldData, ProspectCompany[]>();

/**
 * The companies of the account `many`, generated on first use. They are left out of the data file, which
 * would grow by 15 MB, so changes to them are lost when the service stops.
 */
export function companiesOfMany(world: World): ProspectCompany[] {
  const existing = generated.get(world.data);
  if (existing) return existing;
  const list = Array.from({ length: SIZE }, (_, index) => inventMember(index, world.data.born));
  generated.set(world.data, list);
  return list;
}
