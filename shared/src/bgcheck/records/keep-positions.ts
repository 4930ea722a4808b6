import type { BackgroundCheckRecord } from '../types';

type Records = readonly BackgroundCheckRecord[];

/** The status of a record that is no longer listed, shown as it is. Only its chat and its company can still be opened. */
const UNLISTED = '已不在列表中';

/**
 * Updates records without moving them while the pointer is over the list, so that the user does not cancel the wrong company.
 * `movedAway` are current records that another page or filter shows now. Returns the same array if nothing has changed.
 */
export function keepPositions(before: Records, now: Records, movedAway: Records = []): Records {
  const knownIds = new Set(before.map(({ record_id: id }) => id));
  const current = new Map([...movedAway, ...now].map((record) => [record.record_id, record]));
  const next = [
    ...before.map((old) => {
      const record = current.get(old.record_id);
      if (record) return record;
      return old.status === UNLISTED
        ? old
        : { ...old, status: UNLISTED, task_status: null, report_key: null };
    }),
    ...now.filter(({ record_id: id }) => !knownIds.has(id)),
  ];
  return next.length === before.length && next.every((record, index) => record === before[index])
    ? before
    : next;
}
