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
