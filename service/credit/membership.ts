import { ACCOUNTS, type AccountName } from '../account/seed';
import { DAY } from '../core/clock';
import { defineData, type World } from '../core/world';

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

export const periods = defineData('membership-periods', ({ ago }): Period[] => {
  let id = 0;
  /** `from` and `to` are in days ago; negative values lie in the future. */
  const period = (
    name: AccountName,
    tier: keyof typeof MEMBER_TYPES,
    from: number,
    to: number,
    months = 12,
  ): Period => {
    id += 1;
    return {
      id,
      user_id: ACCOUNTS[name].user_id,
      member_type: MEMBER_TYPES[tier],
      months,
      start_at: ago(from * DAY),
      end_at: ago(to * DAY),
    };
  };
  return [
    period('complete', 'premium', 155, -210),
    period('complete', 'standard', -210, -240, 1),
    period('complete', 'standard', -240, -270, 1),
    period('complete', 'standard', -270, -300, 1),
    period('complete', 'basic', -300, -330, 1),
    period('complete', 'basic', -330, -360, 1),
    period('nopoints', 'basic', 10, -20, 1),
    period('expired', 'standard', 37, 7, 1),
    period('admin', 'premium', 245, -120),
    period('password', 'standard', 275, -90),
    period('many', 'premium', 65, -300),
    period('unlimited', 'unlimited', 30, -335),
  ];
});

/** Compares membership types: a higher rank includes more. */
export const RANKS: Readonly<Record<number, number>> = {
  [MEMBER_TYPES.basic]: 1,
  [MEMBER_TYPES.standard]: 2,
  [MEMBER_TYPES.premium]: 3,
  [MEMBER_TYPES.unlimited]: 4,
};

const end = ({ end_at }: Period): number => Date.parse(end_at);
const periodsOf = (world: World, user_id: string): Period[] =>
  world
    .get(periods)
    .filter((period) => period.user_id === user_id)
    .toSorted((one, other) => end(one) - end(other));

/** The current period and those that follow it. */
export function entitlementsOf(world: World, user_id: string): { current: Period | null; queue: Period[] } {
  const [current = null, ...queue] = periodsOf(world, user_id).filter(
    (period) => end(period) > world.clock.now(),
  );
  return { current, queue };
}

export interface Membership {
  /** One of `MEMBER_TYPES`: the current or last tier. */
  member_type: number;
  member_expired: boolean;
  member_expire_at: string | null;
}

export function membershipOf(world: World, user_id: string): Membership {
  const { current } = entitlementsOf(world, user_id);
  const last = current ?? periodsOf(world, user_id).at(-1);
  return {
    member_type: last?.member_type ?? MEMBER_TYPES.none,
    member_expired: Boolean(last) && !current,
    member_expire_at: last?.end_at ?? null,
  };
}

interface Purchase {
  member_type: number;
  months: number;
  /** In milliseconds. */
  length: number;
}
export interface PurchaseResult {
  mode: 'start' | 'renew' | 'upgrade' | 'queued_upgrade' | 'downgrade_queue';
  /** The period that contains the purchase. */
  bought: Period;
  /** All periods after the purchase, in order. */
  newPeriods: Period[];
}

/** Computes the user's periods after a purchase, without storing them. */
export function planPurchase(
  world: World,
  user_id: string,
  { member_type, months, length }: Purchase,
): PurchaseResult {
  const now = world.clock.now();
  const { current, queue } = entitlementsOf(world, user_id);
  const [start_at, end_at] = [now, now + length].map((time) => new Date(time).toISOString()) as [
    string,
    string,
  ];
  const added: Period = { id: 0, user_id, member_type, months, start_at, end_at };
  if (!current) return { mode: 'start', bought: added, newPeriods: [added] };

  const rankDifference = (RANKS[member_type] ?? 0) - (RANKS[current.member_type] ?? 0);
  if (rankDifference > 0 && !queue.length) return { mode: 'upgrade', bought: added, newPeriods: [added] };
  const extended = {
    ...current,
    months: current.months + months,
    end_at: new Date(end(current) + length).toISOString(),
  };
  const [mode, order, at] =
    rankDifference === 0
      ? (['renew', [extended, ...queue], 0] as const)
      : rankDifference > 0
        ? (['queued_upgrade', [current, added, ...queue], 1] as const)
        : (['downgrade_queue', [current, ...queue, added], queue.length + 1] as const);
  let next = Date.parse(current.start_at);
  const newPeriods = order.map((period) => {
    const from = next;
    next += end(period) - Date.parse(period.start_at);
    return { ...period, start_at: new Date(from).toISOString(), end_at: new Date(next).toISOString() };
  });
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
