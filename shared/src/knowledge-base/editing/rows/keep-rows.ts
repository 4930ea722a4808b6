import type { EditRow } from './row';

const isEqual = (a: object, b: object): boolean => {
  const [one, other] = [Object.entries(a), b as Record<string, unknown>];
  return one.length === Object.keys(b).length && one.every(([name, value]) => Object.is(value, other[name]));
};

/** The rows, each as the record that it was before where nothing in it has changed. */
export function keepRows(before: readonly EditRow[], now: readonly EditRow[]): readonly EditRow[] {
  const known = new Map(before.map((row) => [row.key, row]));
  const rows = now.map((row) => {
    const old = known.get(row.key);
    return old && isEqual(old, row) ? old : row;
  });
  return rows.length === before.length && rows.every((row, at) => row === before[at]) ? before : rows;
}
