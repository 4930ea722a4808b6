import { isRecord } from './is-record';

/** Trims texts, sorts fields and removes undefined ones, so that equal values serialize equally. */
function normalise(value: unknown): unknown {
  if (typeof value === 'string') return value.trim();
  if (Array.isArray(value)) return value.map(normalise);
  if (!isRecord(value)) return value;
  const fields = Object.keys(value).filter((name) => value[name] !== undefined);
  return Object.fromEntries(fields.toSorted().map((name) => [name, normalise(value[name])]));
}
export const isSame = (one: unknown, other: unknown): boolean =>
  one === other || JSON.stringify(normalise(one)) === JSON.stringify(normalise(other));

type Item = Readonly<Record<string, unknown>>;
const idOf = (item: Item): unknown => item['id'] ?? item['clientKey'];
/** Whether the list has items that are edited one by one. Other lists are edited as a whole. */
const hasItems = (value: unknown): value is readonly Item[] =>
  Array.isArray(value) && value.every((item) => isRecord(item) && idOf(item) !== undefined);
const find = (items: readonly Item[], item: Item) => items.find((other) => idOf(other) === idOf(item));

function rebaseItems(
  before: readonly Item[],
  now: readonly Item[],
  newest: readonly Item[],
): readonly Item[] {
  // A sequence that was replaced as a whole has new ids; its items are then those at the same place. People, who have a
  // `clientKey`, are never taken for each other.
  const isReplaced = before.some((item) => 'id' in item) && !newest.some((item) => find(before, item));
  const newestOf = (old: Item) => (isReplaced ? newest[before.indexOf(old)] : find(newest, old));
  const edited = now.flatMap((item) => {
    const old = find(before, item);
    const other = old ? newestOf(old) : find(newest, item);
    if (other) return [rebase(old ?? {}, item, other)];
    // Removed elsewhere: stays only if it was edited here.
    return old && isSame(item, old) ? [] : [item];
  });
  const isAdded = (item: Item, index: number) =>
    !find(now, item) && (isReplaced ? index >= before.length : !find(before, item));
  const all = [...edited, ...newest.filter(isAdded)];
  return all.length ? all : now;
}

/**
 * Applies the user's edits, from `before` to `now`, to the newest values. Where both sides have changed a field, the user's
 * value stays; with `now` and `newest` swapped, the other one does. So the two results differ exactly where the user has to
 * choose.
 */
export function rebase<Value>(before: Value, now: Value, newest: Value): Value;
export function rebase(before: unknown, now: unknown, newest: unknown): unknown {
  if (isSame(newest, before)) return now;
  if (isSame(now, before)) return newest;
  if (hasItems(before) && hasItems(now) && hasItems(newest)) return rebaseItems(before, now, newest);
  if (!isRecord(now) || !isRecord(newest)) return now;
  const old = isRecord(before) ? before : {};
  return Object.fromEntries(
    Object.keys({ ...newest, ...now }).map((name) => [name, rebase(old[name], now[name], newest[name])]),
  );
}
