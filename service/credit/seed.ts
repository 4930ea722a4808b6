import { ACCOUNTS, ORGANIZATION, type AccountName } from '../account/seed';
import { DAY, defineData, HOUR, monthStart, readDuration } from '../core';
import { organizationSeed } from '../team/spent';
import { OPERATIONS, type Operation } from './operations';
import type { LedgerEntry } from './records';
import samples from './samples.json?raw';

type Details = Partial<LedgerEntry>;
type Charge = [operation: Operation, points: number, more?: Details];
type Entry = [user: AccountName, operation: Operation, points: number, age: string, more?: Details];

/** A ledger entry, by default one of the user's own points. */
export const ledgerEntry = (
  entry: Pick<LedgerEntry, 'id' | 'user_id' | 'operation' | 'total_points' | 'created_at'> &
    Partial<LedgerEntry>,
): LedgerEntry => ({
  flow_no: `LC${String(entry.id).padStart(10, '0')}`,
  org_id: null,
  purse: 'own',
  title: entry.operation,
  remark: '',
  chat_id: null,
  item_count: null,
  points_details: [],
  ...entry,
});

export const ledgerEntries = defineData('points-ledger', ({ ago, world }): LedgerEntry[] => {
  /** `charges` have every format of title, remark and details; they are repeated until there are several pages. */
  const { charges, entries } = JSON.parse(samples) as { charges: Charge[]; entries: Entry[] };
  const repeated = Array.from({ length: 242 }, (_, index) => charges[index % charges.length]!);
  const recharged = repeated.reduce((sum, [, points]) => sum + points, 0);
  const born = Date.parse(ago(0));
  let id = 0;
  const flow = (
    user: AccountName,
    operation: Operation,
    total_points: number,
    age: number,
    more: Details = {},
  ): LedgerEntry => {
    const { biz_group } = OPERATIONS[operation];
    return ledgerEntry({
      id: (id += 1),
      user_id: ACCOUNTS[user].user_id,
      org_id: user === 'quota' || user === 'admin' ? ORGANIZATION.id : null,
      operation,
      total_points,
      created_at: ago(age),
      ...(total_points < 0
        ? { points_details: [{ title: operation, points: -total_points, biz_group }] }
        : { expire_at: ago(age - 365 * DAY) }),
      ...more,
    });
  };
  return [
    flow('complete', '充值', recharged, 160 * DAY),
    ...repeated.map(([operation, points, more], index) =>
      flow('complete', operation, -points, 13 * DAY + index * 14 * HOUR, more),
    ),
    ...entries.map(([user, operation, points, age, more]) => {
      // Uses up a part of the monthly quota, whatever the date.
      const latest = more?.purse && points < 0 ? born - monthStart(born) : Infinity;
      return flow(user, operation, points, Math.min(readDuration(age), latest), more);
    }),
    ...organizationSeed(world, born).map(([operation, points, more, age]) =>
      flow('admin', operation, points, age, { purse: 'organization', ...more }),
    ),
  ];
});
