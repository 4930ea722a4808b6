import { ACCOUNTS, type AccountName } from '../account/seed';
import { DAY } from '../core/clock';
import { part, type World } from '../core/world';

/** A time for which somebody is a member. One follows the other without a gap; the next begins by the clock. */
export interface Period {
  id: number;
  user_id: string;
  /** 4 basic, 5 standard, 6 premium, 3 unlimited. */
  member_type: number;
  /** As paid for; none for a gift. */
  months: number;
  start_at: string;
  end_at: string;
}

export const periods = part('membership-periods', ({ ago }): Period[] => {
  let id = 0;
  /** From and to are days ago; below 0 they are still to come. */
  const period = (name: AccountName, member_type: number, from: number, to: number, months = 12): Period => {
    id += 1;
    const { user_id } = ACCOUNTS[name];
    return { id, user_id, member_type, months, start_at: ago(from * DAY), end_at: ago(to * DAY) };
  };
  return [
    period('complete', 6, 155, -210),
    period('complete', 5, -210, -240, 1),
    period('complete', 5, -240, -270, 1),
    period('complete', 5, -270, -300, 1),
    period('complete', 4, -300, -330, 1),
    period('complete', 4, -330, -360, 1),
    period('nopoints', 4, 10, -20, 1),
    period('expired', 5, 37, 7, 1),
    period('admin', 6, 245, -120),
    period('password', 5, 275, -90),
    period('many', 6, 65, -300),
    period('unlimited', 3, 30, -335),
  ];
});

/** Which of two memberships holds more. */
export const RANKS: Readonly<Record<number, number>> = { 4: 1, 5: 2, 6: 3, 3: 4 };

const end = ({ end_at }: Period): number => Date.parse(end_at);
const periodsOf = (world: World, user_id: string): Period[] =>
  world
    .get(periods)
    .filter((period) => period.user_id === user_id)
    .toSorted((one, other) => end(one) - end(other));

/** The running period and those that wait for its end. */
export function entitlementsOf(world: World, user_id: string): { current: Period | null; queue: Period[] } {
  const [current = null, ...queue] = periodsOf(world, user_id).filter(
    (period) => end(period) > world.clock.now(),
  );
  return { current, queue };
}

export interface Membership {
  /** 1 for somebody who never was a member. */
  member_type: number;
  member_expired: boolean;
  member_expire_at: string | null;
}

export function membershipOf(world: World, user_id: string): Membership {
  const { current } = entitlementsOf(world, user_id);
  const last = current ?? periodsOf(world, user_id).at(-1);
  return {
    member_type: last?.member_type ?? 1,
    member_expired: Boolean(last) && !current,
    member_expire_at: last?.end_at ?? null,
  };
}

interface Bought {
  member_type: number;
  months: number;
  /** In milliseconds. */
  length: number;
}
export interface Placed {
  mode: 'start' | 'renew' | 'upgrade' | 'queued_upgrade' | 'downgrade_queue';
  /** The period that holds what was bought. */
  bought: Period;
  /** All that the user then holds, in its order. */
  held: Period[];
}

/** Where a purchase would stand among what the user holds. */
export function place(world: World, user_id: string, { member_type, months, length }: Bought): Placed {
  const now = world.clock.now();
  const { current, queue } = entitlementsOf(world, user_id);
  const [start_at, end_at] = [now, now + length].map((time) => new Date(time).toISOString()) as [
    string,
    string,
  ];
  const added: Period = { id: 0, user_id, member_type, months, start_at, end_at };
  if (!current) return { mode: 'start', bought: added, held: [added] };

  const more = (RANKS[member_type] ?? 0) - (RANKS[current.member_type] ?? 0);
  if (more > 0 && !queue.length) return { mode: 'upgrade', bought: added, held: [added] };
  const longer = {
    ...current,
    months: current.months + months,
    end_at: new Date(end(current) + length).toISOString(),
  };
  const [mode, order, at] =
    more === 0
      ? (['renew', [longer, ...queue], 0] as const)
      : more > 0
        ? (['queued_upgrade', [current, added, ...queue], 1] as const)
        : (['downgrade_queue', [current, ...queue, added], queue.length + 1] as const);
  let next = Date.parse(current.start_at);
  const held = order.map((period) => {
    const from = next;
    next += end(period) - Date.parse(period.start_at);
    return { ...period, start_at: new Date(from).toISOString(), end_at: new Date(next).toISOString() };
  });
  return { mode, bought: held[at] ?? added, held };
}

export function extendMembership(world: World, user_id: string, bought: Bought): void {
  const { held } = place(world, user_id, bought);
  const others = world
    .get(periods)
    .filter((period) => period.user_id !== user_id || end(period) <= world.clock.now());
  world.set(periods, [
    ...others,
    ...held.map((period) => ({ ...period, id: period.id || world.nextId('membership-period') })),
  ]);
}
