import type { EditRow } from './row';

const isEqual = (a: object, b: object): boolean => {
  const [one, other] = [Object.entries(a), b as Record<string, unknown>];
  return one.length === Object.keys(b).length && one.every(([name, value]) => Object.is(value, other[name]));
};

/** Reuses the objects of unchanged rows, so that they do not rerender. */
export function reuseRows(before: readonly EditRow[], current: readonly EditRow[]): readonly EditRow[] {
  const previousRows = new Map(before.map((row) => [row.key, row]));
  const rows = current.map((row) => {
    const previous = previousRows.get(row.key);
    return previous && isEqual(previous, row) ? previous : row;
  });
  return rows.length === before.length && rows.every((row, index) => row === before[index]) ? before : rows;
}
