/** Those that were shown keep their places; new ones come after them. */
export function keepOrder<Item, Key>(
  items: readonly Item[],
  keyOf: (item: Item) => Key,
  shown: readonly Key[],
): Item[] {
  const places = new Map(shown.map((key, place) => [key, place]));
  const placeOf = (item: Item) => places.get(keyOf(item)) ?? places.size;
  return items.toSorted((a, b) => placeOf(a) - placeOf(b));
}

/** The same for rows with an `id` that have been read anew; `useStableList` takes it as `keep`. */
export const inOrderOf = <Row extends { id: unknown }>(before: readonly Row[], now: readonly Row[]): Row[] =>
  keepOrder(
    now,
    ({ id }) => id,
    before.map(({ id }) => id),
  );
