/** Sorts items by the previous order of their keys; new items come last. */
export function keepOrder<Item, Key>(
  items: readonly Item[],
  keyOf: (item: Item) => Key,
  previousKeys: readonly Key[],
): Item[] {
  const positions = new Map(previousKeys.map((key, index) => [key, index]));
  const positionOf = (item: Item) => positions.get(keyOf(item)) ?? positions.size;
  return items.toSorted((a, b) => positionOf(a) - positionOf(b));
}

/** Sorts reloaded rows by their previous order; for the `keep` option of `useStableList`. */
export const keepRowOrder = <Row extends { id: unknown }>(
  before: readonly Row[],
  reloaded: readonly Row[],
): Row[] =>
  keepOrder(
    reloaded,
    ({ id }) => id,
    before.map(({ id }) => id),
  );
