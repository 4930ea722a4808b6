import { addMonths, DAY, defineData, type World } from '../core';
import samples from './samples.json?raw';

/** The service's numbers for the membership tiers. */
export const MEMBER_TYPES = { none: 1, unlimited: 3, basic: 4, standard: 5, premium: 6 } as const;

/** A period of membership. Periods follow one another without gaps. */
export interface Period {
  id: number;
  user_id: string;
  /** One of `MEMBER_TYPES`. */
  member_type: number;
  /** Number of months paid for; 0 for a gift. */
  months: number;
  start_at: string;
  end_at: string;
}

interface Length {
  months: number;
  /** Days of a gift. */
  days?: number;
}
/** The end of a period that begins or continues at this time. A year ends on the same date. */
const extend = (from: string, { months, days = 0 }: Length): string =>
  new Date(addMonths(Date.parse(from), months) + days * DAY).toISOString();

/** The successive periods of each user, from the start of the first one. */
type Row = [user_id: string, start_at: string, tiers: [tier: keyof typeof MEMBER_TYPES, months: number][]];

export const periods = defineData('membership-periods', ({ read }): Period[] =>
  (read(samples) as { periods: Row[] }).periods
    .flatMap(([user_id, since, tiers]) => {
      let end_at = since;
      return tiers.map(([tier, months]) => {
        const start_at = end_at;
        end_at = extend(start_at, { months });
        return { user_id, member_type: MEMBER_TYPES[tier], months, start_at, end_at };
      });
    })
    .map((period, index) => ({ id: index + 1, ...period })),
);

/** Compares membership types: a higher rank includes more. */
export const RANKS: Readonly<Record<number, number>> = {
  [MEMBER_TYPES.basic]: 1,
  [MEMBER_TYPES.standard]: 2,
  [MEMBER_TYPES.premium]: 3,
  [MEMBER_TYPES.unlimited]: 4,
};

const end = ({ end_at }: Period): number => Date.parse(end_at);
const periodsOf = (world: World, user_id: string): Period[] =>
  world.ownedBy(periods, user_id).toSorted((one, other) => end(one) - end(other));

/** The current period and those that follow it. */
export function entitlementsOf(world: World, user_id: string): { current: Period | null; queue: Period[] } {
  const [current = null, ...queue] = periodsOf(world, user_id).filter(
    (period) => end(period) > world.clock.now(),
  );
  return { current, queue };
}

export function membershipOf(world: World, user_id: string) {
  const { current } = entitlementsOf(world, user_id);
  // A gift leaves no expired membership behind.
  const last = current ?? periodsOf(world, user_id).findLast(({ months }) => months);
  return {
    /** One of `MEMBER_TYPES`: the current or last tier. */
    member_type: last?.member_type ?? MEMBER_TYPES.none,
    member_expired: Boolean(last) && !current,
    member_expire_at: last?.end_at ?? null,
  };
}

interface Purchase extends Length {
  member_type: number;
}

/** Computes all periods of the user after a purchase, in order, and the one that contains it. Stores nothing. */
export function planPurchase(world: World, user_id: string, purchase: Purchase) {
  const { member_type, months } = purchase;
  const { current, queue } = entitlementsOf(world, user_id);
  const now = world.time();
  const end_at = extend(now, purchase);
  const added: Period = { id: 0, user_id, member_type, months, start_at: now, end_at };
  if (!current) return { mode: 'start' as const, bought: added, newPeriods: [added] };

  const rankDifference = (RANKS[member_type] ?? 0) - (RANKS[current.member_type] ?? 0);
  if (rankDifference > 0 && !queue.length)
    return { mode: 'upgrade' as const, bought: added, newPeriods: [added] };
  const total = current.months + months;
  const extended = { ...current, months: total, end_at: extend(current.end_at, purchase) };
  const [mode, order, at] =
    rankDifference === 0
      ? (['renew', [extended, ...queue], 0] as const)
      : rankDifference > 0
        ? (['queued_upgrade', [current, added, ...queue], 1] as const)
        : (['downgrade_queue', [current, ...queue, added], queue.length + 1] as const);
  let last: Period = order[0];
  const following = order.slice(1).map((period) => {
    last = { ...period, start_at: last.end_at, end_at: extend(last.end_at, period) };
    return last;
  });
  const newPeriods = [order[0], ...following];
  return { mode, bought: newPeriods[at] ?? added, newPeriods };
}

export function extendMembership(world: World, user_id: string, bought: Purchase): void {
  const { newPeriods: held } = planPurchase(world, user_id, bought);
  const others = world
    .get(periods)
    .filter((period) => period.user_id !== user_id || end(period) <= world.clock.now());
  world.set(periods, [
    ...others,
    ...held.map((period) => ({ ...period, id: period.id || world.nextId('membership-period') })),
  ]);
}
