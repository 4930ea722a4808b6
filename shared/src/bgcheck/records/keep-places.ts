import type { BackgroundCheckRecord } from '../types';

type Records = readonly BackgroundCheckRecord[];

/** What a company reads as that is no longer in the list: nothing can be done with it here. */
const LEFT = '已不在列表中';

/**
 * The new records in the places of the old ones, for a list under the user's pointer: one that moved up by a row would have
 * another company called off. `left` are records that only another page or filter shows now. Gives the very same list while
 * nothing has changed.
 */
export function keepPlaces(before: Records, now: Records, left: Records = []): Records {
  const known = new Set(before.map(({ record_id: id }) => id));
  const current = new Map([...left, ...now].map((record) => [record.record_id, record]));
  const next = [
    ...before.map((old) => {
      const record = current.get(old.record_id);
      if (record || old.status === LEFT) return record ?? old;
      return { ...old, status: LEFT, task_status: null, report_key: null };
    }),
    ...now.filter(({ record_id: id }) => !known.has(id)),
  ];
  return next.length === before.length && next.every((record, at) => record === before[at]) ? before : next;
}
