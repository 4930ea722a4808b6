import { ACCOUNTS } from '../account/seed';
import { MINUTE } from '../core/clock';
import type { World, WorldData } from '../core/world';
import { distinctName, inventCompany } from './invent';
import { goodsNamed, type Product } from '../trade/goods';
import { MARKETS, type Market } from './markets';
import type { ProspectCompany } from './records';

const SIZE = 10_000;
/** Their ids begin far above those that the world gives. */
const FIRST_ID = 1_000_000;
const GOODS = ['筒灯', '露营灯', '五金', '厨具', '家居', '园艺'].map(goodsNamed);
const TAGS = [[], [1], [], [2], [], [1, 3], [], []];
const GROUPS = [null, 11, 12, null, 13];

function member(index: number, born: number): ProspectCompany {
  const market = MARKETS[index % MARKETS.length] as Market;
  const number = Math.floor(index / MARKETS.length);
  const company = inventCompany({
    id: FIRST_ID + index,
    user_id: ACCOUNTS.many.user_id,
    market,
    product: GOODS[number % GOODS.length] as Product,
    number,
    name: distinctName(market, number),
    // Two at a time, as a search finds them.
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

/** The numbers of some of them, those that were found first at the end. */
export const crowdIds = (from: number, count: number): number[] =>
  Array.from({ length: count }, (_, index) => FIRST_ID + from + count - 1 - index);

const crowds = new WeakMap<WorldData, ProspectCompany[]>();

/**
 * The companies of the account "many", made from their index when first asked for. They stay out of the data file, which
 * would grow by 15 MB: what is changed about them lasts until the service ends.
 */
export function crowdOf(world: World): ProspectCompany[] {
  const known = crowds.get(world.data);
  if (known) return known;
  const crowd = Array.from({ length: SIZE }, (_, index) => member(index, world.data.born));
  crowds.set(world.data, crowd);
  return crowd;
}
